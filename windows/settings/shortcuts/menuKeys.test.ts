/*
 * Checks keyFault against a table of keys and the exact message each must give.
 */
import { expect, it } from 'vitest'
import type { Shortcuts } from '@/contract/services/market'
import { keyFault } from './menuKeys'

const shortcuts: Shortcuts = {
  HQ: { desc: '行情列表', callbackName: 'openShortcutWindow', menuId: 'own' },
  60: { desc: '涨幅排名', callbackName: 'openRateRankBoard' },
}

it.each([
  ['12', ''],
  ['HQ', ''],
  ['60', '该快捷键已被“涨幅排名”使用'],
  ['', '请输入数字或字母'],
  ['行情', '请输入数字或字母'],
  ['600519', '六位数字是证券代码，不能用作快捷键'],
])('the key "%s": %s', (key, fault) => {
  // "own" may keep HQ, whose menuId matches; 60 has no menuId, so it counts as taken.
  expect(keyFault(key, 'own', shortcuts)).toBe(fault)
})

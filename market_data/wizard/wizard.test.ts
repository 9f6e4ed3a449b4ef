/*
 * Tests the hot keys from the fixed table through plates and menus to the search. Ranking and
 * table building run on real data. For the search, the product look-up is replaced by one that
 * never answers, so any answer must come from the hot keys alone.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { useKeyboardStore } from '@/app_shell/store/keyboard'
import type { FunctionData, MenuNode } from '@/contract/account'
import { findShortcuts } from './ranking'
import { getWizardData } from './wizard'
import { addMenus, addPlates, fixedShortcuts } from './shortcuts'

vi.mock('../plates/codeTable', () => ({
  codeTableModal: { getProductListByCode: () => new Promise(() => {}) },
}))

/**
 * The limit of 100 is above the 20 fixed keys, so nothing is cut off.
 */
const found = (input: string) =>
  findShortcuts(fixedShortcuts(), input, 100).map(({ prod_code }) => prod_code)

// "60" is the whole of one code and part of 603. "科创" stands at the start of both names, so the
// code decides.
test.each([
  ['6', ['86', '60', '61', '62', '63', '64', '67', '68', '603', '688']],
  ['60', ['60', '603']],
  ['科创', ['688', '888']],
  ['没有', []],
])('%s finds the hot keys whose match is the nearest first', (input, keys) => {
  expect(found(input)).toEqual(keys)
})

const target = (functionCode: string, functionHotKey = '') =>
  ({ functionCode, functionHotKey, functionCmd: `cmd ${functionCode}` }) as FunctionData
const item = (caption: string, code: string) =>
  ({ menuCnCaption: caption, function: target(code) }) as MenuNode

test('a stored key wins over the server, which never takes a fixed one', () => {
  const shortcuts = fixedShortcuts()
  // Functions are only looked for at the third level, hence the nesting.
  const menus = [{ menus: [{ menus: [item('新股', 'new'), item('债券', 'bond')] }] }] as MenuNode[]
  const stored = { 77: { desc: '', callbackName: 'openShortcutWindow' as const, menuId: 'bond' } }
  // The server's 60 is taken by a fixed ranking, so "new" gets no key; "bond" moves from 78 to its
  // stored 77.
  addMenus(shortcuts, menus, [target('new', '60'), target('bond', '78')], stored)
  expect(shortcuts[60]!.desc).toBe('沪深A股涨幅排名')
  expect(shortcuts[77]).toMatchObject({ desc: '债券', id: 'cmd bond' })
  expect(shortcuts[78]).toBeUndefined()
})

test('a plate goes to the rate ranking of its name', () => {
  const shortcuts = fixedShortcuts()
  addPlates(shortcuts, [{ prod_name: '创业板', sectornum: 5, blockcode: 'X' } as never])
  // The plate's sectornum becomes the id of 603, while 803 is left without one.
  expect([shortcuts[603]!.id, shortcuts[803]!.id]).toEqual([5, undefined])
})

test('a hot key that is entered waits for no server', () => {
  setActivePinia(createPinia())
  useKeyboardStore().shortcutsData = fixedShortcuts()
  const answer = vi.fn()
  const search = (inputKey: string, isEntered: boolean) =>
    getWizardData({ inputKey, count: 9, shortcuts: true, filterMarket: [], isEntered }, answer)
  search('600519', true)
  // Without being entered, even a whole hot key waits for the products.
  search('603', false)
  expect(answer).not.toHaveBeenCalled()
  search('603', true)
  // Checked without awaiting anything, so the answer has to come within the call itself.
  expect(answer).toHaveBeenCalledExactlyOnceWith(
    [expect.objectContaining({ prod_code: '603' })],
    false,
  )
})

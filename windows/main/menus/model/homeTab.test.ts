/*
 * Checks which function openHomeTab opens and that isHomeFunctionCode agrees: the highest right
 * among functions with command 2010 wins, the earlier one on a tie, and the built-in home if there
 * is none.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { FunctionData } from '@/contract/account'

const openFunction = vi.fn()
vi.mock('../../tabs', () => ({ openFunction }))

const home = (functionCode: string, defaultRight?: number, functionCmd = '2010'): FunctionData => ({
  id: functionCode,
  functionCode,
  functionCmd,
  functionParam: '',
  functionName: '',
  defaultRight,
})

// The home promise settles once per module instance, so each row needs a fresh import.
beforeEach(() => vi.resetModules())

test.each([
  ['HQMK10000', []],
  ['HQMK10000', [home('a', 9, '2001')]],
  ['b', [home('a', 5), home('b', 9), home('c', 9), home('d', 11, '2001')]],
  ['a', [home('a'), home('b')]],
])('the home tab is %s', async (code, functionDatas) => {
  const { isHomeFunctionCode, openHomeTab } = await import('./homeTab')
  openHomeTab({ functionDatas, menus: [], sceneMenus: [] })
  expect(openFunction.mock.lastCall![0]).toMatchObject({ functionCode: code })
  expect(await isHomeFunctionCode(code)).toBe(true)
})

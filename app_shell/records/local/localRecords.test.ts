/*
 * Runs the stores that isHQ selects against a map in place of the page storage. The tests go
 * through the public services and then look at what the map holds, so they cover both the answers
 * and the stored form.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { MenuNode } from '@/contract/account'
import { boardFieldService } from '../boardLayouts'
import { favoriteMenus } from '../favorites'
import { type OptionalGroup, watchListService } from '../watchLists'

/**
 * Mock factories run before the module's own constants exist, so the map they share has to be
 * hoisted with them.
 */
const stored = vi.hoisted(() => new Map<string, unknown>())

vi.mock('../../flags', async (flags) => ({ ...(await flags()), isHQ: true }))
vi.mock('../../embedded/pages', () => ({ favoriteEventToHomePage() {} }))
vi.mock('../../storage/pageStorage', () => ({
  storage: {
    get: stored.get.bind(stored),
    keep: async (key: string, value: unknown) => void stored.set(key, value),
  },
}))
vi.mock('../../zuf', () => {
  const user = { userInfo: async () => JSON.stringify({ userInfo: { userId: 'u7' } }) }
  return { zuf: fakeZuf({ api: { user, favorite: { updateFavoriteMenu() {} } } }) }
})

// Only the storage is emptied: what the services keep in memory lasts from one test to the next.
beforeEach(() => stored.clear())

it('keeps watch lists in the page storage, with their columns through a new name', async () => {
  const share = { prod_code: '600036', finance_mic: 'XSHG', prod_name: '招商银行' }
  let groups: OptionalGroup[] = []
  await watchListService.load((shown) => (groups = shown))
  // The same share twice, once with a member that is not stored: one plain item is expected.
  const id = await watchListService.add('银行', [{ ...share, secuid: 1 }, share])
  const { fields } = boardFieldService.getFieldsByCategory(id, true)
  await boardFieldService.updateFieldsByCategory({ category: id, fields, fixedColumnLen: 1 })
  await watchListService.rename(id, '金融')
  // The renamed list still has its first name as its id, so this one becomes '银行#2'.
  const second = await watchListService.add('银行')
  await watchListService.sort(['自选股', second, id])

  expect(groups).toEqual([
    { id: '自选股', name: '自选股', items: expect.objectContaining({ length: 6 }) },
    { id: '银行#2', name: '银行', items: [] },
    { id: '银行', name: '金融', items: [share] },
  ])
  expect(boardFieldService.getFieldsByCategory(id, true).fixedColumnLen).toBe(1)
  await watchListService.remove(id)
  // The default list and the second one remain, and the columns went with the removed list.
  expect(stored.get('optional.data')).toHaveLength(2)
  expect(stored.get('quote.board.header')).toEqual([])
})

it('keeps one layout for the categories that share it; four columns are frozen unless it says', async () => {
  const Fields = [{ id: 'last_px', name: '现价' }]
  const category = { value: ['1010', '1020'] }
  stored.set('quote.board.header', [{ category, Fields }])
  // Loads explicitly, because layouts read by an earlier test would count as read.
  await boardFieldService.getTableFields()
  const layout = boardFieldService.getFieldsByCategory(1020)
  expect(layout).toMatchObject({ fields: Fields, fixedColumnLen: 4 })

  // Writing for 1010 replaces the entry that 1020 was read from, and a count of 0 is kept as it
  // is.
  await boardFieldService.updateFieldsByCategory({ ...layout, category: 1010, fixedColumnLen: 0 })
  expect(stored.get('quote.board.header')).toEqual([{ category, Fields, FrozenColumnCount: 0 }])
})

it("knows favourites by their menu code under the user's id; the group goes with the last", async () => {
  // Both have the same functionId, so only the menu code tells them apart. Adding the first one
  // again changes nothing.
  const [first, second] = ['M1', 'M2'].map((menuCode) => ({ menuCode, functionId: 1 }) as MenuNode)
  for (const menu of [first, second, first]) await favoriteMenus.addCollectionMenus(menu!)
  await favoriteMenus.removeCollectionMenus(first!)
  expect(stored.get('u7')).toMatchObject([{ menus: [second] }])
  await favoriteMenus.removeCollectionMenus(second!)
  expect(await favoriteMenus.getCollectionMenus()).toEqual([])
})

/*
 * Runs the favourites against a small fake store that answers late and can be made to fail. The
 * tests share that store, its isBroken switch and the marks inside the imported module, so each
 * one starts from what the one before has left and their order matters. Marks are checked before
 * the changes are awaited, the stored list afterwards.
 */
import { expect, test, vi } from 'vitest'
import type { MenuNode } from '@/contract/account'

const entry = (functionId: number): MenuNode => ({
  id: functionId + 100,
  menuCnCaption: `${functionId}`,
  functionId,
})

const bars: MenuNode[] = [
  {
    id: 1,
    menuCnCaption: '行情',
    menus: [{ id: 2, menuCnCaption: '', menus: [1, 2, 3, 4].map(entry) }],
  },
]

/**
 * Function 9 is a favourite that the bars do not offer: it must stay stored although it is never
 * shown.
 */
let stored = [entry(9), entry(2)]
let isBroken = false
async function store(menu: MenuNode, isWanted: boolean) {
  // The wait puts the storing behind the synchronous checks, and isBroken is read only after it,
  // so a test can still switch it meanwhile.
  await new Promise((resolve) => setTimeout(resolve))
  if (isBroken) throw new Error('no server')
  const rest = stored.filter(({ functionId }) => functionId !== menu.functionId)
  stored = isWanted ? [...rest, menu] : rest
}
const showMessageBox = vi.fn()

vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: {
      sa: { track: async () => undefined },
      fin: {
        collect: {
          initCollect: async () => undefined,
          getCollectionMenus: async () => [{ id: '', menuCnCaption: '收藏', menus: stored }],
          addCollectionMenus: (menu: MenuNode) => store(menu, true),
          removeCollectionMenus: (menu: MenuNode) => store(menu, false),
        },
      },
    },
  }),
}))
vi.mock('@/components/common/dialogs/boxes', () => ({ showMessageBox }))
vi.mock('@/app_shell/utils/log', () => ({ log: vi.fn() }))
vi.mock('@/app_shell/tracking/usageTracker', () => ({
  usageTracker: { trackCollectMenu: vi.fn() },
}))

/**
 * Imported only here, because the mocks refer to constants such as showMessageBox that must exist
 * by then.
 */
const { cancelCollectMenu, collectMenu, favoritesOf, isCollected, loadFavorites } =
  await import('./favorites')

const shown = () => favoritesOf(bars).map(({ functionId }) => functionId)

test('favourites that the menus no longer offer are not shown', async () => {
  await loadFavorites()
  expect(shown()).toEqual([2])
})

test('a burst of changes is marked at once and stored whole', async () => {
  // The marks go from 9, 2 to 9, 1, 3. Only the last of the three changes reads the store again,
  // so no half-stored list replaces the marks in between.
  const changes = [collectMenu(entry(1)), collectMenu(entry(3)), cancelCollectMenu(entry(2))]
  expect(shown()).toEqual([1, 3])
  await Promise.all(changes)
  expect(stored.map(({ functionId }) => functionId)).toEqual([9, 1, 3])
  expect(shown()).toEqual([1, 3])
})

test('a change that cannot be stored loses its mark again, and says so', async () => {
  isBroken = true
  const change = collectMenu(entry(4))
  expect(isCollected(entry(4))).toBe(true)
  await change
  expect(isCollected(entry(4))).toBe(false)
  expect(showMessageBox).toHaveBeenCalledOnce()
})

test('a mark that is taken back while it fails to be stored stays away', async () => {
  // The first change fails while the second still waits, so the marks are not read back yet. The
  // second is stored after isBroken is reset, and the final reading finds no 4.
  const changes = [collectMenu(entry(4)), cancelCollectMenu(entry(4))]
  await changes[0]
  isBroken = false
  await changes[1]
  expect(isCollected(entry(4))).toBe(false)
})

/*
 * Drives the tabs and the shown sector together, as the board would, with page storage and server
 * calls replaced by objects in memory. Each test sets up stored tabs, store or props first and
 * only then calls open, since the composables act on them during setup. The results are read
 * through look, which sets the tabs, the selected tab and the listed sector side by side, so a
 * table that lags behind its tab is noticed.
 */
import { createPinia, setActivePinia } from 'pinia'
import { effectScope, nextTick, reactive } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { BoardTabEntry } from './boardTabs'
import type { BoardViewParams } from './useShownSector'

const stored: Record<string, unknown> = {}
const storage = {
  get: (key: string) => stored[key],
  set: (key: string, value: unknown) => void (stored[key] = value),
}
vi.mock('@/app_shell/storage/pageStorage', () => ({ storage }))

const publish = vi.fn()
const getPlateInfoById = vi.fn()
const api = { platform: { publish }, sa: { track: vi.fn() }, fin: { plate: { getPlateInfoById } } }
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api }) }))
/**
 * These imports must come after the constants above: the mock factories run when a module is first
 * loaded, and would otherwise touch storage and api before they are initialised.
 */
const { useQuotesStore } = await import('@/app_shell/store/quotes')
const { useBoardTabs } = await import('./useBoardTabs')
const { useShownSector } = await import('./useShownSector')

const tab = (id: number): BoardTabEntry => ({ id, name: `板块${id}`, isHascomponents: true })
const plate = { sectornum: 7, prod_name: '银行', parentsectornum: 1, isHascomponents: true }

/**
 * One reactive object serves all tests, so a view left running would react to the props of the
 * next one. That is why its scope is stopped after each test.
 */
const props = reactive<{ params?: BoardViewParams; functionParam?: string }>({})
let scope = effectScope()

function open() {
  scope = effectScope()
  return scope.run(() => {
    const tabs = useBoardTabs()
    return { ...tabs, ...useShownSector(props, tabs) }
  })!
}
type View = ReturnType<typeof open>
/**
 * Gives the ids of the tabs, the selected id and the id of the listed sector: [[1, 2], 1, 1] means
 * that tab 1 is both selected and shown.
 */
const look = ({ tabs, selected, tableParams }: View) => [
  tabs.value.map(({ id }) => id),
  selected.value?.id,
  tableParams.value.blockId,
]

beforeEach(() => {
  setActivePinia(createPinia())
  vi.clearAllMocks()
  Object.assign(props, { params: undefined, functionParam: undefined })
  stored['quote.board.tabs'] = [tab(1), tab(2)]
})
afterEach(() => scope.stop())

it('begins with the first sector of the last time', () => {
  expect(look(open())).toEqual([[1, 2], 1, 1])
})

it('keeps the stored tabs beside one that another screen has just selected', async () => {
  // The tab goes into the store before the view exists, so the view has to join it to the stored
  // tabs 1 and 2 while it is set up.
  useQuotesStore().addQuoteBoardTab(tab(5))
  const view = open()
  expect(look(view)).toEqual([[1, 2, 5], 5, 5])
  view.close(tab(5))
  await nextTick()
  expect(look(view)).toEqual([[1, 2], 2, 2])
  expect(stored['quote.board.tabs']).toHaveLength(2)
})

it('waits for the sector that it was opened for', async () => {
  let answer = (_: object[]) => {}
  // The promise stays open until answer is called, which holds the view in its waiting state for
  // as long as the test needs.
  getPlateInfoById.mockReturnValue(new Promise<object[]>((resolve) => (answer = resolve)))
  props.functionParam = '7'
  const view = open()
  // Tab 2 does become the selected one, but its id is not the awaited 7, so the table keeps its
  // empty parameters.
  view.select(view.tabs.value[1]!)
  await nextTick()
  expect(view.tableParams.value.blockId, 'another tab does not come between').toBeUndefined()
  answer([plate])
  await vi.waitFor(() => expect(look(view)).toEqual([[1, 2, 7], 7, 7]))
  const title = { code: '10200', name: '银行', functionParam: '' }
  expect(publish).toHaveBeenLastCalledWith('vyr/main/tab/name/update', title)
})

it('shows the sector that it was opened for, also when its tab was selected before', async () => {
  // Tab 7 is already selected, so opening it again changes no id and the watcher stays silent.
  // Only the direct call after opening fills the table.
  useQuotesStore().addQuoteBoardTab(tab(7))
  getPlateInfoById.mockResolvedValue([plate])
  props.functionParam = '7'
  const view = open()
  await vi.waitFor(() => expect(look(view)).toEqual([[1, 2, 7], 7, 7]))
})

it('goes on with the tabs when nobody knows that sector', async () => {
  // An empty answer leaves no plate to open: the wait ends and the first stored tab is taken.
  getPlateInfoById.mockResolvedValue([])
  props.functionParam = '404'
  const view = open()
  await vi.waitFor(() => expect(look(view)).toEqual([[1, 2], 1, 1]))
})

it('sorts again by the column that was asked for before', async () => {
  const view = open()
  const seen: unknown[] = []
  for (let i = 0; i < 2; i++) {
    // A new object each time triggers the watcher even though the field is the same. The sort
    // field is emptied first and set one tick later, so both rounds read '' and then the column.
    props.params = { sortFieldName: 'px_change_rate' }
    await nextTick()
    seen.push(view.tableParams.value.sortFieldName)
    await nextTick()
    seen.push(view.tableParams.value.sortFieldName)
  }
  expect(seen).toEqual(['', 'px_change_rate', '', 'px_change_rate'])
})

it('makes no tab of a sector without securities', () => {
  const view = open()
  view.choose({ ...tab(9), isHascomponents: false, parentId: 0, children: [] } as never, '双击')
  expect(look(view)).toEqual([[1, 2], 1, 1])
  // The tree still moves to sector 9, while the tabs and the table stay with sector 1.
  expect(view.treeSelected.value?.id).toBe(9)
})

/*
 * Runs `useCombinations` for the interbank screen with a `Map` as the page storage and with
 * dialogs and tracking mocked. Each `open` builds a new instance over the same `Map`, so a second
 * one sees what the first has written, as after a restart. Fake timers hold back the debounced
 * reports and move the date.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { editedLists, saveEdit, type ListEntry } from '@/app_shell/storage/unsavedEdits'
import { selectorsOf } from './filter'
import { interbankScreen } from './screens'
import { useCombinations } from './useCombinations'

const { held, ...calls } = vi.hoisted(() => ({
  held: new Map<string, unknown>(),
  track: vi.fn(),
  showMessageBox: vi.fn(),
  // Confirms at once with the proposed name, so `create()` has added the combination by the time
  // it returns.
  showNameInputBox: (box: { input: string; onOk: (name: string) => void }) => box.onOk(box.input),
}))
vi.mock('@/app_shell/storage/pageStorage', () => ({
  storage: Object.assign(held, { keep: held.set }),
}))
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { sa: { track: calls.track } } }) }))
vi.mock('@/components/common/dialogs/boxes', () => calls)

const open = () =>
  effectScope().run(() => useCombinations(interbankScreen, () => selectorsOf(true)))!
const namesOf = ({ state }: ReturnType<typeof open>) => state.value.working.map(({ name }) => name)

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  held.clear()
})
afterEach(() => void vi.useRealTimers())

// The default takes one of the twenty places: nineteen rounds succeed, the twentieth and the copy
// are refused, hence two messages.
it('refuses a twenty-first combination, new or copied', () => {
  const view = open()
  for (let made = 0; made < 20; made++) {
    view.create()
    view.save()
  }
  view.copy('副本')
  expect(namesOf(open())).toHaveLength(20)
  expect(calls.showMessageBox.mock.calls.flat()).toEqual(
    Array(2).fill({ message: '最多添加20个组合', time: 5 }),
  )
})

it('has the default before an edit that was saved on closing, with nothing stored', () => {
  const view = open()
  view.create()
  view.edit({ BondType: ['GZ'] })
  expect(held.has('cfesBond')).toBe(false)
  // Up to here only the unsaved key was written, so `saveEdit` finds no stored list to extend.
  saveEdit(editedLists[10211]!, held.get('cfesBondChangeSave') as ListEntry)

  const again = open()
  expect(namesOf(again)).toEqual(['全部债券', '组合1'])
  expect(again.filterParams.value.BondType).toEqual(['GZ'])
})

it('begins with the default where what is stored is damaged', () => {
  // Either entry alone would make the whole list unusable: one is null, the other has no
  // `searchData`.
  held.set('cfesBond', { tabData: [null, { name: 'a' }], tabIndex: 1 })
  expect(namesOf(open())).toEqual(['全部债券'])
})

it('reports a new combination once, as that', () => {
  // Opening reports a query of its own; creating within the quiet time replaces it, so a single
  // event is left.
  open().create()
  vi.runOnlyPendingTimers()
  expect(calls.track.mock.calls.flat()).toMatchObject([
    {
      eventName: 'cfetsbond_portfolio_screening',
      portfolio_name: '组合1',
      operation_type: '新建',
      region: '无',
    },
  ])
})

it('a board that is left open takes in the bonds of a new year, and keeps its place on other days', () => {
  vi.setSystemTime(new Date(2026, 11, 30, 12))
  const { filterParams } = open()
  const before = filterParams.value
  vi.advanceTimersByTime(86_400_000)
  // `toBe`, because an equal but new record would already start a new search. The second day leads
  // from 31 December into 2027.
  expect(filterParams.value).toBe(before)
  vi.advanceTimersByTime(86_400_000)
  expect([before.Time.at(-1), filterParams.value.Time.at(-1)]).toEqual([2026, 2027])
})

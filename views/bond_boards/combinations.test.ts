/*
 * Plays sequences of user actions on the pure functions of the combinations, and checks how stored
 * filters are read. Each row of the table starts from the same stored tabs, folds its steps over
 * the state, and compares short texts of the working tabs, the saved ones and the pending edit.
 * The years are tested with a fake clock, because a filter may grow with the calendar between
 * saving and reading.
 */
import { afterEach, expect, it, vi } from 'vitest'
import {
  copy,
  create,
  edit,
  isSaved,
  load,
  remove,
  rename,
  save,
  select,
  type Combinations,
} from './combinations'
import {
  allBondsFilter,
  captionsOf,
  issuedBetween,
  paramsOf,
  recordOf,
  selectorsOf,
  thisYear,
  yearsOf,
} from './filter'

const filter = (type: string) => ({ BondType: [type], Time: [2020] })
/**
 * The first tab is stored with one venue and old years on purpose, as load puts a fresh one in its
 * place. With tabIndex 1, the steps begin on "a".
 */
const stored = {
  tabData: [
    { name: '全部债券', searchData: { SecuMarkets: [83], Time: [1980, 2021] } },
    { name: 'a', searchData: filter('GZ') },
    { name: 'b', searchData: filter('GK') },
  ],
  tabIndex: 1,
}

type Step = (state: Combinations) => Combinations
const go =
  (index: number): Step =>
  (state) =>
    select(state, index)
/**
 * Only the bond type shows in the texts: edit keeps the years that the combination had.
 */
const change: Step = (state) => edit(state, filter('ABS'))
const add: Step = (state) => create(state, 'n')
const keep: Step = (state) => save(state, filter('PPN'))
const call: Step = (state) => rename(state, 'x')

/**
 * A combination "a" with the type GZ reads "a:GZ". The first one has no type and would read just
 * its name.
 */
const told = ({ name, searchData }: Combinations['working'][0]) =>
  [name, ...searchData.BondType!].join(':')

/** All combinations but the first, with a star at the current one. */
const list = (all: Combinations['working'], current: number) =>
  all
    .map((one, index) => told(one) + (index === current ? '*' : ''))
    .slice(1)
    .join(' ')

// prettier-ignore
it.each<[string, Step[], tabs: string, saved: string, pending?: string]>([
  ['an edit waits', [change], 'a:ABS* b:GK', 'a:GZ* b:GK', 'a:ABS'],
  ['but not one of the first tab', [go(0), change], 'a:GZ b:GK', 'a:GZ b:GK'],
  ['the current tab again changes nothing', [change, go(1)], 'a:ABS* b:GK', 'a:GZ* b:GK', 'a:ABS'],
  ['another tab drops an edit', [change, go(2), go(1)], 'a:GZ* b:GK', 'a:GZ* b:GK'],
  ['and so does a new one', [change, add], 'a:GZ b:GK n*', 'a:GZ* b:GK'],
  ['saving', [go(2), change, keep], 'a:GZ b:PPN*', 'a:GZ b:PPN*'],
  ['a new one waits elsewhere', [add, change, go(2)], 'a:GZ b:GK* n:ABS', 'a:GZ b:GK*'],
  ['with its edit', [add, change, go(2), go(3)], 'a:GZ b:GK n:ABS*', 'a:GZ b:GK*', 'n:ABS'],
  ['also while another is saved', [add, go(1), keep], 'a:PPN* b:GK n', 'a:PPN* b:GK'],
  ['saving a new one', [add, change, keep], 'a:GZ b:GK n:PPN*', 'a:GZ b:GK n:PPN*'],
  ['a copy has no edits', [change, (state) => copy(state, 'c')], 'a:GZ b:GK c:GZ*', 'a:GZ b:GK c:GZ*'],
  ['a name reaches the edit', [change, call], 'x:ABS* b:GK', 'x:GZ* b:GK', 'x:ABS'],
  ['also that of a new one', [add, change, call], 'a:GZ b:GK x:ABS*', 'a:GZ* b:GK', 'x:ABS'],
  ['removing takes the edit along', [go(2), change, remove], 'a:GZ*', 'a:GZ*'],
  ['also that of a new one', [add, change, remove], 'a:GZ b:GK*', 'a:GZ b:GK*'],
  ['and then the one before it', [go(0), add, remove, remove], 'a:GZ*', 'a:GZ*'],
  ['removing the second', [add, go(1), remove], 'b:GK n', 'b:GK'],
])('%s', (_, steps, tabs, saved, pending) => {
  // For "saving": go(2) moves both stars to b, change makes b:ABS pending, and keep stores b:PPN
  // and clears the pending edit.
  const state = steps.reduce((before, step) => step(before), load(stored, null))
  expect(list(state.working, state.tabIndex)).toBe(tabs)
  expect(list(state.saved.tabData, state.saved.tabIndex)).toBe(saved)
  expect(state.pending ? told(state.pending) : undefined).toBe(pending)
  // Only an unsaved new combination makes the two lists differ in length. An edit of a saved one
  // does not count.
  expect(isSaved(state)).toBe(tabs.split(' ').length === saved.split(' ').length)

  // Who leaves the terminal now finds the edit again.
  if (!state.pending) return
  const later = load(state.saved, state.pending)
  // A pending edit takes the place of the saved tab with its name, or goes to the end if no tab
  // has it, and becomes the current one.
  expect(list(later.working, later.tabIndex)).toBe(tabs)
  expect(isSaved(later)).toBe(isSaved(state))
})

it('widens the first combination, and survives a tab that is gone', () => {
  // Index 7 is not among the three tabs, so load falls back to the first.
  const { working, tabIndex } = load({ ...stored, tabIndex: 7 }, null)
  expect([tabIndex, working[0]!.searchData.SecuMarkets]).toEqual([0, [90, 83]])
  expect(working[0]!.searchData.Time!.at(-1)).toBe(thisYear())
})

afterEach(() => void vi.useRealTimers())

// The filters are functions, so that issuedBetween reads the year from the fake clock and not
// while the table is built.
it.each([
  ['nobody chose', () => allBondsFilter(), 2028],
  ['nobody chose, stored without their year', () => ({ Time: [1980, 2026] }), 2028],
  ['were chosen', () => issuedBetween(1980, 2026), 2026],
  ['were chosen, stored without their year', () => ({ Time: [1980, 2025] }), 2025],
  ['begin later', () => issuedBetween(2020, 2027), 2027],
])('years that %s, saved in 2027, reach as far as they should a year later', (_, filter, end) => {
  vi.useFakeTimers({ now: new Date(2027, 5) })
  // Stored without a year, 1980 to 2026 counts as set in 2026 and thus as open: it is saved as
  // 1980 to 2027, set in 2027, and reads as ending in 2028.
  const saved = recordOf(filter(), true)
  vi.setSystemTime(new Date(2028, 0))
  expect(yearsOf(saved)[1]).toBe(end)
  expect(paramsOf(saved, true).Time.at(-1)).toBe(end)
})

it('reads a stored filter for the search and for usage events', () => {
  const data = { SecuMarkets: ['83'], CityInvestment: 'CTZ,CYZ', TermType: ['G10Y'], Time: [2020] }
  expect(paramsOf(data, false)).toMatchObject({
    SecuMarkets: [83],
    CityInvestment: ['CTZ', 'CYZ'],
    Clause: [],
    Time: [2020],
  })
  expect(paramsOf({}, false).SecuMarkets).toEqual([90, 83])
  // The interbank selectors leave out the venue, even though the filter holds both.
  expect(paramsOf(allBondsFilter(), true)).not.toHaveProperty('SecuMarkets')
  // The text '83' has to become a number first, or it would match no option and have no caption.
  expect(captionsOf(data, selectorsOf(false))).toMatchObject({
    listing_place: '上海',
    city_investment_or_Industrial: '城投债,产业债',
    remaining_term: '>=10Y',
    bond_type: '无',
    issue_year: '2020,2020',
  })
})

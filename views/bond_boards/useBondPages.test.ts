// @vitest-environment happy-dom
import { enableAutoUnmount, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h, ref, shallowRef } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { provideViewActivity } from '@/components/common/viewActivity'
import { mergeSummaries } from '@/market_data/caches/marketTables'
import type { BoardKind } from './bonds'
import { useBondPages } from './useBondPages'

/**
 * Vitest lifts the mock factories above the imports, so what they use has to be hoisted too.
 */
const calls = vi.hoisted(() => ({
  queryPage: vi.fn(),
  queryRows: vi.fn(),
  membersOfMarket: vi.fn(),
  log: vi.fn(),
  subscribe: vi.fn(),
  unSubscribe: vi.fn(),
}))
// One object stands in for both modules, and each import takes the function that it names.
vi.mock('@/market_data/requests/dataBrowser', () => calls)
vi.mock('@/market_data/requests/members', () => calls)
vi.mock('@/app_shell/zuf', () => {
  const { log, subscribe, unSubscribe } = calls
  return { zuf: fakeZuf({ api: { logger: { log } }, channel: { subscribe, unSubscribe } }) }
})

const INTERVAL = 300_000
/**
 * Without a time it only lets waiting promises and timers that are due settle.
 */
const pass = (time = 0) => vi.advanceTimersByTimeAsync(time)
const members = (...numbers: string[]) => numbers.map((data_description) => ({ data_description }))

enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  useCommonStore().networkStatus = 'ONLINE'
  // The list drops the 'NULL' record, which leaves 2.IB and 1.IB in this order. Three records are
  // fewer than a full portion, so each load of the list is one call.
  calls.membersOfMarket.mockReset().mockResolvedValue(members('2', 'NULL', '1'))
  calls.queryRows.mockResolvedValue([])
  // Answers with the codes that were searched for. The exchanges search without a list of codes,
  // so their tests set an answer of their own.
  calls.queryPage.mockReset().mockImplementation(async (_, { GilCodes }) => ({
    rows: GilCodes.map((code: string) => [code]),
    total: GilCodes.length,
  }))
})
afterEach(() => void vi.useRealTimers())

async function show(kind: BoardKind = 'BONDCFES.FBCR') {
  // Tests hide the view or change the filter through these refs after mounting.
  const [isShown, filter] = [ref(true), shallowRef({ Time: [2026] })]
  let pages!: ReturnType<typeof useBondPages>
  const board = {
    setup() {
      pages = useBondPages({
        kind,
        filter: () => filter.value,
        sight: () => ({ first: 0, count: 20 }),
        refreshInterval: INTERVAL,
        onReload() {},
      })
      return () => null
    },
  }
  // The board has to be a child, since a component does not inject what it provides itself. The
  // render function is returned only if provideViewActivity gives something truthy.
  mount({ setup: () => provideViewActivity(() => isShown.value) && (() => h(board)) })
  await pass()
  return { pages, isShown, filter }
}

it('reads a long list in pages, and searches once for each filter', async () => {
  // A full portion of 10,000 makes the loop ask again from there. The second answer is the usual
  // one, with two usable records: 10,002 in all.
  calls.membersOfMarket.mockResolvedValueOnce(members(...Array<string>(10_000).fill('3')))
  const { pages, filter } = await show()
  expect(calls.membersOfMarket.mock.calls.map(([, query]) => query.start_pos)).toEqual([0, 10_000])
  expect(pages.total.value).toBe(10_002)

  // Equal in content but a new object, so it counts as another filter. The list is read again too,
  // now with the usual short answer.
  filter.value = { Time: [2026] }
  await pass()
  expect(calls.queryPage).toHaveBeenCalledTimes(2)
  expect(pages.pageAt(0).map((row) => row?.prod_code)).toEqual(['CN2.Q', 'CN1.Q'])
})

it('ranks what an earlier day has left behind the deals of today', async () => {
  mergeSummaries({ BONDCFES: { market_date: 20261223, type_grp: {} } } as never)
  // The server's order is 1, 2, 3, 4. Bonds 2 and 4 are of the market's day and go first, and both
  // groups keep their order.
  const dated = { 1: 20261222, 2: 20261223, 3: 20261222, 4: 20261223 }
  const bonds = Object.entries(dated).map(([data_description, market_date]) => ({
    data_description,
    market_date,
  }))
  calls.membersOfMarket.mockResolvedValue(bonds)
  const { pages } = await show()
  // Without fromSnapshot the dates would be neither asked for nor compared.
  const column = { id: 'last_px', name: '净价', width: 80, fromSnapshot: true }
  pages.order.value = { column, direction: 'down' }
  await pass()
  expect(pages.pageAt(0).map((row) => row?.number)).toEqual(['2', '4', '1', '3'])
})

it('leaves the place of a record without a code empty', async () => {
  calls.queryPage.mockResolvedValue({ rows: [['1.SH'], [null], ['2.SZ']], total: 3 })
  const { pages } = await show('exchangeBond')
  expect(pages.pageAt(0).map((row) => row?.number)).toEqual(['1', undefined, '2'])
})

it("searches again on the exchanges' new day, as soon as it is shown", async () => {
  calls.queryPage.mockResolvedValue({ rows: [['1.SH']], total: 1 })
  const { isShown } = await show('exchangeBond')
  isShown.value = false
  // Calls the handler of the last subscription by hand, as if the channel had sent the news while
  // the board is hidden.
  calls.subscribe.mock.lastCall![1](['XSHG'])
  await pass()
  expect(calls.queryPage).toHaveBeenCalledTimes(1)
  isShown.value = true
  await pass()
  expect(calls.queryPage).toHaveBeenCalledTimes(2)
})

it('does not search in an empty list, which would find all bonds', async () => {
  calls.membersOfMarket.mockResolvedValue([])
  const { pages } = await show()
  // An empty state alone would not prove that no search was sent.
  expect([pages.state.value, calls.queryPage.mock.calls]).toEqual(['empty', []])
})

it.each(['membersOfMarket', 'queryPage'] as const)('asks %s again on return', async (call) => {
  // Only the first call fails. The next one gets the usual answer.
  calls[call].mockRejectedValueOnce(new Error('down'))
  const { pages, isShown } = await show()
  expect(pages.state.value).toBe('failed')
  // The loop assigns to the ref itself: it hides the view, lets things settle, and shows it again.
  for (isShown.value of [false, true]) await pass()
  expect(pages.state.value).toBe('ready')
})

it('reloads every five minutes, and makes up for it after a lost connection or a hidden tab', async () => {
  const { isShown } = await show()
  const common = useCommonStore()
  // The calls for the list stand for the loads, as each load here makes one.
  const loads = () => calls.membersOfMarket.mock.calls.length
  await pass(INTERVAL)
  expect(loads()).toBe(2)

  for (const setAway of [
    (isAway: boolean) => (common.networkStatus = isAway ? 'OFFLINE' : 'ONLINE'),
    (isAway: boolean) => (isShown.value = !isAway),
  ]) {
    const before = loads()
    setAway(true)
    // Two intervals go by without a load, and they are not made up for one by one.
    await pass(2 * INTERVAL)
    expect(loads()).toBe(before)
    setAway(false)
    await pass(INTERVAL)
    // One load on return and one after the next full interval.
    expect(loads()).toBe(before + 2)
  }
})

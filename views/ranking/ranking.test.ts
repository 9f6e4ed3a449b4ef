// @vitest-environment happy-dom
import { enableAutoUnmount, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h, onMounted, reactive, ref } from 'vue'
import { provideViewActivity } from '@/components/common/viewActivity'
import type { SnapshotRecord } from '@/contract/security'
import type { LiveQuotesOptions } from '@/market_data/live/useLiveQuotes'
import ComprehensiveRanking from './ComprehensiveRanking.vue'
import { defaultLayout } from './layouts'

/**
 * Hoisted, because vitest lifts the vi.mock calls above the imports, and their factories use this
 * object.
 */
const world = vi.hoisted(() => ({
  live: [] as { codes: () => string[]; options: LiveQuotesOptions<SnapshotRecord> }[],
  sort: vi.fn(),
  tickDetail: vi.fn(),
  track: vi.fn(),
}))
vi.mock('@/market_data/live/useLiveQuotes', () => ({
  useLiveQuotes(codes: () => string[], options: object) {
    // Keeps what the grid hands over, so that a test can read the subscribed codes and push quotes
    // through the grid's own callback.
    world.live.push({ codes, options })
    return { restart() {} }
  },
}))
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: {
      logger: { log() {} },
      sa: { track: world.track },
      fin: { quote: { sort: world.sort }, cache: { getMarketSummary: () => undefined } },
    },
  }),
}))
vi.mock('@/app_shell/jumps/jumps', async (original) => ({
  ...(await original<object>()),
  jumpToTickDetial: world.tickDetail,
  openView() {},
}))
vi.mock('@/components/common/useElementSize', () => ({
  useElementSize() {
    const size = reactive({ width: 0, height: 0 })
    // The test DOM computes no layout, so the size is set on mount. The height leaves three rows
    // in sight, one fewer than are ranked by default.
    onMounted(() => Object.assign(size, { width: 400, height: 26 * 3 }))
    return size
  },
}))

/**
 * Has to match the interval of useRepeat: with less, a test would look before the grid has asked
 * again.
 */
const REFRESH = 8_000
/**
 * The async variant lets promises settle between timers, so an answer reaches the rows before the
 * test goes on.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms)

const quote = (code: string, values: object = {}) =>
  ({
    prod_code_all: `${code}.XSHG`,
    prod_code: code,
    prod_name: `股${code}`,
    hq_type_code: 'XSHG.ESA.M',
    trade_status: 'TRADE',
    preclose_px: 10,
    last_px: 11,
    px_change_rate: 10,
    ...values,
  }) as SnapshotRecord

let ranked: SnapshotRecord[]
/**
 * Gets the query, so that a test can fail the request for the size and let the one for the ranks
 * through.
 */
let fails: (query: { fields: string }) => boolean

// Unmounting ends the scopes of a grid, which clears its repeat timers and takes its paint out of
// the schedule that all rankings share.
enableAutoUnmount(afterEach)
afterEach(() => vi.useRealTimers())
beforeEach(() => {
  vi.useFakeTimers()
  vi.resetAllMocks()
  // Emptied, so that the first entry belongs to the grid of the current test.
  world.live = []
  ranked = ['10', '1', '2', '3'].map((code) => quote(code))
  fails = () => false
  // Set anew each time, as the reset above drops it. It reads `ranked` and `fails` when called, so
  // a test may change both between two refreshes.
  world.sort.mockImplementation(async (query) => {
    if (fails(query)) throw new Error('down')
    return ranked.slice(query.start_pos, query.start_pos + query.data_count)
  })
})

/** A grid of the day's gainers alone. */
async function open() {
  const isShown = ref(true)
  const props = {
    plateList: [{ name: '沪市', marketCodes: ['XSHG'] }],
    rankLayout: [[defaultLayout[0]![0]!]],
    prefixName: 'fund',
  }
  // Wrapped in a parent, since what a Vue component provides reaches its descendants and not
  // itself.
  const grid = mount(
    {
      setup() {
        provideViewActivity(() => isShown.value)
        return () => h(ComprehensiveRanking, props)
      },
    },
    { global: { plugins: [createPinia()], mocks: { $t: String } } },
  )
  // Longer than the 50 ms before rows are subscribed and the 200 ms between paints together.
  await pass(300)
  const row = (index: number) => grid.findAll('.grid-row')[index]!
  return {
    grid,
    isShown,
    row,
    cell: (index: number, column: number) => row(index).findAll('.grid-cell')[column]!,
    texts: (selector: string) => grid.findAll(`${selector} .grid-cell`).map((cell) => cell.text()),
    async press(key: string) {
      await grid.find('[role=rowgroup]').trigger('keydown', { key })
      await pass(300)
    },
  }
}

async function push(...quotes: SnapshotRecord[]) {
  const keys = quotes.map(({ prod_code_all }) => prod_code_all as string)
  world.live[0]!.options.onQuotes!(quotes, keys)
  // Beyond the paint interval of 200 ms, yet within the 600 ms of a mark: the push is painted and
  // still marked.
  await pass(250)
}

it('keeps the rows in sight live, each by its whole key, and marks a change for a moment', async () => {
  const { cell, texts } = await open()
  // In the order of keys, not of ranks: "." sorts before "0", so 1.XSHG precedes 10.XSHG, although
  // 10 is ranked first.
  expect(world.live[0]!.codes()).toEqual(['1.XSHG', '10.XSHG', '2.XSHG'])

  await push(
    quote('1', { last_px: 9.5, px_change_rate: -5 }),
    quote('2', { last_px: 12, trade_status: 'SUSP' }),
  )
  // Security 1 keeps rank 2 despite its fall: a push changes figures, and only an answer of the
  // ranking reorders rows.
  expect(texts('.grid-row').join(' ')).toBe(
    '1 10 股10 11.00 10.00% 2 1 股1 9.50 -5.00% 3 2 股2 -- --',
  )
  expect(cell(1, 3).classes()).toEqual(['grid-cell', 'decrease', 'animation-decrease'])
  // Where no value is shown, there is neither colour nor mark, though the price went from 11 to
  // 12.
  expect(cell(2, 3).classes()).toEqual(['grid-cell'])
  await pass(1_000)
  expect(cell(1, 3).classes()).toEqual(['grid-cell', 'decrease'])
})

/**
 * The time is written as HHMMSS and milliseconds: 10_30_04_000 is four seconds past 10:30.
 */
const at = (data_timestamp: number, last_px: number) =>
  quote('1', { market_date: 20261230, data_timestamp, last_px })

it('shows the newest price of a row, whether it was pushed or ranked', async () => {
  const { cell } = await open()
  await push(at(10_30_04_000, 12))
  const shown: string[] = []
  // Where nothing is pushed any more, an older answer counts in the end: a price may be withdrawn.
  for (const answer of [at(10_30_00_000, 11), at(10_30_00_000, 11), at(10_30_12_000, 13)]) {
    ranked = [answer]
    await pass(REFRESH)
    shown.push(cell(0, 3).text())
  }
  // The push of 10:30:04 holds off the first answer of 10:30:00, but not the same answer one
  // refresh later.
  expect(shown).toEqual(['12.00', '11.00', '13.00'])
})

it('shows a price that was taken back no longer than the server that ranks does', async () => {
  const [wrong, right] = [at(10_30_04_000, 12), at(10_30_00_000, 11)]
  const { cell } = await open()
  await push(wrong)
  await push(right)
  for (const answer of [wrong, right]) {
    ranked = [answer]
    await pass(REFRESH)
  }
  expect(cell(0, 3).text()).toBe('11.00')
})

it('colours a future against its last settlement', async () => {
  ranked = [
    quote('CU', { prod_code_all: 'CU.XSGE', hq_type_code: 'XSGE.FC.METAL', prev_settlement: 12 }),
  ]
  // 11 is a rise against the preclose_px of 10 but a fall against the settlement of 12, so the
  // colour tells which base was taken.
  expect((await open()).cell(0, 3).classes()).toContain('decrease')
})

it('lets highlight and keys follow their security through a refresh, until it is gone', async () => {
  const { row, texts, press } = await open()
  await row(0).trigger('click')
  ranked = [ranked[1]!, ranked[0]!]
  await pass(REFRESH)
  expect(texts('.active').slice(0, 2)).toEqual(['2', '10'])
  await press('F1')

  ranked = [ranked[0]!]
  await pass(REFRESH)
  expect(texts('.active')).toEqual([])
  await press('F1')
  // F1 was pressed twice, but the second time the highlighted security had left the ranking.
  expect(world.tickDetail.mock.calls).toMatchObject([[{ prod_code: '10' }]])
})

it('refreshes also after a failure, and rests behind another view', async () => {
  const { cell, isShown } = await open()
  ranked.reverse()
  fails = () => true
  await pass(REFRESH)
  // The order was reversed before the failure, so the old first row proves that a failed refresh
  // leaves the rows standing.
  expect(cell(0, 1).text()).toBe('10')
  fails = () => false
  await pass(REFRESH)
  expect(cell(0, 1).text()).toBe('3')

  isShown.value = false
  world.sort.mockClear()
  await pass(5 * REFRESH)
  expect(world.sort).not.toHaveBeenCalled()
  isShown.value = true
  await pass()
  // The interval ran out behind the other view and the call stayed due, so coming back asks at
  // once, without another wait.
  expect(world.sort).toHaveBeenCalledOnce()
})

it('asks for the size again until it has it, and stays in its window when the next one fails', async () => {
  ranked = Array.from({ length: 450 }, (_, index) => quote(String(index)))
  fails = ({ fields }) => fields === 'prod_code'
  const { row, texts, press } = await open()
  fails = () => false
  await pass(REFRESH)
  await row(0).trigger('click')
  await press('ArrowUp')
  // Going up from the first rank leads round to the last, which can be found only once the size is
  // known.
  expect(texts('.active')[0]).toBe('450')

  fails = () => true
  await press('ArrowDown')
  fails = () => false
  await pass(REFRESH)
  // The failed turn is forgotten, so the refresh asks for the window at 250 again, not for the one
  // at 0.
  expect(texts('.active')[0]).toBe('450')
  await press('ArrowDown')
  expect(texts('.active')[0]).toBe('1')
})

it("reports a double-click under its view's prefix", async () => {
  await (await open()).row(1).trigger('dblclick')
  expect(world.track.mock.calls.flat()).toEqual([
    { eventName: 'stockoverview_switch_code', switching_mode: '板块切换', stock_code: '1.XSHG' },
    {
      eventName: 'fund_quoteranking_doubleclick',
      market_selection_box: '沪市',
      tab_name: '今日涨幅排名',
      stock_code: '1.XSHG',
    },
  ])
})

/*
 * Drives a board list against a faked quote service whose sort answers come only when a test hands
 * them out. Each such request lands in one shared queue, oldest first; a test takes it out,
 * answers or fails it, then lets promises and watchers run. This makes races between answers
 * repeatable. Securities are single letters, so that an order reads as a string such as "edcba".
 * The clock is faked too, so the refresh every 8 seconds comes only when a test moves it on.
 */
import { createPinia, setActivePinia } from 'pinia'
import { effectScope, reactive, shallowRef } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { MarketProduct } from '@/contract/services/fin'
import { mergeDetails, productsOf } from '@/market_data/caches/marketTables'
import { ListKind, type QuoteBoardParams } from '../params'
import type { BoardListOptions } from './useBoardList'

/** Requests that wait for the test to answer them. */
interface Asked {
  parameters: Record<string, unknown>
  answer: (codes: string) => void
  fail: () => void
}
const asked: Asked[] = []
const ask = (parameters: Record<string, unknown>) =>
  new Promise((resolve, reject) =>
    asked.push({
      parameters,
      // One record per letter: "ed" answers with e.XSHG and d.XSHG, in that rank order.
      answer: (codes) => resolve(records(codes)),
      fail: () => reject(new Error('no answer')),
    }),
  )
const records = (codes: string) =>
  [...codes].map((code) => ({ prod_code_all: `${code}.XSHG`, hq_type_code: 'XSHG.ESA.M' }))

/**
 * Premium rates bypass the queue: the one test that needs them sets their answers beforehand, so
 * its loads can be awaited directly.
 */
const quote = { sort: ask, sortCrossMarket: ask, getPremiumRate: vi.fn() }
const fin = {
  block: { sort: ask },
  quote,
  cache: { getProductList: (codes: string[]) => codes.flatMap(productsOf) },
  plate: {},
}
// Vitest hoists this call, but the factory reads `fin` only once the module is imported. Hence the
// dynamic import below: a static one would run before `fin` has its value.
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { fin } }) }))
const { useBoardList } = await import('./useBoardList')

/**
 * The board reads these through a getter and does not watch them, so a change here counts only
 * from the next load.
 */
const params = reactive<QuoteBoardParams>({ type: ListKind.Block, blockCode: 'A' })
const price = { id: 'last_px', name: '现价', canSort: 1 } as const
const premium = {
  id: 'premium',
  name: '溢价',
  canSort: 1,
  sortInterface: 'premiumrate_sort',
} as const
const columns = shallowRef<ReturnType<BoardListOptions['columns']>>([])
const view = reactive({ isActive: true })
/**
 * A plain object will do, since the board reads the window at the moment it asks. The count of 2
 * is the `data_count` of requests for ranks in sight.
 */
const sight = { first: 0, count: 2, total: 5 }
const replaced = vi.fn<BoardListOptions['replaced']>()
let scope = effectScope()
let board: ReturnType<typeof useBoardList>

const shown = () => board.list.value.map(({ prod_code }) => prod_code).join('')
/**
 * Moving the clock by 0 ms runs pending promises and watchers without reaching the refresh timer.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)
const next = () => asked.shift()!

/**
 * Loads and answers one whole list. The load must not be awaited before its answer is given, or
 * the test would hang. The request is queued synchronously, so it can be taken at once.
 */
async function loaded(codes = 'edcba', sortFieldName = 'last_px') {
  Object.assign(params, { sortFieldName })
  void board.load()
  next().answer(codes)
  await settle()
}

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  asked.length = 0
  Object.assign(params, { type: ListKind.Block, blockCode: 'A', sortFieldName: '' })
  Object.assign(sight, { first: 0 })
  view.isActive = true
  columns.value = [price, premium]
  scope = effectScope()
  board = scope.run(() =>
    useBoardList({
      params: () => params,
      columns: () => columns.value,
      rowWindow: () => sight,
      active: () => view.isActive,
      canSort: () => true,
      refreshTime: () => 8_000,
      customSort: () => undefined,
      replaced,
      // Must call `apply`: edited lists and fresh ranks reach the board's list only through it.
      reranked: (apply) => apply(),
    }),
  )!
})
afterEach(() => {
  // Disposing of the scope clears the board, so no timer or watcher of one test reaches into the
  // next.
  scope.stop()
  vi.useRealTimers()
})

it('shows the newest list, whichever answer comes last', async () => {
  void board.load()
  params.blockCode = 'B'
  void board.load()
  const [first, second] = [next(), next()]
  second.answer('b')
  first.answer('a')
  await settle()
  expect([first.parameters.prod_code, second.parameters.prod_code, shown()]).toEqual([
    'A',
    'B',
    'b',
  ])
})

// A failed replacement alone would leave "ab" standing; it is the load that then empties the list.
it('says that a list failed, and does not keep the one before', async () => {
  await loaded('ab')
  void board.load()
  next().fail()
  await settle()
  expect([board.state.value, shown()]).toEqual(['failed', ''])
})

it.each(['last_px', ''])(
  'asks again for a whole list that has failed, sorted by "%s"',
  async (field) => {
    Object.assign(params, { sortFieldName: field })
    void board.load()
    next().fail()
    await settle()
    // These are functions because each retry is queued only after its 8 seconds. The first fails,
    // which must set the timer again; the second brings the list.
    for (const answer of [() => next().fail(), () => next().answer('edcba')]) {
      await vi.advanceTimersByTimeAsync(8_000)
      expect([board.state.value, asked[0]?.parameters.data_count]).toEqual(['failed', 10_000])
      answer()
      await settle()
    }
    expect([board.state.value, shown()]).toEqual(['ready', 'edcba'])
  },
)

it('sorts largest first, then smallest, and shows the first ranks before the whole list is there', async () => {
  await loaded('abcde', '')
  void board.sortBy('last_px')
  // The whole list is asked for before the ranks in sight, so the queue holds them in this order.
  const [whole, inSight] = [next(), next()]
  expect([whole.parameters.data_count, inSight.parameters]).toMatchObject([
    10_000,
    { data_count: 2, sort_type: 1 },
  ])
  inSight.answer('ed')
  await settle()
  // "ed" goes to the front, and the rest of "abcde" keeps its order: "ed" + "abc".
  expect(shown()).toBe('edabc')
  whole.answer('edcba')
  await settle()
  expect(shown()).toBe('edcba')
  void board.sortBy('last_px')
  expect(next().parameters.sort_type).toBe(0)
})

it('stays as it is when a sort fails, and says that it did', async () => {
  await loaded('edcba')
  const before = board.sort.value
  const outcome = board.sortBy('last_px')
  const [whole, inSight] = [next(), next()]
  // This puts "abedc" on show for a while, so the failure has to bring back both the rows and the
  // sort.
  inSight.answer('ab')
  await settle()
  whole.fail()
  await settle()
  expect([await outcome, shown(), board.sort.value]).toEqual(['failed', 'edcba', before])
})

it('takes a list that is sorted while it is on its way for the new one that it is', async () => {
  await loaded('abc')
  params.blockCode = 'B'
  void board.load()
  void board.sortBy('last_px')
  next().answer('d')
  // The sort has made the load's answer "d" void. As the board was still loading, the sorted list
  // counts as new.
  next().answer('de')
  await settle()
  expect([shown(), replaced.mock.lastCall?.[1]]).toEqual(['de', 'new'])
})

it('goes back to the order of its host when the user removes the column that it is sorted by', async () => {
  await loaded('abcde', '')
  void board.sortBy('last_px')
  next().answer('edcba')
  next().answer('ed')
  await settle()
  expect([shown(), board.isChanged.value]).toEqual(['edcba', true])
  columns.value = [premium]
  await settle()
  next().answer('abcde')
  await settle()
  expect([shown(), board.sort.value, board.isChanged.value]).toEqual(['abcde', undefined, false])
})

// Clearing drops the source, without which sorting, refreshing and a change of columns ask for
// nothing.
it('does not sort the list before while it waits for what comes next', async () => {
  await loaded('abc')
  board.clear()
  await board.sortBy('last_px')
  await board.refresh()
  // The columns of the next list may come before its securities.
  columns.value = [premium]
  await settle()
  expect(asked).toHaveLength(0)
})

it('puts fresh ranks into their places, and goes on after one that failed', async () => {
  await loaded('edcba')
  sight.first = 1
  await vi.advanceTimersByTimeAsync(8_000)
  const refresh = next()
  expect(refresh.parameters).toMatchObject({ start_pos: 1, data_count: 2 })
  refresh.answer('ba')
  await settle()
  // From "edcba", "ba" is taken out and put in at 1: "e" + "ba" + "dc".
  expect(shown()).toBe('ebadc')
  await vi.advanceTimersByTimeAsync(8_000)
  next().fail()
  await settle()
  expect(shown()).toBe('ebadc')
  await vi.advanceTimersByTimeAsync(8_000)
  expect(asked).toHaveLength(1)
})

it('lists the members of a new day in the order that it has, and keeps its rows when they do not come', async () => {
  await loaded('ba', '')
  void board.renew()
  next().fail()
  await settle()
  expect([board.state.value, shown()]).toEqual(['ready', 'ba'])
  void board.renew()
  next().answer('cb')
  await settle()
  expect([shown(), replaced.mock.lastCall![1]]).toEqual(['cb', 'edited'])
})

// The list must be sorted here, as a ready board without a sort has no ranks to refresh.
it('asks for nothing while nobody sees it, and at once when somebody does', async () => {
  await loaded()
  view.isActive = false
  await vi.advanceTimersByTimeAsync(60_000)
  expect(asked).toHaveLength(0)
  view.isActive = true
  await settle()
  expect(asked).toHaveLength(1)
})

it('asks again for a list that failed when somebody comes back to it', async () => {
  void board.load()
  next().fail()
  view.isActive = false
  await settle()
  view.isActive = true
  await settle()
  next().answer('ab')
  await settle()
  expect([board.state.value, shown()]).toEqual(['ready', 'ab'])
})

it('keeps the securities of an explicit list that the servers do not rank', async () => {
  const securities = [...'abc'].map((prod_code) => ({
    prod_code,
    finance_mic: 'XSHG',
    hq_type_code: '',
    blockName: prod_code,
  }))
  Object.assign(params, { type: ListKind.Explicit, blockCode: securities })
  await loaded('ca')
  // The answer ranks only c and a; b follows as the member left over.
  expect(shown()).toBe('cab')
  expect(board.list.value[0], 'with what the list says of them').toMatchObject({ blockName: 'c' })
})

it('asks for the next page after a full one', async () => {
  Object.assign(params, { type: ListKind.Markets, blockCode: ['XSHG'] })
  void board.load()
  next().answer('x'.repeat(10_000))
  await settle()
  const second = next()
  expect(second.parameters).toMatchObject({ start_pos: 10_000, en_hq_type_code: 'XSHG' })
  second.answer('')
  await settle()
  expect(board.list.value).toHaveLength(10_000)
})

it('reads a sorted block to its end for an export, or else takes the order that it has', async () => {
  await loaded('cba')
  const read = board.orderReader()
  const whole = read()
  next().answer('x'.repeat(10_000))
  await settle()
  next().answer('y')
  // A full page of 10,000 calls for another, whose single record ends the reading.
  expect(await whole).toHaveLength(10_001)
  const refused = read()
  next().fail()
  expect(await refused).toBe(board.list.value)
})

it('takes the ranks in sight from the premium rates of all', async () => {
  const rates = (codes: string) =>
    [...codes].map((prod_code) => ({ prod_code, finance_mic: 'XSHG', hq_type_code: 'XSHG' }))
  quote.getPremiumRate.mockResolvedValueOnce(rates('abcd')).mockResolvedValueOnce(rates('dcba'))
  const markets = { type: ListKind.Markets, blockCode: ['XSHG'], sortFieldName: 'premium' }
  Object.assign(params, markets)
  await board.load()
  sight.first = 1
  await board.refresh()
  // The refresh cuts ranks 1 and 2, "cb", out of "dcba" and puts them into "abcd" at 1: "a" + "cb"
  // + "d".
  expect(shown()).toBe('acbd')
})

it('lists markets from the tables of the page only when all of them have come', async () => {
  const table = (prod_code: string) => ({ products: [{ prod_code } as MarketProduct] })
  Object.assign(params, { type: ListKind.Markets, blockCode: ['XSHG', 'XSHE'] })
  mergeDetails({ XSHG: table('a') })
  await loaded('ab', '')
  expect(shown()).toBe('ab')

  // With both tables there, the load sends no request and can be awaited without an answer.
  mergeDetails({ XSHE: table('c') })
  await board.load()
  expect(shown()).toBe('ac')
})

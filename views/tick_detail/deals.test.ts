/*
 * Runs the modules behind the list of deals with the tick request, the cache and `zuf` faked. It
 * follows a tick into a file and through the filter, then checks the paging of history, the
 * reading of pushed quotes, and the window that moves over the blocks. `getTickData` is reset
 * before each test, so a test that loads ticks must set its own answers.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import type { PairedTick } from '@/components/quotes/detail/tape/history'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'

const getTickData = vi.fn()
vi.mock('@/market_data/history/fetches', () => ({ getTickData }))
const cache = {
  getMarketSummary: () => ({ px_precision: 2 }),
  getTradeSectionGroup: () => [{ open_time: 900, close_time: 1700 }],
}
vi.stubGlobal('zuf', fakeZuf({ api: { fin: { cache } } }))
/**
 * Loaded here and not by a static import, which would run before `getTickData` and the global
 * `zuf` exist.
 */
const { faultOf, filterOf, noBounds } = await import('./dealFilter')
const { dealKindOf, readingOf, sheetOf } = await import('./dealKinds')
const { dealSourceOf } = await import('./dealSource')
const { blocksIn, useBlockWindow } = await import('./useBlockWindow')

beforeEach(() => void getTickData.mockReset())

function securityOf(marketCode: string) {
  const [finance_mic, ...type] = marketCode.split('.')
  return { prod_code: 'A', finance_mic, hq_type_code: type.join('.') } as StockCodeKey
}

const tick: PairedTick = {
  time: 93005,
  price: 7.12345,
  volume: 1_250,
  balance: 88_000,
  count: 3,
  direction: 1,
  paired: 2.5,
}

test.each([
  ['XSHG.ESA.M', 4, '时间 价格 成交', '7.12 12'],
  ['XSHE.ESA.M', 4, '时间 价格 成交 笔数', '7.12 12 3'],
  ['CCFX.FF.INDEX.SZ50', 4, '时间 价格 成交', '7.12 1250'],
  ['XSHG.MRI', 4, '时间 价格 成交', '7.12 88000'],
  ['XSHG.D.GB', 4, '时间 净价 成交额', '7.12 88000'],
  ['FXCFES.RMBI', 5, '时间 价格 涨跌PIP', '7.1235 34.5'],
  ['FXCFES.RMBI', 4, '时间 价格 涨跌PIP', '7.1235 35'],
  ['AUCFES.GFRX', 2, '时间 价格 涨跌', '7.12 0.12'],
  ['RDNQ.FSQ', 5, '时间 买价 卖价', '7.12345 2.50000'],
  ['BONDCFES.FBR', 4, '时间 净价 收益率', '7.12 2.50'],
])('the file of %s with %i decimals', (marketCode, tick_size, captions, line) => {
  const security = securityOf(marketCode)
  const quote = { tick_size, shares_per_hand: 100, business_final_px: 7.12, preclose_px: 7 }
  const sheet = sheetOf(dealKindOf(security), [tick], readingOf(security, quote))
  expect(sheet.map((row) => row.join(' '))).toEqual([captions, `09:30:05 ${line}`])
})

// The text 0 is a bound, unlike an empty field, so the 12 lots of the tick exceed it; a bound of
// 12 or of the exact price lets it pass.
test.each([
  [{}, true],
  [{ timeFloor: '09:30', timeUpper: '09:30:05' }, true],
  [{ timeFloor: '9：30', timeUpper: '９:31' }, true],
  [{ timeUpper: '09:30' }, false],
  [{ tradeUpper: '12' }, true],
  [{ tradeUpper: '0' }, false],
  [{ tradeFloor: '13' }, false],
  [{ priceFloor: '7.12345' }, true],
  [{ priceUpper: '7.1' }, false],
])('the filter %o lets a deal pass: %s', (fields, passes) => {
  const reading = readingOf(securityOf('XSHG.ESA.M'), { shares_per_hand: 100 })
  expect(filterOf({ ...noBounds, ...fields })(tick, reading)).toBe(passes)
})

// Times are compared as numbers, 100000 against 93100, where the text 9:31 would come after 10:00.
test.each([
  [{ tradeFloor: '50', tradeUpper: '10' }, '下限不能大于上限'],
  [{ timeFloor: '10:00', timeUpper: '9:31' }, '下限不能大于上限'],
  [{ timeUpper: '25:00' }, '时间格式如 09:30:00'],
  [{ tradeFloor: '50', priceUpper: '10', timeFloor: '9:30' }, ''],
])('the bounds %o are refused with "%s"', (fields, fault) => {
  expect(faultOf({ ...noBounds, ...fields })).toBe(fault)
})

const answer = (rows: number[][], key: string) => ({
  tickData: { data: { tick: { [key]: rows } } },
})

test('a yield stands beside the price of its own time, and a quote without a deal makes no row', async () => {
  const series: Record<number, number[][]> = {
    2: [
      [100000, 99],
      [100100, 98],
      [100100, 97],
      [100200, 96],
    ],
    1: [
      [100100, 2.1],
      [100100, 2.2],
      [100130, 2.3],
    ],
  }
  getTickData.mockImplementation(({ prod_code, business_type }) =>
    answer(series[business_type]!, prod_code),
  )
  const { page, read } = await dealSourceOf(securityOf('BONDCFES.FBR'))
  // Rows of one time pair up in their order, 2.1 and then 2.2. The yield of 100130 has no price at
  // that time and is dropped.
  expect((await page(0, 10)).map(({ paired }) => paired)).toEqual([undefined, 2.1, 2.2, undefined])

  const quote = (time: number, last_px: number) =>
    ({
      data_timestamp: time * 1000,
      business_data_grp: [null, { last_px: 2 }, { last_px }],
    }) as unknown as SnapshotRecord
  // The first quote counts as history, the second brings nothing new, and the fourth falls in the
  // same second as the third.
  const pushed = [quote(100300, 96), quote(100303, 96), quote(100306, 95), quote(100306, 94)]
  expect(pushed.map((each) => read(each)?.price)).toEqual([undefined, undefined, 95, undefined])
})

test.each([
  [25_000, [0, 10_000, 20_000]],
  [10_000, [0, 10_000]],
])('a day of %i ticks is asked for at %j', async (count, positions) => {
  const day = Array.from({ length: count }, () => [100000, 1])
  getTickData.mockImplementation(({ prod_code, start_pos, data_count }) =>
    answer(day.slice(start_pos, start_pos + data_count), prod_code),
  )
  const { page } = await dealSourceOf(securityOf('XSHG.ESA.M'))
  expect(await page(0, -1)).toHaveLength(count)
  // A full answer of 10,000 may not be the last, so exactly 10,000 ticks need a second request
  // that comes back empty.
  expect(getTickData.mock.calls.map(([{ start_pos }]) => start_pos)).toEqual(positions)
})

test('the size of the list decides its blocks and their rows', () => {
  // At 550 the quotient (550 - 300) / 250 is 1; one pixel more rounds up to 2, and 3000 would give
  // 11 but for the limit of 5.
  expect(
    [550, 551, 1300, 1301, 3000].map((width) => blocksIn({ width, height: 100 }).blockCount),
  ).toEqual([1, 2, 4, 5, 5])
  expect([51, 52, 100].map((height) => blocksIn({ width: 500, height }).blockRows)).toEqual([
    0, 1, 2,
  ])
})

test('the window follows the newest deals only while it shows them', async () => {
  const total = ref(230)
  const loadOlder = () => Promise.resolve(((total.value += 20), 20))
  // 4 blocks of 25 rows, as one of 26 slots holds captions: 100 rows on screen, so the newest
  // window of 230 starts at 130.
  const blocks = blocksIn({ width: 1300, height: 26 * 26 })
  const { first, selected, press } = useBlockWindow(
    { total: () => total.value, edition: () => 1, loadOlder },
    () => blocks,
  )
  async function after(key: string) {
    press({ key, preventDefault() {} } as KeyboardEvent)
    // `press` returns no promise, so the ticks give a load of older rows time to finish.
    await nextTick()
    await nextTick()
    return [first.value, selected.value]
  }
  expect(await after('PageUp')).toEqual([30, 99])
  total.value += 5
  expect(await after('ArrowLeft')).toEqual([30, 74])
  // The 30 rows before the window are less than a page, so 20 older ones are loaded first; 30 + 20
  // - 100 stops at 0.
  expect(await after('PageUp')).toEqual([0, 74])
  expect(await after('ArrowRight')).toEqual([0, 99])
  expect(await after('ArrowDown')).toEqual([1, 99])
  await after('PageDown')
  await after('PageDown')
  total.value += 5
  // 255 rows put the last window at 155; once it is reached, 5 more move it to 160.
  expect(first.value).toBe(160)
})

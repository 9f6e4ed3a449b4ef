/*
 * Loads histories from a mocked server and checks the written lines, the joining of pages, the
 * exported file and the effect of a live quote. A market code picks the kind of product, `serve`
 * supplies bars for the K-line requests, and `linesOf` turns the loaded rows into text as the
 * table would. Mocks are reset before each test, so a test has to set its answers before it loads.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { historyRows, interbankColumns } from '@/components/bond/history/historyTable'
import { NO_VALUE, type SnapshotRecord, type StockCodeKey } from '@/contract/security'
import type { KlineRequest } from '@/market_data/history/fetches'

const server = { getKLineData: vi.fn(), getFundKLineData: vi.fn() }
const exportNormal = vi.fn()
vi.mock('@/market_data/history/fetches', () => server)
vi.mock('@/components/common/export/excelUtils', () => ({
  exportNormal,
  getExcelPath: (name: string) => name,
}))
vi.mock('@/components/common/dialogs/boxes', () => ({ showMessageBox: vi.fn() }))
vi.stubGlobal(
  'zuf',
  fakeZuf({
    api: {
      fin: {
        cache: {
          getMarketSummary: () => ({ px_precision: 2 }),
          getTradeSectionGroup: () => Promise.resolve([]),
        },
      },
    },
  }),
)
/**
 * Imported here and not at the top, because the mock factories return `server` and `exportNormal`,
 * which must exist by then, and the `zuf` global is stubbed first.
 */
const { getBars } = await import('@/market_data/history/bars')
const { History } = await import('./history')
const { followQuote } = await import('./liveBar')
const { formatOf, tableOf } = await import('./table')
const { download } = await import('./download')

// Drops recorded calls along with the answers, so `mock.calls[0]` belongs to the running test.
beforeEach(() => void vi.resetAllMocks())

/**
 * "XSHG.ESA.M" splits into the market "XSHG" and the type "ESA.M"; "OF" alone leaves the type
 * empty.
 */
function securityOf(marketCode: string) {
  const [finance_mic, ...type] = marketCode.split('.')
  return { prod_code: 'A', finance_mic, hq_type_code: type.join('.') } as StockCodeKey
}

const prices = ['preclose_px', 'open_px', 'high_px', 'low_px', 'close_px']
/**
 * Names the numbers of `bar` by position, so the two must keep the same order.
 */
const fields = ['min_time', ...prices, 'business_amount', 'business_balance', 'turnover_ratio']

/** Answers as servers do: a page ends with the bar that it is asked by. */
const serve = (barsOf: (group?: number) => number[][]) =>
  server.getKLineData.mockImplementation(
    ({ symbol, date, minTime, count, business_type }: KlineRequest) => {
      // Date and minute join into the form of a bar's time, as 20240315 and 1030 into
      // 202403151030. Without a date nothing is cut off, and the newest bars are served.
      const until = date ? Number(`${date}${minTime}`) : Infinity
      const bars = barsOf(business_type).filter(([time]) => time! <= until)
      return { data: { candle: { fields, [symbol]: bars.slice(-count!) } } }
    },
  )

/**
 * The close before is 9 and the opening 10, so a change shows which of the two it was counted
 * from.
 */
const bar = (time: number, close: number, open = 10) => [
  time,
  9,
  open,
  12,
  8,
  close,
  1_230_000,
  5e7,
  125,
]
const load = (marketCode: string, period = 6) =>
  History.load({ security: securityOf(marketCode), period, mode: 2 })

function linesOf({ kind, rows, subject }: Awaited<ReturnType<typeof load>>, quote = {}) {
  const { header, cells } = tableOf(
    kind,
    rows,
    formatOf(subject, { shares_per_hand: 100, tick_size: 4, ...quote }),
  )
  // An empty cell inside a line still adds its space, so splitting by spaces keeps the columns in
  // place; empty cells at the end are trimmed away.
  return rows.map((_, row) =>
    header
      .map((_, i) => cells!.at(row, i)?.content)
      .join(' ')
      .trim(),
  )
}

const DAY = '2024-03-15,五'
const usual = `${DAY} 10.00 12.00 8.00 11.00 +1.00 +10.00`

// The lines are those of the second day: 11 after a close of 10 gives +1.00 and +10.00, (12 - 8) /
// 10 gives 40.00, and 1,230,000 shares in lots of 100 give 1.23万.
test.each([
  ['XSHG.ESA.M', `${usual} 40.00 5000万 1.23万 1.25`],
  ['XSHG.D.GB', `${usual} 5000万`],
  ['BONDCFES.BNPJI', `${usual} 40.00 1.23万`],
  ['BONDCFES.FBSR', usual],
  ['GL-AMER.AMER', `${usual} 40.00`],
  ['FXCFES.RMBI', `${DAY} 10.0000 12.0000 8.0000 11.0000 +1.0000 +10.00`],
  ['MMCFES.CPR', `${DAY} 10.00 12.00 8.00 11.00 +100.00 +10.00 1.23万`],
  ['MMCFES.CBSA', `${DAY} 11.00 +100.00 +10.00`],
])('a day of %s', async (marketCode, line) => {
  serve(() => [bar(20240314, 10), bar(20240315, 11)])
  expect(linesOf(await load(marketCode))[1]).toBe(line)
})

test("a future's newest day changes from the settlement, as its quote does; the days before from the close", async () => {
  // The 0 fills the tenth place, which `readBar` skips, so that the settlement falls into the
  // eleventh.
  const settled = (time: number, close: number, settlement: number) =>
    bar(time, close).concat(0, settlement)
  serve(() => [settled(20240313, 10, 9), settled(20240314, 11, 12.5), settled(20240315, 12, 0)])
  const history = await load('XSGE.FC.METAL')
  const changes = () => linesOf(history).map((line) => line.split(' ')[5])
  // The middle day counts from the close, 11 - 10; the newest from the settlement before it, 12 -
  // 12.5.
  expect(changes().slice(1)).toEqual(['+1.00', '-0.50'])

  // A main contract has changed month since the day before.
  const quote: Partial<SnapshotRecord> = {
    market_date: 20240315,
    data_timestamp: 1,
    prev_settlement: 11.75,
  }
  // The quote's own previous settlement now takes precedence: 12 - 11.75 is +0.25.
  followQuote(history, quote as SnapshotRecord, Number)
  expect(changes().slice(1)).toEqual(['+1.00', '+0.25'])
  // A refresh sets every base anew from the closes, so the history has to remember the quote to
  // arrive at +0.25 again.
  await history.refreshNewest()
  expect(changes().slice(1)).toEqual(['+1.00', '+0.25'])
})

test("an interbank bond's day has the volume that its own page tells", async () => {
  serve(() => [bar(20240315, 2.5)])
  const [line] = linesOf(await load('BONDCFES.FBR'))
  const bars = await getBars(securityOf('BONDCFES.FBR'), { period: 6, count: 1 })
  const [ownPage] = historyRows([bars], interbankColumns, 2)
  expect([line!.split(' ')[3], ownPage!.cells[2]!.text]).toEqual(['1.23万', '1.23万'])
})

test('minutes have a time and no turnover ratio; what is missing reads "--"', async () => {
  // The first close of 0 still allows a change, 11 - 0, but no percentage of it: rate and
  // amplitude read "--". The turnover ratio is an empty last cell, which the trimming removes.
  serve(() => [bar(202403150930, 0), bar(202403151030, 11, NO_VALUE)])
  expect(linesOf(await load('XSHG.ESA.M', 13))[1]).toBe(
    '2024-03-15,10:30 -- 12.00 8.00 11.00 +11.00 -- -- 5000万 1.23万',
  )
})

test.each([
  [5, 1.084, 1.08512, '11.2'],
  [3, 151.1, 151.234, '134'],
])('with %i decimals, from %f to %f are %s pips', async (tick_size, before, close, pips) => {
  serve(() => [bar(20240314, before), bar(20240315, close)])
  expect(linesOf(await load('RDNQ.FSQ'), { tick_size })[1]!.split(' ')[5]).toBe(pips)
})

test('a gap in one of two series shifts nothing', async () => {
  // The second series has no bar on the 14th. Its price stays empty there, and 101 stands beside
  // the 15th instead of moving up a day.
  serve((group) =>
    group === 1
      ? [bar(20240313, 2), bar(20240314, 3), bar(20240315, 2.5)]
      : [bar(20240313, 99), bar(20240315, 101)],
  )
  const lines = linesOf(await load('BONDCFES.FBR')).map((line) => line.split(' ').slice(1, 5))
  expect(lines.slice(1)).toEqual([
    ['3.00', '+100.00', '1.23万', ''],
    ['2.50', '-50.00', '1.23万', '101.00'],
  ])
})

test('writes currencies with all their decimals, and a swap below 0 like any other price', async () => {
  // The percentages are taken of the size of the base: a change of -1 against -10 is -10.00, and a
  // span of 4 is 40.00.
  serve(() => [[20240315, -10, -10, -8, -12, -11, 0, 0, 0]])
  expect(linesOf(await load('FXCFES.FWRX'), { tick_size: 5 })[0]).toContain(
    ' -10.00000 -8.00000 -12.00000 -11.00000 -1.00000 -10.00 40.00 ',
  )
})

/** A bar a minute, each closing a little higher. */
const minutes = (count: number) =>
  Array.from({ length: count }, (_, i) =>
    bar(Number(new Date(i * 60_000).toISOString().replace(/\D/g, '').slice(0, 12)), i),
  )

test('pages join without a repeat, each asked for as the first; a failed one can be asked for again', async () => {
  serve(() => minutes(1_500))
  const history = await load('MMCFES.CPR', 1)
  // A failed request must not stay behind as the page under way, or the calls below would get the
  // same error.
  server.getKLineData.mockRejectedValueOnce(new Error('no answer'))
  await expect(history.loadOlder()).rejects.toThrow('no answer')
  // Both callers share one request, so both hear of the same 500 rows.
  expect(await Promise.all([history.loadOlder(), history.loadOlder()])).toEqual([500, 500])
  expect(history.hasOlder).toBe(false)
  // Each minute closes 1 above the last, so a repeat, a gap or a wrong base at the border of the
  // pages would break the row of ones.
  expect(history.rows.slice(1).map(([own]) => own!.close - own!.base)).toEqual(Array(1_499).fill(1))
  const asked = server.getKLineData.mock.calls.map(([{ mode, business_type }]) => [
    mode,
    business_type,
  ])
  // Three requests: the first page, the failed one, and the one that two callers shared.
  expect(asked).toEqual(Array.from({ length: 3 }, () => [2, 1]))
})

test('a file of minutes holds the newest 2,400, with all that came since the table was loaded', async () => {
  const all = minutes(5_000)
  // The last 30 minutes are held back until the table is loaded, so only the refresh within
  // `download` can bring them.
  serve(() => all.slice(0, -30))
  const history = await load('XSHG.ESA.M', 1)
  serve(() => all)
  await download(history, {
    format: formatOf(history.subject),
    code: 'A',
    loadOlder: () => history.loadOlder(),
  })
  const [name, [, ...rows]] = exportNormal.mock.calls[0] as [string, unknown[][]]
  // The last close, 4999.00, proves the refresh; the balance is the plain number 5e7 and not the
  // screen's 5000万.
  expect([name, rows.length, rows.at(-1)![4], rows[0]![8]]).toEqual([
    '1分钟后复权历史成交_A',
    2_400,
    '4999.00',
    5e7,
  ])
  // Even the first row of the file has its change, since its base was set before the older rows
  // were cut off.
  expect(new Set(rows.map((row) => row[5]))).toEqual(new Set(['+1.00']))
})

test('a fund pages by four years, and reports its own changes', async () => {
  // The second row has neither a value nor a change, so `readNetValues` leaves it out; the null
  // rate of the first counts as 0.
  const rows = [
    { infodate: '2024-03-15', pdgr: 1.5, change: 0.01, changepct: null },
    { infodate: '2024-03-18' },
  ]
  server.getFundKLineData
    .mockResolvedValueOnce({ data: { rows } })
    .mockResolvedValue({ data: { rows: [] } })
  const history = await load('OF')
  expect(linesOf(history)).toEqual([`${DAY} 1.5000 +0.0100 0.00`])
  await history.loadOlder()
  // The older page ends on the day before the oldest bar held, 2024-03-15, and begins four years
  // before that bar.
  expect(server.getFundKLineData.mock.lastCall![0]).toMatchObject({
    BeginDate: '2020-03-15',
    EndDate: '2024-03-14',
    mode: 'Back',
  })
  // A page without bars ends the paging.
  expect(history.hasOlder).toBe(false)
})

// The adjustment turns the quote's 9, 11, 8 and 10 into 11.75, 14.25, 10.5 and 13. The week keeps
// its opening of 10 and its low of 8, which is under 10.5, but takes the higher 14.25. In the last
// two cases the loaded bar stays as it was.
test.each<[string, period: number, Partial<SnapshotRecord>, expected: number[]]>([
  ['a day takes all, adjusted', 6, {}, [11.75, 14.25, 10.5, 13, 700]],
  ['a week keeps its opening, low and volume', 7, {}, [10, 14.25, 8, 13, 1_230_000]],
  ['an auction has one price', 6, { trade_status: 'OCALL' }, [13, 13, 13, 13, 1_230_000]],
  ['a halt changes nothing', 6, { trade_status: 'HALT' }, [10, 12, 8, 11, 1_230_000]],
  ['nor does another day', 6, { market_date: 20240318 }, [10, 12, 8, 11, 1_230_000]],
])('of a quote, %s', async (_, period, fields, expected) => {
  serve(() => [bar(20240315, 11)])
  const history = await load('XSHG.ESA.M', period)
  const prices = { open_px: 9, high_px: 11, low_px: 8, last_px: 10, business_amount: 700 }
  const quote = {
    market_date: 20240315,
    data_timestamp: 1,
    trade_status: 'TRADE',
    ...prices,
    ...fields,
  }
  followQuote(history, quote as SnapshotRecord, (price) => price * 1.25 + 0.5)
  const { open, high, low, close, volume } = history.rows[0]![0]!
  expect([open, high, low, close, volume]).toEqual(expected)
})

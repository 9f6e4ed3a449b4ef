/*
 * Asks stopped markets the questions that screens ask, through minute trends, sorted blocks,
 * single fields and report queries, and compares the answers with each other. Most cases share
 * `at`, which stands at 24 December 2026; the Stock Connect minutes and the test of the first
 * ranking take markets of the 23rd. Few numbers are fixed: the checks hold relations, such as sums
 * that agree or values that rise, so they mostly survive a change of the generated prices.
 */
import { setImmediate } from 'node:timers/promises'
import { describe, expect, it, vi } from 'vitest'
import type { FieldsTable } from '@/contract/server'
import { trends } from '../../../quote/trends'
import { sortBlock } from '../../../quote/sort'
import { prepareRanking } from '../../../reports/funds/ranking'
import { answerQuery } from '../../../reports/queries'
import { stoppedMarket } from '../../../testing/market'

const at = stoppedMarket({ date: 20261224 })
/**
 * Strictly: two equal neighbours fail. An empty list passes, so a caller has to check the length
 * itself where that matters.
 */
const isRising = (values: number[]) => values.every((value, i) => !i || value > values[i - 1]!)

describe('Stock Connect', () => {
  const fields = 'business_amount,business_balance'
  // Thursday is a short day in Hong Kong.
  const wednesday = stoppedMarket({ date: 20261223 })
  // A row's first column is skipped below; then come the two fields in the order of `fields`. For
  // a turnover they are bought and sold, for a quota what is left and the limit.
  const minutesOf = (key: string) =>
    trends(wednesday.source, { prod_code: key, fields }, true)[key] as number[][]

  // SGT and SZ2HK are absent because that quota is told as a constant 2 ** 63, from which no net
  // buy can be worked out.
  it.each([
    ['HGT.XHKG-NOTU', 'SH2HK.ML2HK'],
    ['GGTSH.XHKG-SOTU', 'HK2SH.HK2ML'],
    ['GGTSZ.XHKG-SOTU', 'HK2SZ.HK2ML'],
  ])(
    '%s only grows, takes its net buy from the quota, and ends in its quote',
    (turnover, quota) => {
      const [traded, left] = [minutesOf(turnover), minutesOf(quota)]
      expect(traded.length).toBeGreaterThan(180)
      // Bought and sold are each half the turnover, plus or minus half the net buy. Both rise only
      // while the net buy changes more slowly than the turnover, which limits the waves in
      // connect.ts.
      for (const column of [1, 2]) expect(isRising(traded.map((row) => row[column]!))).toBe(true)
      expect(new Set(left.map((row) => row[2])).size).toBe(1)
      traded.forEach(([, bought = 0, sold = 0], index) => {
        const [, balance = 0, limit = 0] = left[index]!
        // Waiting orders take 0.2% of the turnover from the quota beside the net buy. At 10
        // billion traded the two sides differ by 20 million, well within the 100 million allowed
        // here.
        expect(Math.abs(limit - balance - (bought - sold))).toBeLessThan((bought + sold) / 100)
      })
      for (const [key, rows] of [
        [turnover, traded],
        [quota, left],
      ] as const)
        expect(rows.at(-1)!.slice(1)).toEqual(
          fields.split(',').map((field) => wednesday.read(key, field)),
        )
    },
  )

  // The last array holds the status of 24, 25 and 26 December. The 26th is a Saturday and reads 2
  // when the clock stands at the 28th, but 1 when it is the computer's own today.
  it.each([
    ['closes both ways on a holiday of Hong Kong', 28, [1, 2, 2]],
    // The market stands at the Thursday before.
    ["takes the computer's today for the market's", 26, [1, 2, 1]],
  ])('%s', (_, today, both) => {
    // Only `Date` is replaced, so real timers go on. Months count from 0: 11 is December.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, today) })
    const range = { BeginDate: '2026-12-24', EndDate: '2026-12-26' }
    const ApiName = 'Fund.Topic.Other.HSGTTradingDayInfo'
    const statuses = (TradingType: string) =>
      answerQuery(at.source, { ApiName, TradingType, ...range }).data.rows.map(
        (row) => (row as number[])[1],
      )
    expect([statuses('1'), statuses('2')]).toEqual([both, both])
    vi.useRealTimers()
  })
})

describe('bonds and money', () => {
  // Turns the table, whose `fields` name the columns of all its other entries, into one object per
  // row. What `more` holds replaces the defaults.
  function listOf(prod_code: string, more = {}) {
    const { fields, ...rows } = sortBlock(at.source, {
      prod_code,
      special_marker: 1,
      ...more,
    }) as FieldsTable
    return Object.values(rows).map((row) =>
      Object.fromEntries(fields.map((field, index) => [field, (row as never[])[index]!])),
    )
  }

  it('lists each quoted bond in one class, and company bonds of both exchanges', () => {
    const classes = 'TSY PFB COM COMT2 FB MUN CP SCP MTN CORP ABS'.split(' ')
    const fields = 'prod_code,hq_type_code,data_name'
    const lists = classes.map((name) => listOf(`${name}.Q.XBBD`, { fields }))
    for (const list of lists)
      expect(list[0]).toMatchObject({
        hq_type_code: 'BONDCFES.FBCR',
        data_name: expect.any(String),
      })
    // A bond listed in two classes would leave the set smaller than the joined lists.
    expect(new Set(lists.flat().map(({ prod_code }) => prod_code)).size).toBe(lists.flat().length)
    const types = listOf('X03937.XI.VEPUIF', { fields }).map(({ hq_type_code }) => hq_type_code)
    expect(new Set(types)).toEqual(new Set(['XSHG.D.CPF', 'XSHE.D.CPF']))
  })

  it('has yields that rise with the tenor and with the risk, also when no fields are named', () => {
    const curves = ['TSY', 'CDB', 'GSA', 'GCORPAAA', 'NGCORPAAA'].map((name) =>
      listOf(`${name}.SC.XBBD`),
    )
    expect(curves[0]![0]).toMatchObject({ business_term: '1Y', market_date: 20261223 })
    const yields = curves.map((points) => points.map(({ last_px }) => Number(last_px)))
    // The added list takes the first point of each curve, so the names above must stand from the
    // lowest risk to the highest.
    expect([...yields, yields.map(([first]) => first!)].every(isRising)).toBe(true)
    // A precision of -2 allows a distance of 50: anything between 100 and 200 passes.
    expect(yields[0]![0]).toBeCloseTo(150, -2)
  })

  it('tells with Shibor the mean of its last five fixings', () => {
    const shibor = at.securityOf('CNYSHIBOR3M.MMCFES')
    const { dayIndex } = at.market.moment(shibor)
    const closes = [0, 1, 2, 3, 4].map((ago) => at.bars.dayBar(shibor, dayIndex - ago)!.close)
    const groups = at.read<{ last_px: number }[]>('CNYSHIBOR3M.MMCFES', 'business_data_grp')
    // Dividing by 5e4 takes the mean of five and brings stored closes to the quoted scale: five
    // closes of 15,000 give 1.5.
    expect(groups[2]!.last_px).toBeCloseTo(closes.reduce((a, b) => a + b) / 5e4, 3)
  })
})

// The logarithm treats both directions alike: ratios from about 0.55 to 1.82 pass, and a ratio of
// 0 fails. 930724 is the recipe at position 23 counted from 930701, so reordering the recipes
// changes which index is measured.
it.each(['399305.XSHE', '399309.XSHE', '930724.CSI'])(
  "measures the volume of %s against its members' own",
  (key) => expect(Math.abs(Math.log(at.read(key, 'vol_ratio')))).toBeLessThan(0.6),
)

describe('the ranking of funds', () => {
  type Row = Record<string, number | null> & { gilcode: string }
  const ranking = (PlateCode: string, more = {}) =>
    answerQuery(at.source, { ApiName: 'FT.Fundamentals.Fund.NetWorthData', PlateCode, ...more })
      .data.rows as Row[]

  it('lets other calls through while the first one of a day is worked out', async () => {
    const { source } = stoppedMarket({ date: 20261223 })
    const query = { ApiName: 'FT.Fundamentals.Fund.NetWorthData', PlateCode: '1202010' }
    // The immediate wins only if the ranking gives way to the event loop while it works. Once the
    // ranking is ready, its undefined arrives first. This needs a fresh market, as a ranking
    // already worked out would win at once.
    const first = () => Promise.race([prepareRanking(source, query), setImmediate('another call')])
    expect(await first()).toBe('another call')
    await prepareRanking(source, query)
    expect(await first()).toBeUndefined()
  })

  it('puts each of at least 450 funds into one of six types', () => {
    const counts = [7, 8, 9, 10, 11, 12].map((type) => ranking(String(1202000 + type)).length)
    expect(Math.min(...counts)).toBeGreaterThan(0)
    // A fund in two types would raise the sum above the whole list, and one in none would lower
    // it.
    expect(counts.reduce((a, b) => a + b)).toBe(ranking('1202').length)
    expect(ranking('1202').length).toBeGreaterThanOrEqual(450)
  })

  it('has each fund once on its pages, and the young ones last in a long period', () => {
    const Sorts = [{ Field: 'LastFiveYear', Sort: 'asc' }]
    // Three pages of 200 hold 600 funds at most; a longer ranking needs more pages here.
    const rows = [1, 2, 3].flatMap((PageNo) =>
      ranking('1202', { Sorts, Page: { PageNo, PageSize: 200 } }),
    )
    expect(new Set(rows.map(({ gilcode }) => gilcode)).size).toBe(ranking('1202').length)
    const returns = rows.map(({ lastfiveyear }) => lastfiveyear ?? Infinity)
    // Two missing returns are both Infinity, whose difference is NaN, hence the separate case for
    // equal values. The line after makes sure that at least one fund is too young.
    expect(returns).toEqual(returns.toSorted((a, b) => (a === b ? 0 : a - b)))
    expect(returns.at(-1)).toBe(Infinity)
  })

  it("agrees with each fund's own net values", () => {
    for (const row of ranking('1202011')) {
      const query = { ApiName: 'FT.Fundamentals.Fund.MarketTrend', GilCode: row.gilcode }
      const values = answerQuery(at.source, { ...query, BeginDate: '2004-01-01' }).data
        .rows as Row[]
      expect(values.at(-1)).toMatchObject({
        pdgr: row.networth,
        changepct: expect.closeTo(row.ratio!, 1),
      })
      // The first value since 2004 serves as the fund's start: from 1.00 to 1.25 is 25%.
      expect(row.sinceinception).toBeCloseTo((row.networth! / values[0]!.pdgr! - 1) * 100, 1)
    }
  })
})

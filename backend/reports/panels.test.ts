/*
 * Holds the panels of companies, bonds, funds and futures against each other: a figure that
 * appears in a report, a board column and a quote has to be the same in each, up to rounding. Most
 * tests read one market stopped on 25 December 2026; those that need another date, or a market
 * nobody has asked yet, start their own. The helpers turn report answers into plain rows, and the
 * last test changes a price in the shared market.
 */
import { describe, expect, it } from 'vitest'
import type { Call } from '../http/call'
import { keyOf } from '../market/security'
import { holdingCosts } from '../quote/extras/chips'
import { stoppedMarket } from '../testing/market'
import { earningsOf, ratiosOf, summaryOf } from './accounts'
import { goodsOfShare } from './goods'
import { indicatorValue } from './indicators'
import { checkReport, listNews, titleOf } from './news'
import { answerReport } from './queries'

/**
 * A value of type never fits where a number or a string is wanted, so tests can use fields without
 * casts. The compiler therefore checks nothing about them.
 */
type Row = Record<string, never>

const { source, securityOf, read, setPrice, market } = stoppedMarket({ date: 20261225 })

const rowsOf = (ApiName: string, fields: object, from = source) =>
  (answerReport(from, { ApiName, ...fields }).data as { rows: Row[] }).rows

/**
 * Fund reports answer with a list of named tables; this makes them reachable by name. Tests with a
 * market of their own must pass its source, or they read the shared one.
 */
function tablesOf(name: string, GilCode: string, from = source): Record<string, Row[]> {
  const { data } = answerReport(from, { ApiName: `FT.Fundamentals.Fund.${name}`, GilCode })
  return Object.fromEntries((data as Row[]).map((table) => [table.name, table.rows]))
}

/**
 * A row that lacks the field turns the sum into NaN; it is not skipped.
 */
const sum = (rows: Row[], field: string) => rows.reduce((all, row) => all + row[field]!, 0)

describe('a company', () => {
  // In March the newest report is still that of the September before, and in early July that of
  // March.
  it.each([
    [20261225, '2026-09-30'],
    [20260310, '2025-09-30'],
    [20260706, '2026-03-31'],
  ])('on %i has reported until %s, alike in summary, ratios and quote', (date, reported) => {
    const then = stoppedMarket({ date })
    const subject = { source: then.source, security: then.securityOf('600519.XSHG') }
    const summary = summaryOf(subject)
    const eps = Number(ratiosOf(subject).epsQuarter)
    expect(summary.newestreportdate).toBe(reported)
    expect(summary.netprofitnewest / subject.security.shares).toBeCloseTo(eps, 1)
    expect(then.read('600519.XSHG', 'eps')).toBeCloseTo(eps, 1)
    // A precision of -1 allows a difference below 5, that of 1 in the other checks one below 0.05.
    expect(indicatorValue('12848', subject)).toBeCloseTo(summary.totaloperatingrevenuenewest, -1)
    const margin = (summary.netprofitnewest / summary.totaloperatingrevenuenewest) * 100
    expect(indicatorValue('22616', subject)).toBeCloseTo(margin, 1)
    expect(parseFloat(ratiosOf(subject).npmQuarter!)).toBeCloseTo(margin, 1)
  })

  it('keeps what it earned in a year, and a fund what it held in a quarter, when more is reported', () => {
    const figuresOn = (date: number) => {
      // These names hide the shared market's, so source has to be handed on to tablesOf below.
      const { source, securityOf } = stoppedMarket({ date })
      const earnings = earningsOf({ source, security: securityOf('600519.XSHG') })
      // Each figure has a partner whose name ends in "time" and which holds its period. Only the
      // figures are kept here, and the partner becomes the key of the map.
      const years = Object.keys(earnings).filter((name) => !name.endsWith('time'))
      const { gilCode } = securityOf('510300.XSHG')
      const quarters = tablesOf('BasicInfo', gilCode, source).TopFiveDateAndScaleInfo!
      return new Map([
        ...years.map((name) => [earnings[`${name}time`], earnings[name]] as const),
        ...quarters.map((one) => [one.quarterlydate, one.quarterlyscale] as const),
      ])
    }
    const [before, after] = [figuresOn(20261225), figuresOn(20270510)]
    const kept = [...before.keys()].filter((period) => after.has(period))
    // The exact count makes sure that the loop below has something to compare.
    expect(kept).toHaveLength(5 + 3)
    // The second argument of expect names the period when a figure differs.
    for (const period of kept) expect(after.get(period), period).toBe(before.get(period))
  })

  it('deals in the goods whose contracts list it, at a basis of spot less future', () => {
    const shares = rowsOf('Futures.F9.CommodityFutures.RelatedIndividualStocks', {
      gilCode: securityOf('CU888.XSGE').gilCode,
    })
    expect(shares.length).toBeGreaterThan(0)
    for (const { secucode, hssecumarket } of shares) {
      const goods = goodsOfShare(source, securityOf(`${secucode}.${hssecumarket}`))
      const copper = goods.find(({ prod_code }) => prod_code === 'CU888')!
      // Spot 100 against a future of 103 makes a basis of -3, so the sign matters.
      expect(copper.Basis).toBe(copper.CurrentPrice - read('CU888.XSGE'))
    }
  })

  it('has notices of its own exchange, and reports that can be found again', () => {
    const call = { headers: { host: 'here' } } as Call
    const list = (kind: 'bulletin' | 'research') =>
      listNews(source, kind)({ gilCode: '000001.SZ', pageSize: 50 }, call).data.dataList
    expect(new Set(list('bulletin').map((one) => one.infoSource))).toEqual(
      new Set(['深圳证券交易所']),
    )
    for (const { publishDate, researchId, title } of list('research')) {
      expect(publishDate).toMatch(/^(\d\d:\d\d:\d\d|\d{4}-\d\d-\d\d)$/)
      expect(titleOf(source, researchId!)).toBe(title)
    }
    // Only reports marked BR are put to checkReport. It says yes to one broker's code alone, so
    // both answers must turn up among them.
    const kept = list('research').filter((one) => one.source === 'BR')
    const answers = kept.map((one) => checkReport({ ...one }, call).data.isWhitelist)
    expect(new Set(answers).size).toBe(2)
  })

  it('has chips all over the range of a day, and fewer before its end', () => {
    const chipsAt = (min_time: number) => {
      const asked = { en_prod_code: '600000.XSHG', date: 20261224, min_time }
      const { data } = holdingCosts(source, asked) as { data: Record<string, Row[]> }
      return data.qplus_stock_chip![0]!.price_vol_grp as unknown as Row[]
    }
    const share = securityOf('600000.XSHG')
    // The market stands on the 25th, so the index before today's is the 24th, the date that
    // chipsAt asks for.
    const { low, high, volume } = source.bars.dayBar(share, market.moment(share).dayIndex - 1)!
    const inRange = chipsAt(0).filter(({ hq_px }) => hq_px! >= low / 100 && hq_px! <= high / 100)
    // Bars count in hundredths and chips have one row for each: a low of 1012 and a high of 1030
    // make 19 rows, both ends included.
    expect(inRange).toHaveLength(high - low + 1)
    const later = sum(chipsAt(0), 'business_amount') - sum(chipsAt(1000), 'business_amount')
    // The day's total less that at the earlier time is what came later: over 30% of the volume,
    // but not all of it, as some had traded before.
    expect(later).toBeGreaterThan(volume * 0.3)
    expect(later).toBeLessThan(volume)
  })
})

it('quotes an open-end fund by its last net value, and beside that has an estimate', () => {
  const value = (id: string) =>
    indicatorValue(id, { source, security: securityOf('000001.OF') }) as number
  expect(read('000001.OF')).toBe(value('61938'))
  expect(read('000001.OF', 'px_change')).toBe(value('61940'))
  expect(read('000001.OF', 'px_change_rate')).toBeCloseTo(value('61942'), 1)
  // The estimate has its own key, and takes the last net value as its previous close.
  expect(read('000001.QPLRVT', 'preclose_px')).toBe(value('61938'))
})

it.each(['EM.LOF', 'EM.ETF'])('gives a fund of %s the net value that its quote has', (type) => {
  const fund = market.universe.ofMarket('XSHG').find((each) => each.type === type)!
  const value = indicatorValue('31547', { source, security: fund })
  expect(value).toBe(read(keyOf(fund), 'debt_fund_value'))
})

it('gives the terms of a convertible bond as its quote has them, also once its share has paid a bonus', () => {
  // A date in mid-2027 leaves time for shares to pay a bonus, which lowers the conversion price of
  // their bonds.
  const { source, market, read } = stoppedMarket({ date: 20270630 })
  const bonds = market.universe.ofMarket('XSHG.D.CCF')
  for (const bond of bonds) {
    const subject = { source, security: bond }
    const [terms] = rowsOf('FTFinaData', { InterType: '5', GilCode: bond.gilCode }, source)
    const price = terms!.converttostockprice
    expect(price).toBe(read(keyOf(bond), 'debt_to_equity_px'))
    expect(price).toBe(indicatorValue('39554', subject))
    // What 100 yuan of face value is worth in shares: at a share price of 12 and a conversion
    // price of 10 that is 120.
    const worth = (100 * read(`${terms!.convertsecucode}.XSHG`)) / price!
    expect(worth).toBeCloseTo(read(keyOf(bond), 'debt_to_equity_value'), 2)
    expect(terms!.bondbalance).toBeCloseTo(Number(indicatorValue('32985', subject)), 1)
    expect(terms!.nconvertratio).toBe(`${Number(indicatorValue('55932', subject)).toFixed(2)}%`)
  }
  // At least one price must lie more than a tenth under the bond's strike, or the loop above would
  // have seen no adjusted terms.
  const changed = bonds.filter(
    (bond) => read(keyOf(bond), 'debt_to_equity_px') < 0.9 * bond.strike!,
  )
  expect(changed).not.toEqual([])
})

it('knows how units of an ETF are created', () => {
  expect(rowsOf('FTFinaData', { InterType: '6', GilCode: '159915.OF' })).toHaveLength(1)
})

it.each([
  ['CU888.XSGE', '5吨/手'],
  ['AU888.XSGE', '1000克/手'],
  ['SC888.XINE', '1000桶/手'],
  ['IF888.CCFX', '300元/点'],
  ['600519.XSHG', null],
])('counts a contract of %s as %s', (key, lot) => {
  // The texts have the form that lotOf builds, the multiplier and then the unit; what is no future
  // has null.
  expect(indicatorValue('35910', { source, security: securityOf(key) })).toBe(lot)
})

it.each([
  ['21589', 'AAPL.XNAS', 'CU888.XSGE'],
  ['55336', 'CU888.XSGE', '600519.XSHG'],
  ['35886', 'CU888.XSGE', '000300.XSHG'],
  ['31523', '510300.XSHG', '600519.XSHG'],
  ['31547', '508000.XSHG', '000300.XSHG'],
])('tells indicator %s of %s, and not of %s', (id, owner, other) => {
  const value = (key: string) => indicatorValue(id, { source, security: securityOf(key) })
  // anything() accepts all but null and undefined, so the owner must have a value, while the other
  // must have exactly null.
  expect(value(owner)).toEqual(expect.anything())
  expect(value(other)).toBeNull()
})

describe('funds', () => {
  it.each(['000001.OF', '003001.OF', '004001.OF'])(
    '%s has the same size and returns in a board as in its panel',
    (GilCode) => {
      const column = (id: string) =>
        Number(indicatorValue(id, { source, security: securityOf(GilCode) }))
      const [capital] = tablesOf('CapitalInfo', GilCode).CapitalInfo!
      // The panel tells the size in yuan and the column in units of 1e8.
      expect(column('56792')).toBeCloseTo(capital!.latestscale! / 1e8, 1)
      // Units in ten thousands times the net value make ten thousands of yuan: 50,000 at 1.2 are
      // 60,000, which is 6 in the column's unit.
      expect((column('31484') * column('31547')) / 10_000).toBeCloseTo(column('56792'), 1)
      expect(column('38702')).toBe(capital!.annupanddown)
      // This figure is never above zero, nor above the return since the start: a fund that stands
      // 10% under its beginning must show -10 or less.
      expect(column('38690')).toBeLessThanOrEqual(Math.min(0, column('31509')))
    },
  )

  it.each([
    ['000001.OF', 5],
    ['003001.OF', 1],
    ['004001.OF', 5],
    ['006001.OF', 5],
  ])('%s has type %i, and one story in all its tables', (GilCode, fundtypecode) => {
    expect(rowsOf('FT.Fundamentals.Fund.FundType', { GilCode })).toEqual([{ fundtypecode }])
    // The shares of the asset classes have to make up the whole, within 0.005.
    expect(sum(tablesOf('BasicInfo', GilCode).AssetInfo!, 'assetratio')).toBeCloseTo(100)
    const [capital] = tablesOf('CapitalInfo', GilCode).CapitalInfo!
    const company = tablesOf('FundCompany', GilCode)
    const manager = tablesOf('FundManager', GilCode)
    expect(capital!.yearupanddown).not.toBe(0)
    expect(company.FundCompanyInfo![0]!.b2).toBe(capital!.fundcompany)
    expect(sum(company.ProductStructureInfo!, 'a1')).toBe(company.FundCompanyInfo![0]!.a4)
    expect(manager.FundManagerInfo![0]!.name).toBe(capital!.fundmanager)
    // The manager's list of funds has to include the very fund that was asked for.
    expect(manager.PastFundInfo!.map((one) => one.pastfundname)).toContain(securityOf(GilCode).name)
  })

  it.each(['000139.OF', '004001.OF', '006001.OF', '006028.OF', '008029.OF'])(
    '%s began at one yuan, and has grown by what it returned',
    (GilCode) => {
      const [capital] = tablesOf('CapitalInfo', GilCode).CapitalInfo!
      // An accumulated value of 1.25 means a return of 25 since the start.
      expect((capital!.accumulatednet! - 1) * 100).toBeCloseTo(capital!.estupanddown!, 1)
    },
  )

  it('have paid the same however early somebody asks', () => {
    // A market of its own, because the first round of calls must find nothing that another test
    // has asked for; the second round then has to repeat its answers.
    const { market } = stoppedMarket({ date: 20261225 })
    const { closes, universe, moment } = market
    const funds = universe.ofMarket('QPLRVT')
    const paid = () => funds.map((fund) => closes.exRightsUntil(fund, moment(fund).dayIndex))
    expect(paid()).toEqual(paid())
  })

  it('tell nothing of a time before they were there, in no table', () => {
    // Sorted by listing date from the latest, so the first fund has the shortest past.
    const [youngest] = market.universe.ofMarket('QPLRVT').toSorted((a, b) => b.listed - a.listed)
    const { gilCode } = youngest!
    const column = (id: string) => indicatorValue(id, { source, security: youngest! })
    const [capital] = tablesOf('CapitalInfo', gilCode).CapitalInfo!
    const ranked = rowsOf('FT.Fundamentals.Fund.NetWorthData', { PlateCode: '1202' })
    const row = ranked.find(({ gilcode }) => gilcode === gilCode)!
    const everywhere = [capital!.yearupanddown, column('31523'), row.lastoneyear]
    const yearly = [capital!.annupanddown, column('38702'), row.annualizedreturn]
    // Three figures over a year and three yearly returns, each from the panel, the board and the
    // ranking. They must be null, as a zero would read like a real return.
    expect([...everywhere, ...yearly]).toEqual(Array(6).fill(null))
    expect([column('31509'), row.sinceinception]).toEqual(Array(2).fill(capital!.estupanddown))
    expect(capital!.latestscaledate).toBe(capital!.establishdate)
    expect(tablesOf('BasicInfo', gilCode).TopFiveDateAndScaleInfo).toEqual([])
  })

  it('are ranked by their returns', () => {
    const figures = Array.from({ length: 8 }, (_, index) => {
      const [row] = tablesOf('CapitalInfo', `00400${index + 1}.OF`).CapitalInfo!
      // parseInt reads the number with which the ranking text begins.
      return { change: Number(row!.tyearupanddown), rank: parseInt(row!.tyearranking!) }
    })
    // Whole entries are compared, so rank 1 has to belong to the largest change, and so on down
    // the list.
    expect(figures.toSorted((a, b) => a.rank - b.rank)).toEqual(
      figures.toSorted((a, b) => b.change - a.change),
    )
  })

  it.each([
    ['Fund.F9.IndexLinkedFund', { gilCode: '000300.SH' }],
    ['MBQ.Quotations.ThemeTagLinkFundReport', { PlateCode: '801010' }],
    ['Fund.F9.RelatedProducts.StockRelatedFund', { gilCode: '600000.SH' }],
  ])('%s lists some on the exchange and some off it', (name, fields) => {
    const rows = rowsOf(name, fields)
    // Both kinds must occur, and no third one.
    expect(new Set(rows.map((row) => row.floattype))).toEqual(new Set(['场内', '场外']))
    for (const row of rows) expect(securityOf(row.hssecucode!).name).toBe(row.secuabbr)
  })

  it('move with the index that they track', () => {
    const rateOf = (key: string) => read(key, 'px_change_rate')
    // Checked before the price is set below; the two rates may lie up to 0.4 percentage points
    // apart.
    expect(Math.abs(rateOf('512000.XSHG') - rateOf('801010.XBHS'))).toBeLessThan(0.4)
    // Puts the index 5% over its previous close in the market that the file shares. Whatever runs
    // after this sees the new price, so tests that rely on the old one belong above.
    setPrice('000300.XSHG', read('000300.XSHG', 'preclose_px') * 1.05)
    const { last, previous } = market.quote(securityOf('006001.OF'))
    // A precision of 0 leaves room for half a percentage point, as a fund follows its index only
    // closely.
    expect((last / previous - 1) * 100).toBeCloseTo(5, 0)
  })
})

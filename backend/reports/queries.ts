/*
 * Answers data queries by name. answerQuery finds the function for the ApiName, lets it build all
 * its rows, sorts them and cuts out the page asked for. The functions read the quote source and
 * the caller's parameters and keep nothing between calls. Where a security code is unknown, they
 * leave it out or return no rows instead of throwing.
 */
import type { DataBrowserReply } from '@/contract/server'
import { list, text, type Params } from '../http/call'
import { calendarOf, dateOfDay, dayOfDate } from '../market/calendar'
import { regionOf, unitOf } from '../market/closes'
import type { Security } from '../market/security'
import { companyOf } from '../market/shares'
import { round } from '../quote/numbers'
import type { QuoteSource } from '../quote/source'
import { dashed, indicatorValue } from './indicators'
import { searchPlates, sectorComponents, sectorInfo, sectorTree } from './plates'
import { mapSecurities } from './securities'

type Query = (source: QuoteSource, query: Params) => object[]

/**
 * Keeps the order and the repeats of the codes. An unknown code drops out, so the result can be
 * shorter than the list and must not be matched to it by index.
 */
const bySecurity = (source: QuoteSource, codes: string[]): Security[] =>
  codes.flatMap((code) => source.market.universe.byGilCode.get(code) ?? [])

interface Expression {
  Code: string
  Alias: string
}

/** One row a security, one member an indicator; members are written in lower case. */
const dataBrowser: Query = (source, query) => {
  const expressions = (query.IndicatorExps ?? []) as Expression[]
  // The indicators are spread in last, so an alias that reads "secucode" or "secuabbr" in lower
  // case replaces that member.
  return bySecurity(source, list(query, 'GilCodes')).map((security) => ({
    secucode: security.gilCode,
    secuabbr: security.name,
    ...Object.fromEntries(
      expressions.map(({ Code, Alias }) => [
        Alias.toLowerCase(),
        indicatorValue(Code, { source, security }),
      ]),
    ),
  }))
}

/** Fund values by numbered columns. */
const customService: Query = (source, query) => {
  // Of each pair only the code is read.
  const codes = (query.Codes ?? []) as [string, number][]
  const ids = list(query, 'Indexs')
  return codes.flatMap(([code]) => {
    const security = source.market.universe.byGilCode.get(code)
    if (!security) return []
    // The ids become member names. JavaScript lists whole-number names in ascending order, so a
    // reader must go by name and not by the order of Indexs.
    const values = ids.map((id) => [id, indicatorValue(id, { source, security })])
    return [{ codes: code, ...Object.fromEntries(values) }]
  })
}

const indexComponents: Query = (source, query) => {
  const [index] = bySecurity(source, [text(query, 'GilCode')])
  if (!index) return []
  return source.sectors.membersOf(index).map(({ name, gilCode, market, code }) => ({
    secuabbr: name,
    gilcode: gilCode,
    hssecumarket: market,
    secucode: code,
  }))
}

/**
 * A group number only has to be equal within a period and different in the next one: 20240315
 * gives 202403 by month and 2024 by year.
 */
const groupOfPeriod: Record<string, (date: number, day: number) => number> = {
  Day: (date) => date,
  // The number steps up at day 4, 11, 18 and so on; days 4 to 10 all give 1. If day 0 is a
  // Thursday, as in a count from 1970-01-01, weeks begin on Monday.
  Week: (_, day) => Math.floor((day + 3) / 7),
  Month: (date) => Math.floor(date / 100),
  Year: (date) => Math.floor(date / 10_000),
}

/**
 * "2024-03-15" becomes 20240315. An empty text gives 0 and an unreadable one NaN, and both fall
 * back to the other date.
 */
const dateOf = (value: string, otherwise: number) => Number(value.replaceAll('-', '')) || otherwise

/** A fund's net values, the last one of each period. */
const fundTrend: Query = (source, query) => {
  const [fund] = bySecurity(source, [text(query, 'GilCode')])
  if (!fund) return []
  const { days, indexAt } = calendarOf(regionOf(fund))
  // The present trading day is left out; the series ends on the day before it at the latest.
  const last = source.market.moment(fund).dayIndex - 1
  const from = indexAt(dayOfDate(dateOf(text(query, 'BeginDate'), 20150101)))
  const to = Math.min(last, indexAt(dayOfDate(dateOf(text(query, 'EndDate'), 20351231))))
  const groupOf = groupOfPeriod[text(query, 'TimePeriod')] ?? groupOfPeriod.Day!
  const unit = unitOf(fund)
  const rows: Record<string, unknown>[] = []
  let group = -1
  // The close ahead of the range gives the first row something to be compared with. The index is
  // held at 1 or above.
  let before = source.market.closes.closeOf(fund, Math.max(1, from - 1)) / unit
  for (let index = from; index <= to; index++) {
    const date = dateOfDay(days[index]!)
    const value = source.market.closes.closeOf(fund, index) / unit
    const next = groupOf(date, days[index]!)
    // A later day of the same period replaces the row, while before stays at the last value of the
    // previous period. By month, with 1.00 before the range, 1.02 and 1.05 in January and 1.04 in
    // February, January ends as 1.05 with a change of 0.05, and February shows -0.01 and -0.95 per
    // cent.
    if (next === group) rows.pop()
    else if (rows.length) before = rows.at(-1)!.pdgr as number
    group = next
    rows.push({
      infodate: dashed(date),
      type: '净值',
      pdgr: value,
      change: round(value - before),
      changepct: round((value / before - 1) * 100, 2),
    })
  }
  return rows
}

/** The figures of the fundamentals panel, by their kind. */
const companyFigures: Query = (source, query) => {
  const [security] = bySecurity(source, [text(query, 'GilCode')])
  // Covers an unknown code as well as a security without shares, for which there are no company
  // figures.
  if (!security?.shares) return []
  const { earningsPerShare, bookPerShare, revenue, profit } = companyOf(security)
  const year = Math.floor(source.market.moment(security).date / 10_000)
  const growth = (id: string) => indicatorValue(id, { source, security })
  if (text(query, 'InterType') === '2') {
    const years = {
      epsbeforetwoyear: -2,
      epsbeforeyear: -1,
      epsnewest: 0,
      forecastepsoneyear: 1,
      forecastepstwoyear: 2,
      forecastepsthreeyear: 3,
    }
    // Earnings grow by a tenth a year around the newest figure: 2.00 gives 1.818 for the year
    // before and 2.2 for the first forecast. The newest figure belongs to last year, so in 2026
    // epsnewest is marked 2025 and forecastepsoneyear 2026.
    return [
      Object.fromEntries(
        Object.entries(years).flatMap(([name, ahead]) => [
          [name, round(earningsPerShare * 1.1 ** ahead, 3)],
          [`${name}time`, String(year - 1 + ahead)],
        ]),
      ),
    ]
  }
  // Revenue and net profit are cut to three quarters, which goes with a report date at the end of
  // September. The ratios come from indicatorValue, so they agree with what a DataBrowser query
  // shows for the same ids.
  return [
    {
      newestreportdate: `${year}-09-30`,
      annualreportdate: `${year - 1}-12-31`,
      totaloperatingrevenuenewest: Math.round(revenue * 0.75),
      operatingprofitnewest: Math.round(profit * 0.9),
      netprofitnewest: Math.round(profit * 0.75),
      netoperatingcashflownewest: Math.round(profit * 0.8),
      netassetsnewest: Math.round(bookPerShare * security.shares),
      totaloperatingrevenueratio: growth('53020'),
      operatingprofitratio: growth('53030'),
      netprofitratio: growth('28677'),
      netoperatingcashflowratio: growth('22801'),
      netassetsratio: growth('21705'),
    },
  ]
}

/** The contract that is now the main one, as code and name joined by "-". */
const latestContract: Query = (source, query) => {
  const mains: Record<string, string> = {
    QHF9GUOZ: 'TF888.CCFX',
    QHF9SP: 'CU888.XSGE',
    QHF9GZ: 'IF888.CCFX',
  }
  const main = source.market.universe.find(mains[text(query, 'GilType')] ?? '')
  return main ? [{ a1: `${main.gilCode}-${main.name}` }] : []
}

const relatedShares: Query = (source, query) => {
  // The parameter is accepted in both spellings, the one with the small letter first.
  const [future] = bySecurity(source, [text(query, 'gilCode') || text(query, 'GilCode')])
  if (!future) return []
  const shares = source.market.universe.ofMarket('XSHG.ESA.M')
  // The relation is made up from the seeds: shares with the same remainder by 97 as the future
  // belong to it, so the list stays the same as long as the seeds do.
  return shares
    .filter(({ seed }) => seed % 97 === future.seed % 97)
    .map(({ name, code, market }) => ({ secuabbr: name, secucode: code, hssecumarket: market }))
}

/** By their names at the data vendor. */
const queries: Record<string, Query> = {
  SectorTree: sectorTree,
  SectorTreeV2: sectorTree,
  SectorInfo: sectorInfo,
  SectorComponent: sectorComponents,
  DataBrowserKeyGhost: searchPlates,
  'JY.Share.SecuCategory.SingleMapping': mapSecurities,
  'Index.F9.Component_Compare.IndexComponentReport': indexComponents,
  DataBrowser: dataBrowser,
  CustomService: customService,
  'FT.Fundamentals.Fund.MarketTrend': fundTrend,
  'FT.Fundamentals.Fund.FundType': () => [{ fundtypecode: 5 }],
  FTFinaData: companyFigures,
  'Futures.F9.Latest.Contract.Code': latestContract,
  'Futures.F9.CommodityFutures.RelatedIndividualStocks': relatedShares,
}

interface Sort {
  Field: string
  Sort: string
}

function sorted(rows: object[], sorts: Sort[]): object[] {
  const [first] = sorts
  const field = first?.Field.toLowerCase() ?? ''
  // Without a sort, without rows, or with a field that the first row lacks, the order stays as the
  // query made it. Only the first sort counts.
  if (!rows[0] || !(field in rows[0])) return rows
  const direction = first!.Sort === 'desc' ? -1 : 1
  // Numbers compare by size but texts by their characters, so "10" comes before "9" in members
  // that hold numbers as text.
  const valueOf = (row: object) => (row as Record<string, string | number>)[field]!
  return [...rows].sort((a, b) => (valueOf(a) < valueOf(b) ? -direction : direction))
}

/** A query nobody knows finds nothing; that is no failure. */
export function answerQuery(source: QuoteSource, query: Params): DataBrowserReply<object> {
  const run = queries[text(query, 'ApiName')]
  // Sorting comes before paging; otherwise each page would be ordered only within itself.
  const all = sorted(run?.(source, query) ?? [], (query.Sorts ?? []) as Sort[])
  const page = query.Page as { PageNo?: number; PageSize?: number } | undefined
  // Without a page size the page is as long as the whole result.
  const size = Number(page?.PageSize) || all.length
  // Pages count from 1: page 3 of size 20 starts at row 40. A page past the end is empty, while
  // queryfound still tells the full count.
  const start = ((Number(page?.PageNo) || 1) - 1) * size
  return {
    success: '1',
    code: '200',
    data: {
      rows: all.slice(start, start + size),
      attributes: { queryfound: String(all.length) },
    },
  }
}

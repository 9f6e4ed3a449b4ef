import { text } from '../../http/call'
import { calendarOf, dateOfDay, dayOfDate } from '../../market/calendar'
import { regionOf, unitOf } from '../../market/closes'
import { round } from '../../quote/numbers'
import { fundCompany, fundManager } from '../funds/people'
import { basicInfo, capitalInfo, type FundTables } from '../funds/profile'
import { incomeOf } from '../funds/returns'
import { dashed } from '../indicators'
import { bySecurity, type Queries, type Query } from './query'

const groupOfPeriod: Record<string, (date: number, day: number) => number> = {
  Day: (date) => date,
  Week: (_, day) => Math.floor((day + 3) / 7),
  Month: (date) => Math.floor(date / 100),
  Year: (date) => Math.floor(date / 10_000),
}

const dateOf = (value: string, otherwise: number) => Number(value.replaceAll('-', '')) || otherwise

/** A fund's net values, the last one of each period. */
const fundTrend: Query = (source, query) => {
  const [fund] = bySecurity(source, [text(query, 'GilCode')])
  if (!fund) return []
  const { days, indexAt } = calendarOf(regionOf(fund))
  const last = source.market.moment(fund).dayIndex - 1
  const from = indexAt(dayOfDate(dateOf(text(query, 'BeginDate'), 20150101)))
  const to = Math.min(last, indexAt(dayOfDate(dateOf(text(query, 'EndDate'), 20351231))))
  const groupOf = groupOfPeriod[text(query, 'TimePeriod')] ?? groupOfPeriod.Day!
  const unit = unitOf(fund)
  const rows: Record<string, unknown>[] = []
  let group = -1
  let before = source.market.closes.closeOf(fund, Math.max(1, from - 1)) / unit
  for (let index = from; index <= to; index++) {
    const date = dateOfDay(days[index]!)
    const value = source.market.closes.closeOf(fund, index) / unit
    const next = groupOf(date, days[index]!)
    if (next === group) rows.pop()
    else if (rows.length) before = rows.at(-1)!.pdgr as number
    group = next
    rows.push({
      infodate: dashed(date),
      type: '净值',
      pdgr: value,
      change: round(value - before),
      changepct: round((value / before - 1) * 100, 2),
      ...(fund.fund?.income && incomeOf(fund, days[index]!)),
    })
  }
  return rows
}

const [MONEY_MARKET, ANY_OTHER] = [1, 5]

const fundType: Query = (source, query) => {
  const [fund] = bySecurity(source, [text(query, 'GilCode')])
  return [{ fundtypecode: fund?.fund?.style === 'money' ? MONEY_MARKET : ANY_OTHER }]
}

const tablesOf =
  (read: FundTables): Query =>
  (source, query) =>
    bySecurity(source, [text(query, 'GilCode')])
      .filter(({ fund }) => fund)
      .flatMap((fund) => Object.entries(read(source, fund)).map(([name, rows]) => ({ name, rows })))

/** These answer a list of named tables, in place of one table. */
export const fundTableQueries: Queries = {
  'FT.Fundamentals.Fund.BasicInfo': tablesOf(basicInfo),
  'FT.Fundamentals.Fund.CapitalInfo': tablesOf(capitalInfo),
  'FT.Fundamentals.Fund.FundCompany': tablesOf(fundCompany),
  'FT.Fundamentals.Fund.FundManager': tablesOf(fundManager),
}

export const fundQueries: Queries = {
  'FT.Fundamentals.Fund.MarketTrend': fundTrend,
  'FT.Fundamentals.Fund.FundType': fundType,
}

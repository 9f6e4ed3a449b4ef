/*
 * Answers a fund's net values over time, its dividends, its type and the named tables of its
 * profile. For the trend, the dates asked for become indexes into the fund's trading days, one for
 * the end of a period paired with the end of the period before; closes and dividends are then read
 * at both. Dividends enter twice, once in the change and once in the adjustment, and the two must
 * come from the same list.
 */
import { dateIn, text, type Params } from '../../http/call'
import { adjustmentOf, type Adjustment } from '../../market/history/adjust'
import { unitOf } from '../../market/history/closes'
import type { Security } from '../../market/security'
import { dateOfDay, dayOfDate } from '../../market/time/calendar'
import { calendarFor, dateOfIndex } from '../../market/time/rules'
import { round } from '../../quote/numbers'
import type { QuoteSource } from '../../quote/source'
import { foundingOf } from '../funds/houses'
import { fundCompany, fundManager } from '../funds/people'
import { basicInfo, capitalInfo, type FundTables } from '../funds/profile'
import { dividendsOf, incomeOf, paidBetween } from '../funds/returns'
import { dashed } from '../indicators'
import { bySecurity, type Queries, type Query } from './query'

const groupOfPeriod: Record<string, (date: number, day: number) => number> = {
  Day: (date) => date,
  // The number steps up at days 4, 11, 18 and so on; the 3 only shifts where a week begins.
  Week: (_, day) => Math.floor((day + 3) / 7),
  // Keeps the year, 20261225 giving 202612, so the same month of two years stays apart.
  Month: (date) => Math.floor(date / 100),
  Year: (date) => Math.floor(date / 10_000),
}

const adjustments: Partial<Record<string, Adjustment>> = { Front: 'forward', Back: 'backward' }

/** The last day of each period that a query asks for, and the last one of the period before. */
function daysAsked({ market }: QuoteSource, fund: Security, query: Params) {
  const { days, indexAt } = calendarFor(fund)
  // The first trading day on or after a date: for a Sunday it takes the index of the Friday before
  // and adds one.
  const indexFrom = (date: number) => indexAt(dayOfDate(date) - 1) + 1
  const founded = indexFrom(foundingOf(fund))
  const from = Math.max(founded, indexFrom(dateIn(query, 'BeginDate') || 20150101))
  // The newest row is that of the trading day before the current one, even if the query's end date
  // lies later.
  const published = market.moment(fund).dayIndex - 1
  const to = Math.min(published, indexAt(dayOfDate(dateIn(query, 'EndDate') || 99991231)))
  const periodOf = groupOfPeriod[text(query, 'TimePeriod')] ?? groupOfPeriod.Day!
  const groupOf = (index: number) => periodOf(dateOfDay(days[index]!), days[index]!)

  // Walks back to the end of the previous period, so that a range starting on 18 November still
  // measures the month from the end of October. It stops at the founding, where a fund has nothing
  // earlier to compare with.
  let before = from
  while (before > founded && groupOf(before) === groupOf(from)) before--
  const asked: { day: number; index: number; before: number }[] = []
  for (let index = from; index <= to; index++) {
    // Skips days whose successor is in the same period. The last day of the range is kept
    // regardless, so an unfinished month shows where it stands. When the range starts after its
    // end the loop never runs and the answer is empty.
    if (index < to && groupOf(index + 1) === groupOf(index)) continue
    asked.push({ day: days[index]!, index, before })
    before = index
  }
  return asked
}

/** A fund's net values; of a money-market fund also its yields. A dividend is no loss, however they are adjusted. */
const fundTrend: Query = (source, query) => {
  const [fund] = bySecurity(source, [text(query, 'GilCode')])
  if (!fund) return []
  const { closeOf } = source.market.closes
  const dividends = dividendsOf(source, fund)
  const way = adjustments[text(query, 'SubscriptionWay')] ?? 'none'
  const adjustmentOn = adjustmentOf(dividends, way)
  const unit = unitOf(fund)
  return daysAsked(source, fund, query).map(({ day, index, before }) => {
    const [value, former] = [closeOf(fund, index) / unit, closeOf(fund, before) / unit]
    // Cash paid in between is added back: from 1.20 to 1.06 with 0.15 paid, the change is 0.01.
    const change = value + paidBetween(dividends, before, index) - former
    // The percentage is measured against the adjusted former value: 0.01 on 1.20 is 0.83, but with
    // an addend of 0.30 it is 0.67. The spread must stay last, as it replaces the type for funds
    // that tell their income.
    return {
      infodate: dashed(dateOfDay(day)),
      type: '净值',
      pdgr: round(value + adjustmentOn(index).addend),
      change: round(change),
      changepct: round((change / (former + adjustmentOn(before).addend)) * 100, 2),
      ...(fund.fund?.income && { type: '收益', ...incomeOf(fund, day) }),
    }
  })
}

/**
 * Dividends are held per unit and told per ten: 0.15 becomes 1.5元.
 */
const dividendRecord: Query = (source, query) =>
  bySecurity(source, [text(query, 'GilCode')]).flatMap((fund) =>
    dividendsOf(source, fund).map(({ dayIndex, cash }) => ({
      redate: dashed(dateOfIndex(fund, dayIndex)),
      describe: `每10份派现金${round(cash * 10)}元`,
    })),
  )

const [MONEY_MARKET, ANY_OTHER] = [1, 5]

const fundType: Query = (source, query) => {
  const [fund] = bySecurity(source, [text(query, 'GilCode')])
  // Unlike the other queries this answers a row even for an unknown code, which counts as any
  // other fund.
  return [{ fundtypecode: fund?.fund?.style === 'money' ? MONEY_MARKET : ANY_OTHER }]
}

/**
 * A security that is no fund gives an empty list, and the tables keep the order in which the
 * reader returns them.
 */
const tablesOf =
  (read: FundTables): Query =>
  (source, query) =>
    bySecurity(source, [text(query, 'GilCode')])
      .filter(({ fund }) => fund)
      .flatMap((fund) => Object.entries(read(source, fund)).map(([name, rows]) => ({ name, rows })))

/** Queries that answer a list of named tables, in place of one table. */
export const fundTableQueries: Queries = {
  'FT.Fundamentals.Fund.BasicInfo': tablesOf(basicInfo),
  'FT.Fundamentals.Fund.CapitalInfo': tablesOf(capitalInfo),
  'FT.Fundamentals.Fund.FundCompany': tablesOf(fundCompany),
  'FT.Fundamentals.Fund.FundManager': tablesOf(fundManager),
}

export const fundQueries: Queries = {
  'FT.Fundamentals.Fund.MarketTrend': fundTrend,
  'FT.Fundamentals.Fund.DividendRecord': dividendRecord,
  'FT.Fundamentals.Fund.FundType': fundType,
}

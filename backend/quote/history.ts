import type { FieldValue } from '@/contract/security'
import { changeSymbolSuffix } from '@/dictionaries/identity/legacySuffix'
import { barMinutes } from '@/dictionaries/time/periods'
import { list, number, text, type Params } from '../http/call'
import { adjustmentOf, type Adjustment } from '../market/history/adjust'
import type { Bar } from '../market/history/bars'
import { unitOf } from '../market/history/closes'
import { effectOf, type ExRight } from '../market/history/exRights'
import { listingIndex } from '../market/history/tradedDays'
import { inPieces } from '../market/inPieces'
import { isContract, isOpenFund, type Security } from '../market/security'
import { dateOfDay, dayOfDate } from '../market/time/calendar'
import { calendarFor, dateOfIndex, tradeRules } from '../market/time/rules'
import { barsInZone } from '../market/time/zoneHours'
import { historyTable, type HistoryTable, type RowFormat } from './historyTable'
import { interestAt } from './interest'
import { countOf, moneyOf, round, volumeUnitOf } from './numbers'
import { settlementOf } from './settlement'
import { seriesAsked, type QuoteSource } from './source'
import { floatOf } from './worth'

const adjustments: Adjustment[] = ['none', 'forward', 'backward']

/** Days belong together whose key is the same. */
const longPeriods: Record<number, (day: number) => number> = {
  6: (day) => day,
  7: (day) => Math.floor((day + 3) / 7),
  8: (day) => Math.floor(dateOfDay(day) / 100),
  9: (day) => Math.floor(dateOfDay(day) / 10_000),
}

/** The direction of a request for the bars behind its date. */
const AFTER = 2

/** The most bars that one answer holds. */
const longestRange = 3000

interface BarContext {
  source: QuoteSource
  security: Security
}

/** The prices of its bars are those that are shown. */
const format: RowFormat<Bar, BarContext> = {
  time: ['min_time', ({ time }) => time],
  fields: {
    preclose_px: ({ previous }) => previous,
    open_px: ({ open }) => open,
    high_px: ({ high }) => high,
    low_px: ({ low }) => low,
    close_px: ({ close }) => close,
    business_amount: (bar, { security }) => countOf(security, bar.volume) * volumeUnitOf(security),
    business_balance: (bar, { security }) => moneyOf(security, bar),
    // In hundredths of a per cent, unlike that of a quote.
    turnover_ratio(bar, { source, security }) {
      // A bonus has made shares more since then.
      const float =
        security.region >= 0
          ? source.market.issued(security, bar.dayIndex).floating
          : floatOf(source, security)
      return float ? round((bar.volume / float) * 10_000) : 0
    },
    amount(bar, { source, security }) {
      if (!isContract(security)) return 0
      const isPresent = bar.dayIndex === source.market.moment(security).dayIndex
      const minute = isPresent ? source.market.quote(security).minute : undefined
      return interestAt(source, security, bar.dayIndex, bar.minute ?? minute)
    },
    settlement: (bar, { source, security }) => settlementOf(source, security, bar.dayIndex) ?? 0,
  },
}

/** Writes the prices of a bar as they are shown, adjusted across the ex-rights days. */
type ShowPrices = (bar: Bar) => Bar

function pricesShown(
  { market }: QuoteSource,
  security: Security,
  adjustment: Adjustment,
): ShowPrices {
  const today = market.moment(security).dayIndex
  const rights = adjustment === 'none' ? [] : market.closes.exRightsUntil(security, today)
  const adjustmentOn = adjustmentOf(rights, adjustment)
  const unit = unitOf(security)
  return (bar) => {
    const { factor, addend } = adjustmentOn(bar.dayIndex)
    const isSame = factor === 1 && addend === 0
    const shown = (price: number) =>
      isSame ? price / unit : round((price / unit) * factor + addend, security.kind.decimals)
    const { time, dayIndex, minute, volume, turnover } = bar
    return {
      time,
      dayIndex,
      minute,
      previous: shown(bar.previous),
      open: shown(bar.open),
      high: shown(bar.high),
      low: shown(bar.low),
      close: shown(bar.close),
      volume,
      turnover,
    }
  }
}

/** Collects bars from a day backwards until there are enough, and answers them oldest first. */
function barsBefore(
  source: QuoteSource,
  security: Security,
  period: number,
  query: BarQuery,
  show: ShowPrices,
): Bar[] {
  const { bars, market } = source
  const first = listingIndex(security)
  // Until its net value is out, the day of an open-end fund is an estimate.
  const last = isOpenFund(security) ? market.moment(security).dayIndex - 1 : query.to
  const minutes = barMinutes[period]
  const groupOf = longPeriods[period] ?? longPeriods[6]!
  const { days } = calendarFor(security)
  const found: Bar[] = []

  let group: Bar[] = []
  const closeGroup = () => {
    if (group.length) found.push(bars.join(group.reverse()))
    group = []
  }
  /** A week, a month or a year is whole, also when the range begins inside of it. */
  const isWanted = (day: number) =>
    day >= query.from || (group[0] && groupOf(days[day]!) === groupOf(days[group[0].dayIndex]!))
  for (let day = Math.min(query.to, last); day >= first && isWanted(day); day--) {
    if (minutes) {
      if (found.length >= query.count) break
      found.push(
        ...bars
          .minuteBars(security, day, minutes)
          .filter(({ time }) => time <= query.until)
          .map(show)
          .reverse(),
      )
      continue
    }
    const bar = bars.dayBar(security, day)
    if (!bar) continue
    const newest = group[0]
    if (newest && groupOf(days[day]!) !== groupOf(days[newest.dayIndex]!)) {
      closeGroup()
      if (found.length >= query.count) break
    }
    // A longer bar is made of days that can be compared.
    group.push(show(bar))
  }
  closeGroup()
  return found.slice(0, query.count).reverse()
}

interface BarQuery {
  /** Indices of the first and last day. */
  from: number
  to: number
  count: number
  /** The last minute wanted, YYYYMMDDHHMM. */
  until: number
  /** How many of the bars found are wanted, from the oldest on. */
  oldest?: number
}

/** Calendar days that a bar of a longer period may take. */
const longestBar: Record<number, number> = { 7: 5, 8: 23, 9: 262 }

const periodOf = (params: Params) => number(params, 'candle_period', 6)

function readQuery(source: QuoteSource, security: Security, params: Params): BarQuery {
  const { indexAt, days } = calendarFor(security)
  const today = source.market.moment(security).dayIndex
  const dayIndexOf = (date: number) => Math.min(today, indexAt(dayOfDate(date)))
  const always = Number.MAX_SAFE_INTEGER
  if (text(params, 'get_type') === 'range') {
    const start = number(params, 'start_date', 20040101)
    const end = number(params, 'end_date', 99999999)
    const startDay = indexAt(dayOfDate(start))
    return {
      // A start on a holiday leaves out the day before it.
      from: dateOfDay(days[startDay]!) < start ? startDay + 1 : startDay,
      to: end === 99999999 ? today : dayIndexOf(end),
      count: longestRange,
      until: always,
    }
  }
  const date = number(params, 'date')
  const time = number(params, 'min_time')
  const count = Math.min(longestRange, number(params, 'data_count', 1000))
  // The evening of the date asked may belong to the next trading day.
  const to = date ? Math.min(today, dayIndexOf(date) + (time ? 1 : 0)) : today
  if (number(params, 'search_direction') === AFTER) {
    const period = periodOf(params)
    const perDay = tradeRules[security.kind.rule].minutes / (barMinutes[period] ?? Infinity)
    const days = perDay ? count / perDay : count * (longestBar[period] ?? 1)
    const end = Math.min(today, to + Math.ceil(days) + 10)
    return { from: to, to: end, count: always, until: always, oldest: count }
  }
  return { from: 0, to, count, until: date && time ? date * 10_000 + time : always }
}

/** The bars that a request names, of the whole day or of a zone's hours. */
function seriesOf(source: QuoteSource, params: Params, key: string) {
  const security = seriesAsked(source, key, params)
  if (!security) return undefined
  const zoned = { ...source, bars: barsInZone(source.market, source.bars, key) }
  return { security, zoned, query: readQuery(source, security, params) }
}

export function candles(source: QuoteSource, params: Params): HistoryTable {
  const adjustment = adjustments[number(params, 'candle_mode')] ?? 'none'
  return historyTable(params, format, (key) => {
    const series = seriesOf(source, params, key)
    if (!series) return undefined
    const { security, zoned, query } = series
    const show = pricesShown(source, security, adjustment)
    const rows = barsBefore(zoned, security, periodOf(params), query, show)
    return { rows: rows.slice(0, query.oldest), context: { source, security } }
  })
}

function* daysAsked(source: QuoteSource, params: Params) {
  const period = periodOf(params)
  // Minutes take few days.
  if (barMinutes[period]) return
  for (const key of list(params, 'prod_code')) {
    const series = seriesOf(source, params, key)
    if (!series) continue
    const { security, zoned, query } = series
    const days = query.count * (longestBar[period] ?? 1)
    const first = Math.max(query.from, listingIndex(security), query.to - days)
    for (let day = query.to; day >= first; day--) yield zoned.bars.dayBar(security, day)
  }
}

/** The days of a long history take up to two seconds, where prices follow from others. */
export const prepareCandles = (source: QuoteSource, params: Params) =>
  inPieces(daysAsked(source, params))

/** Rights that securities trade without by now, as rows: each with the adjustment of everything up to it. */
export function exRightsTable(source: QuoteSource, params: Params): Record<string, FieldValue[][]> {
  const table: Record<string, FieldValue[][]> = {}
  for (const key of list(params, 'en_prod_code')) {
    const security = source.market.universe.find(key)
    if (!security) continue
    const today = source.market.moment(security).dayIndex
    const rights = source.market.closes.exRightsUntil(security, today)
    const adjustmentOn = adjustmentOf(rights, 'backward')
    const row = (right: ExRight): FieldValue[] => {
      const { dayIndex, bonus, issue, issuePrice, cash } = right
      const { shares, paid } = effectOf(right)
      const { factor, addend } = adjustmentOn(dayIndex)
      const date = dateOfIndex(security, dayIndex)
      return [date, bonus, issue, issuePrice, cash, 1 / shares, -paid / shares, factor, addend].map(
        (value) => round(value, 8),
      )
    }
    table[changeSymbolSuffix(key)] = rights.map(row)
  }
  return table
}

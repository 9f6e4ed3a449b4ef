import type { SeriesOption } from '@/app_shell/store/chart'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { isPrice } from '@/dictionaries/market/values'
import type { KlineBar } from '@/dictionaries/series/bars'
import { checkIsInTradeTime, timeOf } from '@/dictionaries/time/periods'
import { AddDays, enumerateToolbarCompactDates } from '@/dictionaries/time/ranges'
import type { TradeSection } from '@/dictionaries/time/sessions'
import { getBars, readBars } from '@/market_data/history/bars'
import { getTicksOfDay, type KlineRequest } from '@/market_data/history/fetches'
import { companionKey } from '../../../detail/security'
import { groupOf } from '../../../shared/businessGroups'
import { BarTimes } from '../../frame/barTimes'
import { stampOf } from '../../kline/bars'
import { fetchToolbarRangeKLineData, type RangeLoad } from '../../range/rangeFetch'
import { pricesOf } from '../../series/seriesTicks'
import { globalReference } from '../globalReference'
import { joinLines, momentsOf, referenceOf, secondOf, type Line, type TickRow } from '../tickRows'

export interface TickSubject {
  security: StockCodeKey
  /** All lines, also those that are not shown. */
  lines: readonly SeriesOption[]
}

/** The trading day that quotes go into. */
export interface OpenDay {
  date?: number
  sections: readonly TradeSection[]
}

/** Where the prices of several days come from. */
export interface HistoryTickSource {
  kind: 'FOREIGNHISTORYTICK' | 'GOLBALFOREIGNHISTORYTICK'
  /** Presses of a key within so many ms load once more, after the last one. */
  keyPause: number
  codes(security: StockCodeKey): string[]
  askDay(subject: TickSubject, date: number, isToday: boolean): Promise<TickRow[]>
  /** `askDay` takes a day from the cache, where it can. */
  askRange(
    subject: TickSubject,
    load: RangeLoad,
    askDay: (date: number) => Promise<readonly TickRow[]>,
  ): Promise<TickRow[]>
  rowOf(subject: TickSubject, quote: SnapshotRecord, day: OpenDay): TickRow | undefined
  /** What the shown lines are compared with, from the last quote of each code. */
  reference(
    shown: TickSubject,
    quoteOf: (key: string) => SnapshotRecord | undefined,
    decimals: number,
  ): number | undefined
}

const ONE_MINUTE = 1
const minuteText = (time: number) => String(time).padStart(4, '0')

/** The closes of each line's minutes, side by side. */
async function askMinutes(
  { security, lines }: TickSubject,
  ask: (request: KlineRequest) => Promise<KlineBar[]>,
): Promise<TickRow[]> {
  const symbol = keyOf(security)
  const answers = lines.map(async ({ id, businessType }): Promise<Line> => {
    const bars = await ask({ symbol, period: ONE_MINUTE, business_type: businessType })
    return [id, bars.map((bar) => ({ stamp: stampOf(bar) * 100, price: bar.close }))]
  })
  return joinLines(await Promise.all(answers)).map((row) => ({
    ...row,
    time: row.time.slice(0, 4),
  }))
}

/** An international currency: a point a minute. */
export const QuoteGlobalForeignHistoryTickChart: HistoryTickSource = {
  kind: 'GOLBALFOREIGNHISTORYTICK',
  keyPause: 500,
  codes: (security) => [keyOf(security)],
  askDay: (subject, start_date, isToday) =>
    askMinutes(subject, (request) => {
      // The present day may have passed midnight.
      const end_date = AddDays(start_date, isToday ? 1 : 0)
      return getBars(subject.security, { ...request, start_date, end_date })
    }),
  askRange: (subject, load) =>
    askMinutes(subject, async (request) =>
      readBars(await fetchToolbarRangeKLineData(request, load), request.symbol, subject.security),
    ),
  rowOf({ lines }, quote, { sections }) {
    const { data_timestamp, market_date } = quote
    const prices = pricesOf(quote, lines)
    if (!data_timestamp || !market_date || !lines.every(({ id }) => isPrice(prices[id])))
      return undefined
    const end = new BarTimes(sections, 1).endOf(timeOf(data_timestamp), market_date)
    return { date: end.date, time: minuteText(end.time), ...prices }
  },
  reference({ security, lines }, quoteOf, decimals) {
    const [buy, sell] = [2, 3].map((side) => referenceOf(groupOf(quoteOf(keyOf(security)), side)))
    return globalReference(
      lines.map(({ id }) => id),
      { buy: buy!, sell: sell! },
      decimals,
    )
  },
}

/** Offers have a code of their own. */
const keyOfLine = (security: StockCodeKey, { businessType }: Pick<SeriesOption, 'businessType'>) =>
  companionKey(
    { ...security, prod_code: `${security.prod_code.split('.')[0]}.T` },
    businessType ? '.Q' : '.T',
  )

/** An interbank currency: a point for each second with a deal or an offer, at its last prices. */
export const QuoteForeignHistoryTickChart: HistoryTickSource = {
  kind: 'FOREIGNHISTORYTICK',
  keyPause: 0,
  codes: (security) => [{}, { businessType: 2 }].map((line) => keyOfLine(security, line)),
  async askDay({ security, lines }, date) {
    const answers = lines.map(async (line): Promise<Line> => {
      const key = keyOfLine(security, line)
      const ticks = momentsOf(await getTicksOfDay(key, date, line.businessType), key)
      return [line.id, ticks.filter(({ stamp }, i) => stamp !== ticks[i + 1]?.stamp)]
    })
    return joinLines(await Promise.all(answers))
  },
  async askRange(_, load, askDay) {
    const days: (readonly TickRow[])[] = []
    for (const date of enumerateToolbarCompactDates(load)) {
      if (load.isOutdated()) throw new Error('This range of ticks is no longer wanted')
      days.push(await askDay(date))
    }
    return days.flat()
  },
  rowOf({ lines }, quote, { date, sections }) {
    const time = secondOf(quote)
    const isOffer = quote.prod_code.includes('.Q')
    const told = pricesOf(
      quote,
      lines.filter(({ businessType }) => Boolean(businessType) === isOffer),
    )
    const prices = Object.entries(told).filter(([, price]) => price !== 0)
    const isToday = !quote.market_date || quote.market_date === date
    if (!time || !date || !prices.length || !isToday) return undefined
    return checkIsInTradeTime(sections, time.slice(0, 4))
      ? { date, time, ...Object.fromEntries(prices) }
      : undefined
  },
  reference({ security, lines: [leading] }, quoteOf) {
    const own = leading && groupOf(quoteOf(keyOfLine(security, leading)), leading.businessType)
    // Until there are offers, their lines compare with the deals.
    const { yclose, open } = referenceOf(own ?? quoteOf(keyOfLine(security, {})))
    return yclose || open || undefined
  },
}

/*
 * Loads the prices of two legs, aligns them and computes the points of their spread, by minutes or
 * by days. `getData` fetches everything into one `Loaded`, which the update methods change and
 * from which `packetOf` builds a whole packet anew. The legs' rows are kept unaligned, so a new
 * formula or timeline type needs no new prices. Quotes are written into those rows; while
 * `getData` is running they wait and are applied to its result. Before the first load an update
 * throws, while a quote is dropped.
 */
import { SpreadChartType, type SpreadDataPacket } from '@/chart_engine'
import type { SnapshotRecord } from '@/contract/security'
import { handleDataPrecision } from '@/dictionaries/format/numbers'
import { isPrice } from '@/dictionaries/market/values'
import {
  alignDays,
  alignSeries,
  type PricePair,
  type TimedPrice,
} from '@/dictionaries/series/align'
import {
  plainWeights,
  priceOfDay,
  rateAt,
  spreadValue,
  type SpreadFormula,
} from '@/dictionaries/series/spread'
import { isTradingTime, timeToMinutes, tradingDay } from '@/dictionaries/time/sessions'
import { FactorMode, getCrossCurrencyFactor } from '@/market_data/currencies'
import { dayPacket, spreadPoint } from '../packets'
import { aheadOf, getTradeSection, type MergedSessions } from '../sessions'
import {
  getDayRows,
  getSingleDayTrendData,
  stampOfMinute,
  type DayRow,
  type LegMinutes,
} from './legHistory'

export interface SpreadCalculateParams extends SpreadFormula {
  /** The short leg is converted into the currency of the long one. */
  CNYType: boolean
  multiPriceType: number
  shortPriceType: number
}

export interface SpreadOptions extends Omit<
  SpreadDataPacket,
  'data' | 'calculateParams' | 'defaultCalculateParams'
> {
  symbol1: string
  symbol2: string
  /** Minutes or days, as the chart numbers them. */
  type: number
  dayCount: number
  timelineType: number
  calculateParams: SpreadCalculateParams
  /** YYYYMMDD, of days. */
  startDate?: string
  endDate?: string
}

type Quote = Pick<SnapshotRecord, 'last_px' | 'data_timestamp'>

interface Loaded {
  options: SpreadOptions
  sessions: MergedSessions
  /** The minutes as they were received, the newest day first. */
  minutes: LegMinutes[]
  days: DayRow[][]
  /** Nothing before the rates are needed. */
  rates?: readonly TimedPrice[]
}

const DAY = 1440
/** A quote that seems so many minutes ahead of the last row is behind it. */
const STALE = DAY - 60

const hasMinutes = ({ type }: SpreadOptions) => type === SpreadChartType.Minutes

const loadMinutes = ({ symbol1, symbol2 }: SpreadOptions, length: number) =>
  Promise.all(Array.from({ length }, (_, back) => getSingleDayTrendData(symbol1, symbol2, -back)))

async function loadRates(options: SpreadOptions): Promise<TimedPrice[]> {
  const { symbol1, symbol2 } = options
  const factors = hasMinutes(options)
    ? await getCrossCurrencyFactor(symbol1, symbol2, FactorMode.Latest)
    : await getCrossCurrencyFactor(symbol1, symbol2, FactorMode.Daily)
  // A single factor becomes a row at time 0, ahead of all stamps.
  return typeof factors === 'number' ? [[0, factors]] : (factors ?? [])
}

/** A quote counts for the minute that is going on, which is named by its end. */
function addMinute(rows: TimedPrice[], timestamp: number, price: number) {
  const last = rows.at(-1)?.[0]
  if (last === undefined) return
  // The modulo carries over midnight: after a row at 23:59 a quote of 23:59:30 gives 1440 - 1439 =
  // 1, the row of 00:00. A quote of 23:50 after that row gives 1431, which is not below 1380, and
  // is dropped. 0 is the same minute again, whose row is replaced.
  const later = (timeToMinutes(Math.floor(timestamp / 100_000)) + 1 - (last % DAY) + DAY) % DAY
  if (later === 0) rows.pop()
  if (later < STALE) rows.push([last + later, price])
}

function minutePairs({ options, minutes, sessions }: Loaded): PricePair[][] {
  const ahead = aheadOf(options.symbol1, options.symbol2)
  const axis = tradingDay(sessions.tradeSection)
  return minutes.map(([long, short]) => {
    // Shifts a copy; the rows held stay on the short leg's own clock, on which `addMinute`
    // compares the next quote.
    const moved = short.map(([minute, price]): TimedPrice => [minute - ahead, price])
    return alignSeries(long, moved, options.timelineType)
      .map(([minute, ...prices]): PricePair => [stampOfMinute(minute), ...prices])
      .filter(([stamp]) => isTradingTime(axis, stamp % 10_000))
  })
}

function dayPairs({ options: { calculateParams, timelineType }, days }: Loaded): PricePair[] {
  const [long, short] = [calculateParams.multiPriceType, calculateParams.shortPriceType].map(
    (type, leg) =>
      days[leg]!.map(([date, ...prices]): TimedPrice => [date, priceOfDay(type, ...prices)]),
  )
  return alignDays(long!, short!, timelineType)
}

/** Computes a spread from its legs' own prices, without the servers' help. A load that fails leaves what was there. @public */
export class SpreadDataManager {
  private loaded?: Loaded
  /** Quotes that came during the newest load. */
  private waiting?: [snapshot: Quote, leg: 1 | 2][]

  readonly getTradeSection = getTradeSection

  async getData(options: SpreadOptions) {
    const { symbol1, symbol2, startDate, endDate } = options
    // The array also marks the load: once a newer call has put its own here, the comparisons below
    // fail for the older one, which still returns its packet but neither replaces `loaded` nor
    // clears the newer queue.
    const waiting: typeof this.waiting = (this.waiting = [])
    const dailyLegs = hasMinutes(options) ? [] : [symbol1, symbol2]
    try {
      const [sessions, minutes, days, rates] = await Promise.all([
        getTradeSection(symbol1, symbol2, options.timelineType),
        loadMinutes(options, hasMinutes(options) ? options.dayCount : 0),
        Promise.all(dailyLegs.map((symbol) => getDayRows(symbol, startDate, endDate))),
        options.calculateParams.CNYType ? loadRates(options) : undefined,
      ])
      // The options are copied because the update methods assign to them, which would otherwise
      // change the caller's object.
      const loaded = { options: { ...options }, sessions, minutes, days, rates }
      if (this.waiting === waiting) this.loaded = loaded
      for (const quote of waiting) apply(loaded, ...quote)
      return { data: packetOf(loaded), ...sessions }
    } finally {
      if (this.waiting === waiting) this.waiting = undefined
    }
  }

  async updateCalculateParams(params: SpreadCalculateParams) {
    const { current } = this
    // Rates are loaded once and kept while the conversion is off. The parameters are set after
    // them, so a failed load leaves the old ones.
    if (params.CNYType) current.rates ??= await loadRates(current.options)
    current.options.calculateParams = params
    return packetOf(current)
  }

  async updateDayCount(count: number) {
    const { current } = this
    const { minutes, options } = current
    // The newest day comes first, so cutting the end drops the oldest. For more days than are
    // held, all are loaded afresh.
    current.minutes =
      count > minutes.length ? await loadMinutes(options, count) : minutes.slice(0, count)
    return packetOf(current)
  }

  async updateTimelineType(timelineType: number) {
    const { current } = this
    const { options } = current
    // Fetched before the type is set, so that a failure changes neither.
    current.sessions = await getTradeSection(options.symbol1, options.symbol2, timelineType)
    options.timelineType = timelineType
    return { data: packetOf(current), ...current.sessions }
  }

  updateDataBySnapShort(snapshot: Quote, leg: 1 | 2): void {
    if (this.waiting) this.waiting.push([snapshot, leg])
    else if (this.loaded) apply(this.loaded, snapshot, leg)
  }

  /**
   * An arrow function keeps its manager when it is passed on as a bare callback.
   */
  getFormatData = () => packetOf(this.current)

  private get current(): Loaded {
    if (!this.loaded) throw new Error('The spread has no data yet: call getData first.')
    return this.loaded
  }
}

function apply({ minutes, days }: Loaded, { last_px, data_timestamp }: Quote, leg: 1 | 2) {
  if (!isPrice(last_px)) return
  // Index 0 is the newest day. With daily data there are no minutes, and the empty array makes
  // `addMinute` return at once.
  addMinute(minutes[0]?.[leg - 1] ?? [], Number(data_timestamp), last_px)
  // Overwrites the close and any settlement of the last day, but leaves the date at index 0.
  days[leg - 1]?.at(-1)?.fill(last_px, 1)
}

function packetOf(loaded: Loaded): SpreadDataPacket {
  const { options, rates = [] } = loaded
  const { calculateParams, precision } = options
  function pointOf([time, long, short]: PricePair) {
    // Converted before the formula, so that the spread and the price shown beside it rest on the
    // same figure.
    const converted = short * (calculateParams.CNYType ? rateAt(rates, time) : 1)
    const value = handleDataPrecision(spreadValue(calculateParams, long, converted), precision)
    return spreadPoint(time, value, value.toFixed(precision), [long, converted])
  }
  // Minutes give one packet for each day, the newest first; daily rows make up a single one.
  const days = hasMinutes(options) ? minutePairs(loaded) : [dayPairs(loaded)]
  const data = days.map((pairs) => dayPacket(pairs.map(pointOf), precision))
  return { ...options, data, defaultCalculateParams: plainWeights }
}

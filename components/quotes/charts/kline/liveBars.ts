import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { isSameBar } from '@/chart_engine/data/buildPeriod'
import { hasNoVolume } from '@/dictionaries/market/recordTests'
import { figureOrZero, isDealtAt, isFigure, isPrice } from '@/dictionaries/market/values'
import { flat, type KlineBar } from '@/dictionaries/series/bars'
import { barMinutes, timeOf } from '@/dictionaries/time/periods'
import {
  isNightMinute,
  isTradingTime,
  minuteIndex,
  tradingDay,
  type TradeSection,
  type TradingDay,
} from '@/dictionaries/time/sessions'
import { BarTimes } from '../frame/barTimes'
import { enginePeriodOf, Period } from '../hub/periods'
import { comparesWithSettlement, stampOf } from './bars'
import { lacksDealsBefore, restingStates } from './reach'

export interface BarContext {
  security: StockCodeKey
  period: number
  sections: readonly TradeSection[]
  /** Brings a price to the adjustment of the bars. */
  adjust: (price: number) => number
  /** YYYYMMDD on this computer. */
  today: number
}

type Moment = Pick<KlineBar, 'date' | 'time'>

/** What was traded: of a day so far, or between two quotes. */
interface Trades {
  vol: number
  amount: number
}
const nothing: Trades = { vol: 0, amount: 0 }

/** All that a trading day had traded by a quote. */
interface DayTrades extends Trades {
  date: number
}

const difference = (day: Trades, before: Trades): Trades => ({
  vol: day.vol - before.vol,
  amount: day.amount - before.amount,
})

/** The part of some trades in the day's turnover rate. */
const turnoverOf = (day: Pick<KlineBar, 'vol' | 'turnover_ratio'>, trades: Trades) =>
  day.vol ? (trades.vol * day.turnover_ratio) / day.vol : 0

/** Exchanges take deals back, also those of an earlier bar. */
const plus = (sum: number, more: number) => Math.max(0, sum + more)

/** Lets the bars of a security grow with its quotes. */
export class LiveBars {
  private readonly day: TradingDay
  /** The ends of bars within a day; longer ones need none. */
  private readonly times: BarTimes | undefined
  /** What the day had traded by the last quote in the bars. */
  private known: DayTrades | undefined
  /**
   * A bar that only the auction has made: its prices are guesses until the first trade, and all that the day has traded
   * is its own.
   */
  private guessed: KlineBar | undefined
  /** A bar within a day that has begun with the price before a break: it opens with its first trade. */
  private untraded: KlineBar | undefined
  /** The history did not reach to its first quote. */
  reach: 'behind' | undefined

  constructor(
    private readonly context: BarContext,
    /** Those of a history, the oldest first. */
    readonly bars: KlineBar[],
  ) {
    const minutes = barMinutes[context.period]
    this.day = tradingDay(context.sections)
    this.times = minutes ? new BarTimes(context.sections, minutes) : undefined
  }

  get adjust() {
    return this.context.adjust
  }

  /** Lets a history meet the first quote behind it, and what a former one has grown to. */
  meet(first: SnapshotRecord, former?: LiveBars) {
    const day = this.tradedBy(first)
    const told = { volume: day?.vol, price: this.priceOf(first.last_px, 0) }
    // A server may still compute the bars of what is new to it, as of a user's own index.
    const isEmpty = !this.bars.length && told.price !== 0
    if (isEmpty || (this.times && lacksDealsBefore(first, told, this.bars, this.times)))
      this.reach = 'behind'
    // The bar of a week may end with yesterday: it lacks all that today has traded.
    const end = this.bars.at(-1)?.date
    if (!this.times && day && end && end < day.date) this.known = { ...nothing, date: day.date }
    const newest = former?.bars.at(-1)
    const moment = first.data_timestamp && this.momentOf(first, timeOf(first.data_timestamp))
    // A market whose clock was set back begins anew.
    if (!former || !newest || !moment || this.isAfter(newest, moment)) return
    this.succeed(former)
    // What has closed tells its whole day, of which the former bar has the price before the close.
    const isTold = this.context.period === Period.Day && this.isOfWholeDay(first)
    if (isTold && this.bars.at(-1) === newest && this.isIn(moment, newest)) this.bars.pop()
  }

  /**
   * Where the history ends earlier than a former one has grown, as on a server that is behind, what quotes have made
   * since then stays.
   */
  private succeed(former: LiveBars) {
    const { bars } = this
    const last = bars.at(-1)
    const end = last ? stampOf(last) : 0
    const since = former.bars.slice(former.bars.findLastIndex((bar) => stampOf(bar) < end) + 1)
    const [first] = since
    if (!first || stampOf(since.at(-1)!) <= end) return
    if (last && this.isIn(first, last)) {
      // The history's last bar may be unfinished.
      if (stampOf(first) > end || first.vol > last.vol) bars.pop()
      else since.shift()
    }
    bars.push(...since)
    this.known = former.known
    this.guessed = former.guessed
    this.untraded = former.untraded
  }

  /** Puts quotes into the bars and answers the index of the first bar that changed. */
  merge(quotes: readonly SnapshotRecord[]): number | undefined {
    // What came while the history was on its way is in it already.
    const isInHistory = this.known === undefined
    let first: number | undefined
    for (const quote of quotes) {
      const told = this.tradedBy(quote)
      // A new day counts from 0 again.
      if (told && this.known && told.date > this.known.date)
        this.known = { ...nothing, date: told.date }
      const trades = isInHistory || !told ? nothing : difference(told, this.known!)
      const isPut = this.put(quote, trades)
      if (isPut) first = Math.min(first ?? Infinity, this.bars.length - 1)
      // What found no bar, as in an auction, is left to the next quote.
      if (told && (isPut || isInHistory)) this.known = told
    }
    return first
  }

  /** All that the day had traded until a quote, as far as it tells. */
  private tradedBy(quote: SnapshotRecord): DayTrades | undefined {
    const { business_amount, business_balance, market_date: date = 0 } = quote
    const isTold = isFigure(business_amount) || isFigure(business_balance)
    if (!isTold || hasNoVolume(this.context.security)) return undefined
    return { date, vol: figureOrZero(business_amount), amount: figureOrZero(business_balance) }
  }

  private put(quote: SnapshotRecord, trades: Trades): boolean {
    const { bars } = this
    const { trade_status: status, data_timestamp: timestamp } = quote
    const isAuction = status === 'OCALL'
    const isResting = this.isOfWholeDay(quote)
    const isDealt = isAuction || isResting || status === 'TRADE'
    if (!timestamp || !isDealt || !isDealtAt(quote.last_px, this.context.security)) return false
    const moment = this.momentOf(quote, timeOf(timestamp))
    const last = bars.at(-1)
    if (!moment) return false
    if (!last || this.isAfter(moment, last)) {
      bars.push(this.open(moment, last, quote, trades))
      this.guessed = isAuction ? bars.at(-1) : undefined
      this.untraded = this.times && !isAuction && trades.vol <= 0 ? bars.at(-1) : undefined
      return true
    }
    if (isResting || !this.isIn(moment, last)) return false
    if (this.context.period === Period.Day) Object.assign(last, this.dayOf(quote))
    else if (!isAuction) this.extend(last, quote, trades)
    else if (last === this.guessed) Object.assign(last, this.dayOf(quote))
    else return false
    last.date = Math.max(last.date, moment.date)
    return true
  }

  /**
   * Some histories get a day when it is over. Until then a quote stands for it, also at a break and after the close; a
   * bar that is there knows more than that.
   */
  private isOfWholeDay({ trade_status, open_px }: SnapshotRecord): boolean {
    return (
      !this.times && restingStates.has(trade_status) && isDealtAt(open_px, this.context.security)
    )
  }

  /** The bar that a quote belongs to; none outside of trading hours. */
  private momentOf(quote: SnapshotRecord, time: number): Moment | undefined {
    const { times, day } = this
    const { today } = this.context
    const newest = this.bars.at(-1)?.date
    const date = quote.market_date ?? newest ?? today
    if (times) return times.endOf(time, date)
    if (quote.trade_status === 'TRADE' && !isTradingTime(day, time)) return undefined
    // In the evening, history may already have the bar of the next trading day.
    const isAhead = newest !== undefined && newest > today && newest > date
    return { date: isAhead && isNightMinute(day, minuteIndex(day, time)) ? newest : date, time: 0 }
  }

  private isIn(moment: Moment, bar: Moment): boolean {
    if (this.times) return stampOf(moment) === stampOf(bar)
    return isSameBar(enginePeriodOf(this.context.period), moment.date, bar.date)
  }
  private isAfter(moment: Moment, bar: Moment): boolean {
    return stampOf(moment) > stampOf(bar) && !this.isIn(moment, bar)
  }

  private open(
    moment: Moment,
    last: KlineBar | undefined,
    quote: SnapshotRecord,
    trades: Trades,
  ): KlineBar {
    const day = this.dayOf(quote)
    const yclose = this.previousClose(last, quote)
    const isPart = this.times && quote.trade_status === 'TRADE'
    const turnover_ratio = plus(0, turnoverOf(day, trades))
    const part = isPart && {
      ...this.guess(quote),
      vol: plus(0, trades.vol),
      amount: plus(0, trades.amount),
      turnover_ratio,
    }
    return { ...day, ...moment, ...part, yclose, settlement: 0 }
  }

  private previousClose(last: KlineBar | undefined, quote: SnapshotRecord): number {
    const { period, security, adjust } = this.context
    if (period !== Period.Day && last) return last.close
    const settlement = comparesWithSettlement(security) && quote.prev_settlement
    return adjust(figureOrZero(isPrice(settlement) ? settlement : quote.preclose_px))
  }

  private priceOf(value: unknown, otherwise: number): number {
    return isDealtAt(value, this.context.security) ? this.context.adjust(value) : otherwise
  }

  /** A bar with all prices at the quote's own. */
  private guess(quote: SnapshotRecord) {
    return flat(this.priceOf(quote.last_px, 0))
  }

  /** The bar of the whole day, as a quote tells it. */
  private dayOf(quote: SnapshotRecord) {
    const guess = this.guess(quote)
    const { close } = guess
    const traded = {
      open: this.priceOf(quote.open_px, close),
      high: Math.max(close, this.priceOf(quote.high_px, close)),
      low: Math.min(close, this.priceOf(quote.low_px, close)),
    }
    return {
      ...guess,
      ...(quote.trade_status !== 'OCALL' && traded),
      vol: hasNoVolume(this.context.security) ? 0 : figureOrZero(quote.business_amount),
      amount: hasNoVolume(this.context.security) ? 0 : figureOrZero(quote.business_balance),
      turnover_ratio: 100 * figureOrZero(quote.turnover_ratio),
      position: figureOrZero(quote.amount),
    }
  }

  /** Adds a quote to a bar. The day is a part of a longer one; of a shorter one only the newest price is certain. */
  private extend(bar: KlineBar, quote: SnapshotRecord, trades: Trades) {
    const day = this.dayOf(quote)
    const { open, high, low } = this.times ? this.guess(quote) : day
    if (bar === this.untraded && trades.vol > 0) {
      Object.assign(bar, { open, high, low })
      this.untraded = undefined
    }
    bar.high = Math.max(bar.high, high)
    bar.low = Math.min(bar.low, low)
    bar.close = day.close
    bar.position = day.position
    bar.vol = plus(bar.vol, trades.vol)
    bar.amount = plus(bar.amount, trades.amount)
    bar.turnover_ratio = plus(bar.turnover_ratio, turnoverOf(day, trades))
  }
}

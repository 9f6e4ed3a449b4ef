import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { Category, isFxOrGold } from '@/dictionaries/market/productClasses'
import { figureOrZero, isDealtAt } from '@/dictionaries/market/values'
import { formatTime } from '@/dictionaries/time/dates'
import { timeOf } from '@/dictionaries/time/periods'
import {
  isTradingTime,
  minuteIndex,
  minutesAtEnd,
  minutesPassed,
  timeAfter,
  type TradeSection,
} from '@/dictionaries/time/sessions'
import { IsBond, IsCCICFFEX, IsFund, IsInterbankBondIndex } from '@/dictionaries/market/recordTests'
import { codesOf } from '@/dictionaries/market/codesOf'
import { marketCodeOf } from '@/dictionaries/identity/category'
import { basePrice, categoryOf } from '../../detail/security'
import { secondsInto } from '../../detail/tape/dayClock'
import { newerThan } from '../../detail/tape/seams'
import { BarTimes } from '../frame/barTimes'
import { hasOneValue, separate, type DayEntry } from './entries'
import { hasTickAverage } from './ticks'

/** Bonds, funds, currencies and gold are quoted in every state of their market. */
const isQuotedAlways = (security: StockCodeKey) =>
  IsBond(security) || IsFund(security) || isFxOrGold(categoryOf(security))

/** The volume of the day so far. What is traded at the closing price after the close is told apart. */
const volumeOf = ({ business_amount, business_amount_am }: SnapshotRecord) =>
  figureOrZero(business_amount) + figureOrZero(business_amount_am)
const turnoverOf = ({ business_balance, business_balance_am }: SnapshotRecord) =>
  figureOrZero(business_balance) + figureOrZero(business_balance_am)

/** The points of the present day, as far as they are known. */
export interface OpenedDay {
  entries: DayEntry[]
  /** The quote before which trades are missing. Points told since do not fill that hole, only the history does. */
  gapEnd?: SnapshotRecord
}

/** Lets the newest day of a security grow with its quotes. */
abstract class LiveDay {
  protected readonly times: BarTimes

  constructor(
    protected readonly security: StockCodeKey,
    sections: readonly TradeSection[],
    /** What a unit of the volumes stands for. */
    private readonly unit = 1,
  ) {
    this.times = new BarTimes(sections, 1)
  }

  /** The trading minutes that have passed when the last point is over. */
  protected abstract lastIndex(entries: readonly DayEntry[]): number

  protected indexOf({ data_timestamp }: SnapshotRecord): number {
    return minuteIndex(this.times.day, timeOf(data_timestamp!)) + 1
  }

  /** Whether a history lacks whole minutes before a quote, in which there were trades. */
  protected isBehind(entries: readonly DayEntry[], quote: SnapshotRecord): boolean {
    if (!quote.data_timestamp || !isDealtAt(quote.last_px, this.security)) return false
    const last = entries.at(-1)
    const volume = volumeOf(quote) * this.unit
    const hasMore = volume
      ? volume > (last?.allVol ?? 0)
      : this.isDealt(quote) && quote.last_px !== last?.price
    return hasMore && this.indexOf(quote) - Math.max(0, this.lastIndex(entries)) > 1
  }

  /** Counts what a quote tells of the day, so that the next point is not given what the history lacks. */
  count(entries: readonly DayEntry[], quote: SnapshotRecord) {
    const last = entries.at(-1)
    if (!last) return
    last.allVol = Math.max(last.allVol, volumeOf(quote) * this.unit)
    last.allAmount = Math.max(last.allAmount, turnoverOf(quote))
  }

  /** Puts behind a history the points that quotes have told since its end. */
  protected abstract withNewer(history: DayEntry[], told: readonly DayEntry[]): DayEntry[]

  /** The day as it was loaded, with what quotes have told of it `before`. `first`: the quote behind it, if of this day. */
  open(history: DayEntry[], first?: SnapshotRecord, before?: OpenedDay): OpenedDay {
    const entries = before ? this.withNewer(history, before.entries) : history
    if (first && this.isBehind(entries, first)) {
      this.count(entries, first)
      return { entries, gapEnd: first }
    }
    const isMissing = before?.gapEnd && this.isBehind(history, before.gapEnd)
    return { entries, gapEnd: isMissing ? before.gapEnd : undefined }
  }

  /** Answers whether the day has new points, or only other values; nothing when it is as it was. */
  merge(entries: DayEntry[], quotes: readonly SnapshotRecord[]): 'grown' | 'changed' | undefined {
    const length = entries.length
    const changes = quotes.filter((quote) => this.isDealt(quote) && this.put(entries, quote))
    if (!changes.length) return undefined
    return entries.length > length ? 'grown' : 'changed'
  }

  private isDealt({ trade_status: status, last_px, data_timestamp }: SnapshotRecord): boolean {
    if (!isDealtAt(last_px, this.security)) return false
    const isTrading = status === 'TRADE' || status === 'POSMT' || this.isExpected(status)
    return data_timestamp !== 0 && (isTrading || isQuotedAlways(this.security))
  }

  protected isExpected(_status: string | undefined): boolean {
    return false
  }

  protected abstract put(entries: DayEntry[], quote: SnapshotRecord): boolean

  protected entryOf(quote: SnapshotRecord, time: string, date: number): DayEntry {
    const price = quote.last_px!
    const countsVolume = !IsCCICFFEX(this.security)
    const allVol = countsVolume ? volumeOf(quote) * this.unit : 0
    const allAmount = countsVolume ? turnoverOf(quote) : 0
    return {
      time,
      date,
      price,
      Close: price,
      YClose: basePrice(categoryOf(this.security), quote) || undefined,
      avprice: figureOrZero(quote.wavg_px) || undefined,
      vol: allVol,
      amount: allAmount,
      position: figureOrZero(quote.amount),
      lead: figureOrZero(quote.index_rise_trend) - figureOrZero(quote.index_fall_trend),
      allVol,
      allAmount,
    }
  }
}

const withoutTrade = (before: DayEntry): DayEntry => ({ ...before, vol: 0, amount: 0 })

/** Until its first trade a day stands at the previous close, unless that trade was its opening. */
function beforeOpening(first: DayEntry, opening?: number): DayEntry {
  const price = opening ?? first.YClose ?? first.price
  return {
    ...first,
    price,
    Close: price,
    avprice: first.avprice && price,
    lead: 0,
    allVol: 0,
    allAmount: 0,
  }
}

/** A point a minute. */
export class LiveMinutes extends LiveDay {
  /** What would be matched in the auction is the opening's price. */
  protected override isExpected(status: string | undefined): boolean {
    return status === 'OCALL'
  }

  protected put(entries: DayEntry[], quote: SnapshotRecord): boolean {
    if (hasOneValue(this.security)) return false
    const isAuction = quote.trade_status === 'OCALL'
    const index = isAuction ? 0 : this.indexOf(quote)
    const before = this.lastIndex(entries)
    if (index < before) return false
    if (index === before) entries.pop()
    const momentAt = (at: number) => this.momentAt(at, quote.market_date ?? 0)
    const { time: end, date } = momentAt(index)
    const entry = this.entryOf(quote, end, date)
    const isOpening = index === 1 && isDealtAt(quote.open_px, this.security)
    const opening = isOpening ? quote.open_px : undefined
    // Charts place points by their number: every minute needs one, also without a trade.
    for (let skipped = before + 1; skipped < index; skipped++)
      entries.push({
        ...withoutTrade(entries.at(-1) ?? beforeOpening(entry, opening)),
        ...momentAt(skipped),
      })
    separate(entry, entries.at(-1))
    entries.push(entry)
    return true
  }

  /**
   * Answers the minutes of a history from the opening on, each at its place, as charts need them. Servers may leave out
   * those without a trade; behind a holiday there was no night, and the first one is of the morning.
   */
  fromOpening(history: DayEntry[], tradingDate: number): DayEntry[] {
    const [first] = history
    if (!first || hasOneValue(this.security)) return history
    const minutes: DayEntry[] = []
    for (const entry of history) {
      const passed = minutes.length ? minutesAtEnd : minutesPassed
      const index = passed(this.times.day, Number(entry.time))
      if (index < minutes.length - 1) continue
      // A break has one minute: its close, which the next opening only repeats.
      if (index === minutes.length - 1) minutes.pop()
      while (minutes.length < index)
        minutes.push({
          ...withoutTrade(minutes.at(-1) ?? beforeOpening(first)),
          ...this.momentAt(minutes.length, tradingDate),
        })
      separate(entry, minutes.at(-1))
      minutes.push(entry)
    }
    return minutes
  }

  withNewer(history: DayEntry[], told: readonly DayEntry[]): DayEntry[] {
    if (hasOneValue(this.security)) return history
    // The history's last minute may be unfinished. One that has all that was told is not: behind a hole in the quotes,
    // the next one gave its minute what the whole hole had traded.
    const last = history.length - 1
    const lacks = (volume: 'vol' | 'allVol') =>
      (told[last]?.[volume] ?? 0) > (history[last]?.[volume] ?? 0)
    const length = lacks('vol') && lacks('allVol') ? last : history.length
    return history.slice(0, length).concat(told.slice(length))
  }

  /** The date and time when so many minutes have passed; 0 is the opening. */
  private momentAt(index: number, tradingDate: number) {
    const end = this.times.endAt(Math.max(0, index - 1), tradingDate)
    const time = index === 0 ? timeAfter(this.times.day, 0) : end.time
    return { date: end.date, time: String(time).padStart(4, '0') }
  }

  /** Around the clock a day closes at the time of its first point. */
  protected lastIndex(entries: readonly DayEntry[]): number {
    const last = entries.at(-1)
    if (!last) return -1
    const passed = entries.length === 1 ? minutesPassed : minutesAtEnd
    return passed(this.times.day, Number(last.time))
  }
}

const globalIndices = codesOf(Category.GlobalIndex)

/** Whether a quote tells of a new trade. */
type Verdict = (quote: SnapshotRecord, last: DayEntry | undefined, isOpen: boolean) => boolean

/** HHMMSS */
const secondOf = ({ data_timestamp }: SnapshotRecord) => formatTime(data_timestamp!).slice(0, 6)

/** Tells a trade by its time, where volumes say nothing. The last quote comes again with every subscription. */
const isLater: Verdict = (quote, last) => secondOf(quote) !== last?.time

const isGrown: Verdict = (quote, last) =>
  quote.business_amount === undefined
    ? turnoverOf(quote) > (last?.allAmount ?? 0)
    : volumeOf(quote) > (last?.allVol ?? 0)

/** The first row that fits the security decides; all others are traded by volume. */
const verdicts: readonly (readonly [of: (security: StockCodeKey) => boolean, verdict: Verdict])[] =
  [
    [IsInterbankBondIndex, isLater],
    [IsBond, (quote, last, isOpen) => isOpen && isLater(quote, last, isOpen)],
    [(security) => globalIndices.has(marketCodeOf(security)), isLater],
    [(security) => IsCCICFFEX(security) || isQuotedAlways(security), isLater],
  ]

/** A point a trade. */
export class LiveTicks extends LiveDay {
  protected readonly isNew: Verdict
  /** Whether new points have a lead; those of a history of trades have none. */
  protected readonly hasLead: boolean = false

  constructor(security: StockCodeKey, sections: readonly TradeSection[], unit?: number) {
    super(security, sections, unit)
    this.isNew = verdicts.find(([of]) => of(security))?.[1] ?? isGrown
  }

  protected lastIndex(entries: readonly DayEntry[]): number {
    const last = entries.at(-1)
    return last ? minuteIndex(this.times.day, Number(last.time.slice(0, 4))) + 1 : 0
  }

  withNewer(history: DayEntry[], told: readonly DayEntry[]): DayEntry[] {
    const { day } = this.times
    const orderOf = ({ time }: DayEntry) => secondsInto(day, Number(time))
    return history.concat(told.filter(newerThan(history, { orderOf })))
  }

  protected put(entries: DayEntry[], quote: SnapshotRecord): boolean {
    const last = entries.at(-1)
    const isOpen = isTradingTime(this.times.day, timeOf(quote.data_timestamp!))
    if (!this.isNew(quote, last, isOpen)) return false
    const entry = this.entryOf(quote, secondOf(quote), quote.market_date ?? last?.date ?? 0)
    // What the day's earlier trades do not have would be a line of one point.
    if (!hasTickAverage(this.security)) entry.avprice = undefined
    if (!this.hasLead) entry.lead = undefined
    separate(entry, last)
    entries.push(entry)
    return true
  }
}

/** A point for every quote of a recorded day. */
export class ReplayedTicks extends LiveTicks {
  protected override readonly isNew: Verdict = () => true
  protected override isBehind = () => false
  protected override readonly hasLead = true
}

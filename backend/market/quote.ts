import type { PartOfMinute } from './day/beats'
import type { DayPath } from './day/paths'
import type { Security } from './security'
import { minuteAfter, spansOf, type Moment, type TradeStatus } from './time/moments'

/** While an auction takes orders, its price is only what would be dealt; once they are matched it has a volume. */
export const isSettling = ({ status, moment }: Pick<Quote, 'status' | 'moment'>) =>
  status === 'OCALL' && moment.auctionShare < 1

/** One security at one moment. Prices are whole numbers of their smallest change. */
export interface Quote {
  security: Security
  path: DayPath
  moment: Moment
  /** "STOPT" while the security is suspended and once it has ended, "POSMT" in its late session. */
  status: TradeStatus | 'STOPT' | 'POSMT'
  /** Whether a price has been made today. */
  hasPrice: boolean
  previous: number
  open: number
  last: number
  high: number
  low: number
  volume: number
  turnover: number
  /** What was traded at the close after it. */
  lateVolume: number
  /** Trading minutes passed, whole ones. */
  minute: number
  /** What the minute that is going on has brought so far. */
  part: PartOfMinute
  /** Market time of the last change, in ms. */
  time: number
  /** Counts the changes of the day; the order book follows from it. */
  change: number
}

/** The market time at which so many trading minutes of a quote's day have passed. */
export const timeAfter = ({ moment }: Pick<Quote, 'moment'>, minutes: number) =>
  minuteAfter(spansOf(moment.rule, moment.dayIndex), minutes) * 60_000

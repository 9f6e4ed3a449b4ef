import type { SnapshotRecord } from '@/contract/security'

const DAY = 86_400_000
/** More than any server is behind, and less than an afternoon ends before its next evening begins. */
const LONGEST_LAG = DAY / 6

/** HHMMSSmmm → ms since midnight */
const sinceMidnight = (stamp: number) =>
  Math.floor(stamp / 10_000_000) * 3_600_000 +
  (Math.floor(stamp / 100_000) % 100) * 60_000 +
  (stamp % 100_000)

type Moment = Pick<Partial<SnapshotRecord>, 'market_date' | 'data_timestamp'>

/**
 * Whether a quote tells of an earlier moment than another one of its security. A trading day may begin on the evening
 * before, so that its times are compared as on a clock. What tells no time, as a reset or a suspension, is not older.
 */
export function isOlder(quote: Moment, than: Moment): boolean {
  const [time, other] = [quote.data_timestamp, than.data_timestamp]
  if (!time || !other) return false
  if (quote.market_date !== than.market_date)
    return (quote.market_date ?? Infinity) < (than.market_date ?? 0)
  const behind = (sinceMidnight(other) - sinceMidnight(time) + DAY) % DAY
  return behind > 0 && behind < LONGEST_LAG
}

/** So long, in ms, the server that answers requests may be behind the one that pushes. */
const ANSWER_LAG = 10_000

/** The quote of a security that was pushed last, and when it came. */
export interface Pushed {
  quote: Moment
  cameAt: number
}

/** Whether an answer to a request is behind what was pushed just before it. Later, a price may have been withdrawn. */
export const isOutrun = (answer: Moment, pushed?: Pushed) =>
  !!pushed && Date.now() - pushed.cameAt < ANSWER_LAG && isOlder(answer, pushed.quote)

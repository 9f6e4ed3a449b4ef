import { shallowReactive, watch } from 'vue'
import { isEqual } from '@/app_shell/utils/objects'
import { useViewActivity } from '@/components/common/viewActivity'
import { useNewMarketDay } from '@/components/quotes/shared/useNewMarketDay'
import type { SnapshotRecord } from '@/contract/security'
import { marketOfKey } from '@/dictionaries/market/codesOf'
import { isPrice } from '@/dictionaries/market/values'
import { useLiveQuotes } from '@/market_data/live/useLiveQuotes'

/** A trading day as far as it has come. */
export interface DayBar {
  /** YYYYMMDD */
  date: number
  close: number
  high: number
  low: number
  volume: number
}

/** Before the day's first trade, and without any, a quote has a price that is not that day's. */
const withoutTrades = new Set(['START', 'PRETR', 'OCALL', 'HALT', 'SUSP', 'STOPT'])

const figureOr = (value: unknown, otherwise: number) => (isPrice(value) ? value : otherwise)

/** Nothing for a quote without a price of its day. */
function dayBarOf(quote: Partial<SnapshotRecord>): DayBar | undefined {
  const close = figureOr(quote.last_px, 0)
  const date = quote.market_date
  if (!close || !date || quote.data_timestamp === 0 || withoutTrades.has(quote.trade_status!))
    return undefined
  const [high, low] = [figureOr(quote.high_px, close), figureOr(quote.low_px, close)]
  return { date, close, high, low, volume: figureOr(quote.business_amount, 0) }
}

interface DayQuotesOptions {
  /** Fetches the history again: one of the markets has begun a new day. */
  reload: () => unknown
  /** Beside the view's being seen. */
  isWanted?: () => boolean
  onQuote?: (quote: SnapshotRecord) => void
}

/** The present days of some securities by their keys, for a history that moves with the market. */
export function useDayQuotes(keys: () => string[], options: DayQuotesOptions) {
  const { reload, isWanted = () => true, onQuote } = options
  const view = useViewActivity()
  const days = shallowReactive(new Map<string, DayBar>())

  watch(
    () => keys().join(),
    () => days.forEach((_, key) => keys().includes(key) || days.delete(key)),
  )

  function take(key: string, quote?: SnapshotRecord) {
    const day = quote && dayBarOf(quote)
    // Most pushes only move the order book.
    if (day && !isEqual(day, days.get(key))) days.set(key, day)
  }

  const active = () => view.isActive && isWanted()
  const live = useLiveQuotes<SnapshotRecord>(keys, {
    active,
    onQuotes: (quotes, pushedKeys) =>
      quotes.forEach((quote, i) => {
        onQuote?.(quote)
        take(pushedKeys[i]!, quote)
      }),
  })

  // Days change also behind a hidden tab, which would miss the last prices of the day before.
  const markets = () => keys().map(marketOfKey)
  useNewMarketDay(markets, '历史行情', () => {
    days.clear()
    // The new day's first quote may have come before the notice.
    if (active()) for (const key of keys()) take(key, live.get(key))
    void reload()
  })

  return days as ReadonlyMap<string, DayBar>
}

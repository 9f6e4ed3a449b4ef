import { shallowRef } from 'vue'
import { useViewActivity } from '@/components/common/viewActivity'
import type { SnapshotRecord } from '@/contract/security'
import { useLiveQuotes, type LiveQuotesOptions } from '@/market_data/live/useLiveQuotes'
import { useReplayedMoment } from './playback/followers'

/**
 * The live quotes of a panel, for as long as the user sees its view. When a market begins a new day, its records read
 * as before trading until the first quote of that day.
 */
export function usePanelQuotes<T extends object = SnapshotRecord>(
  codes: () => string | readonly string[] | undefined,
  options: Omit<LiveQuotesOptions<T>, 'active' | 'onReset'> = {},
) {
  const view = useViewActivity()
  const isNewDay = shallowRef(false)
  const quotes = useLiveQuotes<T>(codes, {
    ...options,
    active: () => view.isActive,
    onReset: () => (isNewDay.value = true),
    onQuotes(records, keys) {
      isNewDay.value = false
      options.onQuotes?.(records, keys)
    },
  })
  return {
    get(code?: string): T | undefined {
      const record = quotes.get(code)
      return record && isNewDay.value ? { ...record, trade_status: 'START' } : record
    },
    last: quotes.last,
    restart: quotes.restart,
  }
}

interface Listener {
  onQuotes?: (quotes: SnapshotRecord[]) => void
  /** The next quotes don't follow those before: the user points at another moment, or came back after a silence. */
  onLeap?: () => void
}

/** The quotes of a panel's security: live, or those of the moment that a replayed day stands at. */
export function useShownQuotes(
  codes: () => string | readonly string[],
  { isPlayBack }: { isPlayBack?: boolean },
  { onQuotes, onLeap }: Listener = {},
): { get(code?: string): SnapshotRecord | undefined } {
  if (!isPlayBack) return usePanelQuotes(codes, { onQuotes, onForgotten: onLeap })
  const moment = useReplayedMoment((quotes) => {
    onLeap?.()
    onQuotes?.(quotes)
  })
  return {
    get: (code) => (!code || code === moment.value?.prod_code_all ? moment.value : undefined),
  }
}

import { computed, watch } from 'vue'
import { callEvery } from '@/components/common/callEvery'
import type { SnapshotRecord } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { isFund } from '@/market_data/live/subscriptions'
import type { SubscriptionFunction } from '@/market_data/live/types'
import { useLiveQuotes } from '@/market_data/live/useLiveQuotes'
import { reshapeQuote } from './interbankQuotes'
import type { ListedSecurity } from './listedSecurity'
import { offersOf, withTwins } from './twinQuotes'

/** Nothing is pushed of open-end funds: they are asked for again in these intervals. */
const FUND_INTERVAL = 600_000

export interface LiveRowsOptions<Row extends ListedSecurity> {
  /** The rows in sight: only these are subscribed. */
  rows: () => readonly Row[]
  /** Whether the user sees the rows. */
  active: () => boolean
  /** The key text of the security that a row shows, where it is not the row's own. */
  keyOfRow?: (row: Row) => string | undefined
  /** What is subscribed; by default plain quotes. */
  funcid?: SubscriptionFunction
  asksForRights?: boolean
  premium_query_type?: () => readonly number[]
  /** Writes what has come into its row; without a quote, that nothing is known of it any more. */
  write: (row: Row, quote?: SnapshotRecord) => void
  /** Some rows have changed: at most once a frame. */
  written: (rows: ReadonlySet<Row>) => void
}

/** Keeps the rows in sight live for as long as the user sees them. */
export function useLiveRows<Row extends ListedSecurity>(options: LiveRowsOptions<Row>) {
  const { active, keyOfRow = keyOf, funcid, premium_query_type, write, written } = options

  const byKey = computed(() => {
    const found = new Map<string, Row>()
    for (const row of options.rows()) {
      const key = keyOfRow(row)
      if (key && !found.has(key)) found.set(key, row)
    }
    return found
  })

  function take(quote: SnapshotRecord, key: string): Row | undefined {
    const row = byKey.value.get(key)
    if (row) {
      write(row, funcid ? quote : reshapeQuote(quote))
      return row
    }
    const offers = offersOf(key, quote)
    const dealt = offers && byKey.value.get(offers.prod_code_all as string)
    if (dealt) write(dealt, offers)
    return dealt
  }

  const { restart, isRefused } = useLiveQuotes<SnapshotRecord>(
    () => withTwins([...byKey.value.keys()]),
    {
      active,
      asksForRights: options.asksForRights,
      funcid,
      premium_query_type,
      onQuotes(quotes, keys) {
        const changed = new Set<Row>()
        quotes.forEach((quote, index) => {
          const row = take(quote, keys[index]!)
          if (row) changed.add(row)
        })
        if (changed.size) written(changed)
      },
      onForgotten(keys) {
        const forgotten = keys.flatMap((key) => byKey.value.get(key) ?? [])
        for (const row of forgotten) write(row)
        if (forgotten.length) written(new Set(forgotten))
      },
    },
  )

  // A row that is made anew for a subscribed security would wait for its next trade.
  watch(byKey, (now, before) => {
    if ([...now].some(([key, row]) => (before.get(key) ?? row) !== row)) restart()
  })

  watch(
    () => active() && [...byKey.value.keys()].some(isFund),
    (hasFunds) => hasFunds && callEvery(FUND_INTERVAL, restart),
    { immediate: true },
  )

  /** Has everything delivered again, as for fields that were not written before. */
  return { restart, isRefused }
}

/*
 * Loads the newest bars of a bond and keeps them growing with live quotes. The feed asks for one
 * history per subject, show stores the bars and pairs each history with its live counterpart, and
 * merge then feeds quotes to those. The order of subjects runs through it all: series, histories
 * and `growing` are matched by index.
 */
import { reactive, shallowRef, toRef, triggerRef } from 'vue'
import { useViewActivity } from '@/components/common/viewActivity'
import { useChartFeed } from '@/components/quotes/charts/frame/useChartFeed'
import {
  askHistory,
  type BarHistory,
  type BarSubject,
  liveBarsOf,
} from '@/components/quotes/charts/kline/barHistory'
import type { LiveBars } from '@/components/quotes/charts/kline/liveBars'
import { ownPrices } from '@/components/quotes/charts/kline/priceSource'
import { priceDecimals } from '@/components/quotes/detail/security'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { Feature } from '@/dictionaries/features'
import { keyOf } from '@/dictionaries/identity/securities'
import { isExchangeBond } from '@/dictionaries/market/recordTests'
import type { KlineBar } from '@/dictionaries/series/bars'
import { Measure } from '../codes'
import { SHOWN_BARS } from './historyTable'
import { FORWARD } from './periods'

interface LastBars {
  /** Yields and net prices; on an exchange prices alone. */
  series: KlineBar[][]
  decimals: number
}

/** The newest bars of a bond's deals, grown by its quotes. */
export function useLastBars(deals: () => StockCodeKey, period: () => number) {
  const view = useViewActivity()
  const last = shallowRef<LastBars>()
  let growing: { live: LiveBars; own: (quote: SnapshotRecord) => SnapshotRecord }[] = []

  // Yields come before net prices, as the columns of the history table pick their series by that
  // index.
  const subjects = (): BarSubject[] =>
    (isExchangeBond(deals()) ? [undefined] : [Measure.Yield, Measure.NetPrice]).map(
      (businessType) => ({
        security: deals(),
        source: { key: keyOf(deals()), businessType },
        period: period(),
        right: FORWARD,
      }),
    )

  // Inside reactive the refs are unwrapped, so the feed reads plain props that still follow the
  // bond and the view.
  const { state } = useChartFeed<BarHistory[]>({
    props: reactive({
      stockCodeKey: toRef(deals),
      isActive: toRef(() => view.isActive),
      isShown: true,
      featureType: Feature.QuotePage,
    }),
    codes: () => keyOf(deals()),
    inputs: () => [period()],
    reloadsAtClose: true,
    // One more bar tells what the oldest of them has changed from.
    request: () =>
      Promise.all(subjects().map((subject) => askHistory(subject, { count: SHOWN_BARS + 1 }))),
    show(histories, first) {
      const decimals = priceDecimals(deals())
      last.value = { series: histories.map(({ bars }) => bars), decimals }
      // The right side is built before the assignment, so `growing[i]` is still the former entry,
      // whose live bars are handed on. After clear there is none.
      growing = subjects().map((subject, i) => ({
        live: liveBarsOf(subject, histories[i]!, { decimals, first, former: growing[i]?.live }),
        own: (quote) => ownPrices(quote, subject.security, subject.source),
      }))
      return growing.find(({ live }) => live.reach)?.live.reach
    },
    merge(quotes) {
      // Each quote is first reduced to the prices of the subject's own business type; otherwise
      // yields and net prices would mix.
      for (const { live, own } of growing) live.merge(quotes.map(own))
      // The ref is shallow and keeps the same object here, so nothing would redraw without this
      // call.
      triggerRef(last)
    },
    clear() {
      last.value = undefined
      growing = []
    },
  })

  return { last, state }
}

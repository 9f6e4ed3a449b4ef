/*
 * Restores the market and the pair of a swap table, loads the pairs of that market and saves what
 * is in force. The stored record picks the market, the market picks the list, and the record then
 * picks the pair from that list. The resulting pair is written back.
 */
import { computed, watch } from 'vue'
import { useStored } from '@/app_shell/storage/useStored'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { useLoad } from '@/components/common/load/useLoad'
import { blocksOfList } from '../blockChoices'
import type { SwapChoice, SwapCurveDescription } from './swapCurves'

/** The market and the pair of a table, as the user left them. For what is no longer offered, the first one stands. */
export function useSwapChoice(table: SwapCurveDescription) {
  const { markets, storesPairAlone } = table
  const stored = useStored<object>(table.choiceKey, {}, { per: 'user' })
  // Gives both forms of the record one shape; choose undoes this when it writes.
  const choice = computed<SwapChoice>(() =>
    storesPairAlone ? { currency: stored.value } : stored.value,
  )
  const choose = (chosen: SwapChoice) =>
    void (stored.value = storesPairAlone ? chosen.currency! : chosen)

  const market = computed(
    () => markets.find(({ value }) => value === choice.value.type?.value) ?? markets[0]!,
  )
  // No market is named until the record is read, or the list of the first one would be asked for
  // too early.
  const pairs = useLoad(() => (stored.isRead.value ? market.value.value : undefined), blocksOfList)
  const pair = computed(() => {
    const listed = pairs.data.value
    return listed?.find(({ value }) => value === choice.value.currency?.value) ?? listed?.[0]
  })

  // Runs for a fallback as well as for a user's choice, so the record ends up naming a pair that
  // is listed. Writing it back does not start a loop, as the pair still resolves to the same
  // entry.
  watch(pair, (currency) => {
    if (!currency) return
    choose({ type: market.value, currency })
    void usageTracker.trackFxSwapCurveSelectVariety({
      eventName: 'fx_swap_curve_select_variety',
      fx_swap_data_type: table.dataType,
      trade_type: market.value.name,
      currency_pair: currency.name,
    })
  })

  return { market, pairs, pair, choose }
}

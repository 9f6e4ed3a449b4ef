/*
 * Waits for the first live quote of a security, reads the mark from it and then clears the key it
 * asked for. A new key starts this again. The same quote also fills in `display_prod_code`,
 * written straight into the caller's security object.
 */
import { ref, shallowRef, watch } from 'vue'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { type FlagWord, isConvertibleBonds } from '@/dictionaries/identity/specialMarker'
import { useLiveQuotes } from '@/market_data/live/useLiveQuotes'

/** Whether a security is a convertible bond. Only its quotes know: one of them is enough. */
export function useConvertibleMark(security: () => StockCodeKey) {
  const isConvertible = ref(false)
  const asked = shallowRef<string>()
  watch(
    () => keyOf(security()),
    (key) => {
      // Without this the mark of the security before would stand until the new quote comes.
      isConvertible.value = false
      asked.value = key
    },
    { immediate: true },
  )
  useLiveQuotes(() => asked.value, {
    onQuotes([quote]) {
      asked.value = undefined
      isConvertible.value = isConvertibleBonds(quote!.special_marker as FlagWord)
      security().display_prod_code = quote!.display_prod_code as string
    },
  })
  return isConvertible
}

import { computed } from 'vue'
import { alertResults } from '@/app_shell/alerts/alertState'
import { zuf } from '@/app_shell/zuf'
import { useLoad } from '@/components/common/load/useLoad'
import { priceDecimals } from '@/components/quotes/detail/security'
import { toListedSecurity } from '@/components/quotes/shared/listedSecurity'
import type { WarningResultItem } from '@/contract/alerts'
import { keyOf } from '@/dictionaries/identity/securities'

/** How many decimals the prices of a result's security have: the result names no type that would tell. */
export function useResultDecimals() {
  const { data } = useLoad(
    () => {
      const keys = new Set(alertResults.value.map(keyOf))
      return keys.size
        ? { en_prod_code: [...keys].join(), fields: 'hq_type_code,tick_size' }
        : undefined
    },
    (query) => zuf.api.fin.quote.getReal(query),
  )
  /** Another result leaves the prices of the others as they are written. */
  const quotes = computed<typeof data.value>((before) => data.value ?? before)

  return function decimalsOf(result: WarningResultItem) {
    const quote = quotes.value?.[keyOf(result)]
    return quote && priceDecimals(toListedSecurity(quote), quote)
  }
}

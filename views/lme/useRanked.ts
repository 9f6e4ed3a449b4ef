/*
 * Keeps the products of a page in the order that the server ranks them by. Setting `order` starts
 * a load, its answer becomes `shown`, and `rows` sorts the current products by the ranks in it.
 * While a new order loads, the former ranking stays; when the load fails, `order` goes back to the
 * one still shown.
 */
import { computed, shallowRef, watch } from 'vue'
import { zuf } from '@/app_shell/zuf'
import { useLoad } from '@/components/common/load/useLoad'
import type { TableOrder } from '@/components/quotes/live_table/useServerSort'
import { tellUnsorted } from '@/components/quotes/shared/tellUnsorted'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { request } from './useLmeProducts'

/** Products in the order that the user wants of the server. An order that it cannot give is taken back. */
export function useRanked(products: () => readonly StockCodeKey[]) {
  const order = shallowRef<TableOrder>()
  const shown = shallowRef<{ order: TableOrder; keys: string[] }>()

  const { data, state } = useLoad(
    () =>
      order.value && products().length
        ? {
            order: order.value,
            en_prod_code: products()
              .map((one) => keyOf(one))
              .join(),
          }
        : undefined,
    async ({ order, en_prod_code }) => {
      const records = await zuf.api.fin.quote.sort({ ...request, ...order, en_prod_code }, 'POST')
      return { order, keys: records.map(({ prod_code_all }) => String(prod_code_all)) }
    },
    { renews: true },
  )
  // Clearing the order drops the ranking at once. Otherwise an answer that is not there yet leaves
  // the former one standing, so the rows do not jump back.
  watch([data, order], ([ranked, wanted]) => (shown.value = wanted && (ranked ?? shown.value)))
  watch(state, (now) => {
    const before = shown.value?.order
    // A failed renewal of the order already shown takes nothing back and tells the user nothing.
    if (now !== 'failed' || order.value === before) return
    order.value = before
    tellUnsorted()
  })

  const rows = computed(() => {
    const ranks = new Map(shown.value?.keys.map((key, rank) => [key, rank]))
    // A product missing from the answer ranks behind all others: with three keys, ranked 0 to 2,
    // it gets 3. Without a ranking all get 0, and the stable sort keeps their own order.
    const rankOf = (product: StockCodeKey) => ranks.get(keyOf(product)) ?? ranks.size
    return [...products()].sort((a, b) => rankOf(a) - rankOf(b))
  })
  return { order, rows }
}

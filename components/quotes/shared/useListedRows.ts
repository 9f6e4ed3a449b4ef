import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { paintSchedule } from '@/components/common/table/paintSchedule'
import { keyOf } from '@/dictionaries/identity/securities'
import type { ListedSecurity } from './listedSecurity'

/** The rows of the securities in sight, and those to subscribe. A row that stays in sight keeps its values. */
export function useListedRows<Row extends ListedSecurity>(
  listed: () => readonly ListedSecurity[],
  toRow: (security: ListedSecurity) => Row,
) {
  const rows = computed<readonly Row[]>((before = []) => {
    const known = new Map(before.map((row) => [keyOf(row), row]))
    return listed().map((security) => known.get(keyOf(security)) ?? toRow(security))
  })

  /** Who hurries through a list subscribes only now and then on the way. */
  const subscribed = shallowRef<readonly Row[]>([])
  const subscribing = paintSchedule(() => (subscribed.value = rows.value))
  watch(rows, subscribing.request, { immediate: true })
  onScopeDispose(subscribing.cancel)

  return { rows, subscribed }
}

/*
 * Fetches the unmatched orders of a bond every three seconds and hands them out with a load
 * status. Each request takes a number as it leaves, and comparing that with the number of the
 * answer shown keeps late answers from replacing newer ones.
 */
import { shallowRef, watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { zuf } from '@/app_shell/zuf'
import { callEvery } from '@/components/common/callEvery'
import type { LoadStatus } from '@/components/common/load/useLoad'
import { useViewActivity } from '@/components/common/viewActivity'
import type { HistoryTable } from '@/contract/services/market'
import { rowsOf } from '@/dictionaries/series/rowsOf'
import { failureOf } from '@/market_data/requests/refused'
import type { UnmatchedOrder } from './orders'

const POLL_EVERY = 3000

async function loadOrders(prod_code: string) {
  const { data } = await zuf.api.fin.cache.getBondUnmatch({ prod_code })
  const { order: table } = data as { order: HistoryTable }
  const rows = rowsOf(table, prod_code).filter(Array.isArray)
  // A row lists its values in the order of table.fields, from which it gets its names.
  const records = rows.map((row) => Object.fromEntries(table.fields.map((id, i) => [id, row[i]])))
  return records as unknown as UnmatchedOrder[]
}

/**
 * Polls the orders of a bond while its view is seen. A server may take longer than one turn, so polls overlap, and any
 * answer counts that is newer than the one shown.
 */
export function useUnmatchedOrders(key: () => string) {
  const orders = shallowRef<readonly UnmatchedOrder[]>([])
  const state = shallowRef<LoadStatus>('loading')
  let [sent, shown] = [0, 0]

  async function poll() {
    const turn = ++sent
    try {
      const answer = await loadOrders(key())
      if (turn <= shown) return
      shown = turn
      orders.value = answer
      state.value = 'ready'
    } catch (error) {
      // Once orders are shown, a failed poll leaves them and their status alone.
      if (turn > shown && state.value !== 'ready') state.value = failureOf(error)
    }
  }

  watch(key, () => {
    // Makes every request under way count as outdated, so that no answer for the old bond appears
    // under the new one. This watcher is created before the polling one, whose first request must
    // get a number above this mark.
    shown = sent
    orders.value = []
    state.value = 'loading'
  })

  const view = useViewActivity()
  const common = useCommonStore()
  watch(
    [() => view.isActive, key, () => common.networkStatus === 'ONLINE'],
    ([isActive]) => {
      if (!isActive) return
      void poll()
      // Must be reached without an await, since the timer's cleanup registers with the running
      // watcher.
      callEvery(POLL_EVERY, poll)
    },
    { immediate: true },
  )

  return { orders, state, poll }
}

import { type Ref, ref, watch } from 'vue'
import type { History } from './history'

/** The rows of a history in sight: the newest at first, and older ones loaded as the user nears them. */
export function useHistoryWindow(history: Readonly<Ref<History | undefined>>, onGrown: () => void) {
  const first = ref(0)
  const count = ref(0)
  const selected = ref(-1)
  const olderFailed = ref(false)

  function showNewest() {
    const total = history.value?.rows.length ?? 0
    first.value = Math.max(0, total - count.value)
    selected.value = total - 1
    olderFailed.value = false
  }
  watch(history, showNewest)
  watch(count, (_, before) => before || showNewest())

  let loading: { of: History; page: Promise<void> } | undefined

  /** Rejects without an answer. `topAfter` says which row comes to the top when so many were put before all. */
  function extend(own: History, topAfter = (added: number) => first.value + added) {
    if (loading?.of === own) return loading.page
    const page = own
      .loadOlder()
      .then((added) => {
        if (own !== history.value) return
        olderFailed.value = false
        const top = added ? topAfter(added) : first.value
        selected.value = Math.max(top, Math.min(selected.value + added, top + count.value - 1))
        first.value = top
        onGrown()
      })
      .finally(() => loading?.page === page && (loading = undefined))
    loading = { of: own, page }
    return page
  }

  function loadOlder() {
    const own = history.value
    if (!own?.hasOlder || first.value >= count.value) return
    extend(own, (added) => added).catch(() => own === history.value && (olderFailed.value = true))
  }
  watch(first, loadOlder)

  return { first, count, selected, olderFailed, loadOlder, extend }
}

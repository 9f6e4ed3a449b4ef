import { computed, onScopeDispose, type Ref, shallowRef, watch } from 'vue'

/** The least time that a page stands, in ms. */
export const PAGE_TIME = 400

/**
 * Follows the page that the user has turned to, but leaves out those that a spinning wheel passes: each costs dozens of
 * requests, behind which those of the last one would have to wait.
 */
export function usePacedPage<Page>(page: () => Page): Readonly<Ref<Page>> {
  const wanted = computed(page)
  const shown = shallowRef(wanted.value)
  let rest: ReturnType<typeof setTimeout> | undefined

  function follow() {
    rest = shown.value === wanted.value ? undefined : setTimeout(follow, PAGE_TIME)
    shown.value = wanted.value
  }
  watch(wanted, () => rest ?? follow())
  onScopeDispose(() => clearTimeout(rest))
  return shown
}

import { watch } from 'vue'

/** How to close the modals that leave the keyboard with the page, the last one on top. */
const closers = new Set<() => void>()

export function useEscapeFromPage(isShown: () => boolean, close: () => void) {
  watch(
    isShown,
    (shown, _, onCleanup) => {
      if (shown) closers.add(close)
      onCleanup(() => closers.delete(close))
    },
    { immediate: true },
  )
}

/** For an Escape that nothing else in the page has used up. */
export const closeTopModal = () => [...closers].at(-1)?.()

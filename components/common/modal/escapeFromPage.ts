import { watch } from 'vue'

/** How to close the modals that leave the keyboard with the page, the last one on top. */
const closers = new Set<() => void>()

function isCovered(part: Element, cover: HTMLElement | null) {
  const { left, top, width, height } = part.getBoundingClientRect()
  const shown = document.elementFromPoint(left + width / 2, top + height / 2)
  return !!cover?.contains(shown) && !cover.contains(part)
}

/** Closes a modal by Escape that is pressed elsewhere. What it covers, such as a dialog, does not get the key. */
export function useEscapeFromPage(
  modal: () => HTMLElement | null,
  isShown: () => boolean,
  close: () => void,
) {
  function closeFirst(event: KeyboardEvent) {
    if (event.key !== 'Escape' || event.isComposing) return
    if (!isCovered(event.target as Element, modal())) return
    event.stopPropagation()
    if (!event.repeat) close()
  }

  watch(
    isShown,
    (shown, _, onCleanup) => {
      if (!shown) return
      closers.add(close)
      addEventListener('keydown', closeFirst, true)
      onCleanup(() => {
        closers.delete(close)
        removeEventListener('keydown', closeFirst, true)
      })
    },
    { immediate: true },
  )
}

/** For an Escape that nothing else in the page has used up. */
export const closeTopModal = () => [...closers].at(-1)?.()

import { watch } from 'vue'

interface OpenModal {
  modal: () => HTMLElement | null
  close: () => void
}

/** Modals that leave the keyboard with the page, the last one on top. */
const openModals = new Set<OpenModal>()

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
    if (event.key !== 'Escape') return
    if (!isCovered(event.target as Element, modal())) return
    event.stopPropagation()
    if (!event.repeat) close()
  }

  watch(
    isShown,
    (shown, _, onCleanup) => {
      if (!shown) return
      const opened = { modal, close }
      openModals.add(opened)
      addEventListener('keydown', closeFirst, true)
      onCleanup(() => {
        openModals.delete(opened)
        removeEventListener('keydown', closeFirst, true)
      })
    },
    { immediate: true },
  )
}

/** For an Escape that nothing else in the page has used up. A modal in a hidden tab stays. */
export const closeTopModal = () =>
  [...openModals].findLast(({ modal }) => modal()?.checkVisibility())?.close()

import { nextTick, watch } from 'vue'
import { onceComposed } from '@/components/common/composedKeys'
import { useViewActivity } from '@/components/common/viewActivity'

/** The tab strip keeps the focus until its click is over. */
const DELAY = 10

/** An open dialog keeps the keyboard, and hands it to the part when it is closed. */
export const focusPart = (part?: { focus?(): void } | null) =>
  onceComposed(() => {
    const held = document.activeElement as HTMLElement | null
    part?.focus?.()
    if (held?.closest('[aria-modal="true"]')) held.focus()
  })

/** Gives the keyboard to a part of the view whenever the user comes to it. */
export function useViewFocus(part: () => { focus(): void } | null) {
  const view = useViewActivity()
  const focus = () => focusPart(part())

  watch(
    () => view.isActive,
    (isActive) => {
      if (!isActive) return
      // At once, for a key that follows the one that led here; and again for the tab strip.
      void nextTick(focus)
      setTimeout(focus, DELAY)
    },
    { immediate: true },
  )
}

import { isCombination } from '@/app_shell/keys/typing'
import { useListener } from '@/components/common/useListener'
import { useViewActivity } from '@/components/common/viewActivity'

/** In heights of the page. */
const steps: Readonly<Record<string, [x: number, y: number]>> = {
  ArrowUp: [0, -0.05],
  ArrowDown: [0, 0.05],
  ArrowLeft: [-0.05, 0],
  ArrowRight: [0.05, 0],
  PageUp: [0, -0.9],
  PageDown: [0, 0.9],
  Home: [0, -1e4],
  End: [0, 1e4],
}

/** A tab has no use for these keys: who has pressed one is on the page. */
const isFree = (target: EventTarget | null) =>
  target === document.body || (target instanceof Element && target.matches('[role=tab]'))

/**
 * The first key that scrolls brings the keyboard to the page in view. Until then the window keeps it: a code that is
 * typed in haste, and the keys after it, would take the longer way through the page.
 */
export function useScrollKeys(
  page: () => { focus(): void; scroll(x: number, y: number): void } | null,
) {
  const view = useViewActivity()
  useListener(document, 'keydown', (event) => {
    const step = steps[event.key]
    if (!step || !view.isActive || !isFree(event.target)) return
    if (event.defaultPrevented || event.shiftKey || isCombination(event)) return
    page()?.focus()
    page()?.scroll(...step)
  })
}

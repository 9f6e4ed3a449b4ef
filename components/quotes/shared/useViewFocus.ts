import { watch } from 'vue'
import { useViewActivity } from '@/components/common/viewActivity'

/** The tab strip keeps the focus until its click is over. */
const DELAY = 10

/** Gives the keyboard to a part of the view whenever the user comes to it. */
export function useViewFocus(part: () => { focus(): void } | null) {
  const view = useViewActivity()
  watch(
    () => view.isActive,
    (isActive) => isActive && setTimeout(() => part()?.focus(), DELAY),
    { immediate: true },
  )
}

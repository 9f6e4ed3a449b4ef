import { type Ref, watch } from 'vue'
import { isTyped } from './isTyped'
import { TEXT_FIELDS } from './keepBarKeys'

const isInField = ({ target }: KeyboardEvent) =>
  target instanceof Element && target.closest(TEXT_FIELDS)

/**
 * Escape closes an open list and does nothing else: the dialog around it stays. It is heard wherever the keyboard is,
 * since a button beside a view leaves that its keys. Who types a code has left the list too.
 */
export const closeByKeys = (isOpen: Ref<boolean>) =>
  watch(isOpen, (opened, _, onCleanup) => {
    if (!opened) return
    const close = (event: KeyboardEvent) => {
      if (event.key === 'Escape') event.stopPropagation()
      else if (!isTyped(event) || isInField(event)) return
      isOpen.value = false
    }
    document.addEventListener('keydown', close, true)
    onCleanup(() => document.removeEventListener('keydown', close, true))
  })

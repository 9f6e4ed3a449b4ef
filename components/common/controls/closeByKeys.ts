import { type Ref, watch } from 'vue'
import { TEXT_FIELDS } from './keepBarKeys'

/** A letter or a digit; with a control key it would be a command. */
const isTyped = ({ key, ctrlKey, altKey, metaKey, target }: KeyboardEvent) =>
  /^[\p{L}\d]$/u.test(key) &&
  !(ctrlKey || altKey || metaKey) &&
  !(target instanceof Element && target.closest(TEXT_FIELDS))

/**
 * Escape closes an open list and does nothing else: the dialog around it stays. It is heard wherever the keyboard is,
 * since a button beside a view leaves that its keys. Who types a code has left the list too.
 */
export const closeByKeys = (isOpen: Ref<boolean>) =>
  watch(isOpen, (opened, _, onCleanup) => {
    if (!opened) return
    const close = (event: KeyboardEvent) => {
      if (event.key === 'Escape') event.stopPropagation()
      else if (!isTyped(event)) return
      isOpen.value = false
    }
    document.addEventListener('keydown', close, true)
    onCleanup(() => document.removeEventListener('keydown', close, true))
  })

import { type Ref, watch } from 'vue'
import { isTextField, isTyped } from '@/app_shell/keys/typing'

/**
 * Escape closes an open list and does nothing else: the dialog around it stays. It is heard wherever the keyboard is,
 * since a button beside a view leaves that its keys. Who types a code has left the list too.
 */
export const closeByKeys = (isOpen: Ref<boolean>) =>
  watch(isOpen, (opened, _, onCleanup) => {
    if (!opened) return
    const close = (event: KeyboardEvent) => {
      if (event.key === 'Escape') event.stopPropagation()
      else if (!isTyped(event) || isTextField(event.target)) return
      isOpen.value = false
    }
    document.addEventListener('keydown', close, true)
    onCleanup(() => document.removeEventListener('keydown', close, true))
  })

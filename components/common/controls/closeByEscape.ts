import { type Ref, watch } from 'vue'

/**
 * Escape closes an open list and does nothing else: the dialog around it stays. It is heard wherever the keyboard is,
 * since a button beside a view leaves that its keys.
 */
export const closeByEscape = (isOpen: Ref<boolean>) =>
  watch(isOpen, (opened, _, onCleanup) => {
    if (!opened) return
    const close = (event: KeyboardEvent) => {
      if (event.key !== 'Escape') return
      event.stopPropagation()
      isOpen.value = false
    }
    document.addEventListener('keydown', close, true)
    onCleanup(() => document.removeEventListener('keydown', close, true))
  })

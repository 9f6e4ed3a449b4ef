import { type Ref, watch } from 'vue'
import { isTextField, isTyped } from '@/app_shell/keys/typing'
import { moveFocus } from '../menu/moveFocus'

/**
 * The keys of an open list. They are heard wherever the keyboard is: a button beside a view leaves that its keys, which
 * would act beneath the list. The arrows lead through its lines, and Enter presses the one that they have reached. Escape
 * closes the list and does nothing else: the dialog around it stays. Who types a code has left the list too.
 */
export const useListKeys = (isOpen: Ref<boolean>, lines: () => ArrayLike<HTMLElement> = () => []) =>
  watch(isOpen, (opened, _, onCleanup) => {
    if (!opened) return
    const before = document.activeElement as HTMLElement | null
    const close = () => void (isOpen.value = false)

    function onKey(event: KeyboardEvent) {
      const target = event.target as Element
      if (event.key === 'Escape') close()
      else if (isTextField(target)) return
      else if (isTyped(event)) return close()
      else if (event.key !== 'Enter') {
        if (!moveFocus(event, lines())) return
      } else if (!target.closest('button')) {
        // The key would press the button that gets the keyboard back, and open the list again.
        event.preventDefault()
        close()
      }
      event.stopPropagation()
    }
    document.addEventListener('keydown', onKey, true)
    onCleanup(() => {
      document.removeEventListener('keydown', onKey, true)
      const hasFocus = Array.from(lines()).includes(document.activeElement as HTMLElement)
      if (hasFocus) before?.focus({ preventScroll: true })
    })
  })

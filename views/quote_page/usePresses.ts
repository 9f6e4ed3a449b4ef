import { nextTick, watch } from 'vue'
import { settleChoice, settlingChoice } from '@/app_shell/store/common'
import { useKeyboardStore } from '@/app_shell/store/keyboard'

/** Attributes of what acts on the page's security: a press there means the one chosen last, though it may still come. */
export function usePresses() {
  const keyboard = useKeyboardStore()

  const searchEnded = () =>
    new Promise<void>((resolve) => {
      watch(
        () => keyboard.isSearching,
        () => resolve(),
        { once: true },
      )
    })

  /** What was entered is still being looked up. If nothing is found, the press meant nothing that is here. */
  async function holdClick(event: MouseEvent) {
    if (!keyboard.isSearching) return
    event.preventDefault()
    event.stopPropagation()
    const target = event.target as Element
    await searchEnded()
    settleChoice()
    const settling = settlingChoice()
    if (!settling) return
    await settling
    await nextTick()
    target.dispatchEvent(new MouseEvent('click', event))
  }

  return { onPointerdownCapture: settleChoice, onClickCapture: holdClick }
}

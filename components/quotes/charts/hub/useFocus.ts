import { onMounted, watch } from 'vue'
import { useKeyboardStore } from '@/app_shell/store/keyboard'
import { focusPart } from '../../shared/useViewFocus'

/** The page around the chart takes the focus first. */
const DELAY = 10

/** On the page of a security the arrow keys belong to the chart: it takes the focus whenever it is called up. */
export function useFocus(
  root: () => HTMLElement | null,
  { isOn, calls }: { isOn: () => boolean; calls: () => readonly unknown[] },
) {
  const keyboard = useKeyboardStore()
  const chart = { focus: () => root()?.focus({ preventScroll: true }) }
  const focus = () => {
    if (isOn()) setTimeout(() => focusPart(chart), DELAY)
  }
  onMounted(focus)
  watch(calls, focus)
  // The wizard may call before the page is in sight.
  watch(
    () => keyboard.fromKeyboard && isOn(),
    (isCalled) => {
      if (!isCalled) return
      focus()
      keyboard.updateFromKeyboard(false)
    },
    { immediate: true },
  )
  return focus
}

import { onScopeDispose } from 'vue'
import { bindWindowEvent, removeWindowEvent } from '@/app_shell/utils/domUtils'

/** Views answer Ctrl+M and Ctrl+R. Left to itself, the window would minimise, or load anew. */
function keepFromWindow(event: KeyboardEvent) {
  const { key, ctrlKey, metaKey, shiftKey } = event
  if ((ctrlKey || metaKey) && !shiftKey && /^[mr]$/i.test(key)) event.preventDefault()
}

export function useWindowKeys() {
  bindWindowEvent('keydown', keepFromWindow, true)
  onScopeDispose(() => removeWindowEvent('keydown', keepFromWindow, true))
}

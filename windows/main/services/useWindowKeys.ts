import { onScopeDispose } from 'vue'
import { answerTo } from '@/app_shell/keys/commands'
import { bindWindowEvent, removeWindowEvent } from '@/app_shell/utils/domUtils'

/** Views answer Ctrl+M and Ctrl+R. Left to itself, the window would minimise, or load anew. */
function keepFromWindow(event: KeyboardEvent) {
  if (answerTo(event, { compare: true, sectors: true })) event.preventDefault()
}

export function useWindowKeys() {
  bindWindowEvent('keydown', keepFromWindow, true)
  onScopeDispose(() => removeWindowEvent('keydown', keepFromWindow, true))
}

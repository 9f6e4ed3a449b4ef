import { onScopeDispose } from 'vue'
import { type Answers, answerTo } from '@/app_shell/keys/commands'
import { bindWindowEvent, removeWindowEvent } from '@/app_shell/utils/domUtils'

/** Views answer Ctrl+M and Ctrl+R. Left to itself, the window would minimise, or load anew. */
export function useWindowKeys(kept: Answers<true> = { compare: true, sectors: true }) {
  const keepFromWindow = (event: KeyboardEvent) => {
    if (answerTo(event, kept)) event.preventDefault()
  }
  bindWindowEvent('keydown', keepFromWindow, true)
  onScopeDispose(() => removeWindowEvent('keydown', keepFromWindow, true))
}

import { type Answers, answerTo } from '@/app_shell/keys/commands'
import { useListener } from '@/components/common/useListener'

/** Views answer Ctrl+M and Ctrl+R. Left to itself, the window would minimise, or load anew. */
export function useWindowKeys(kept: Answers<true> = { compare: true, sectors: true }) {
  const keepFromWindow = (event: KeyboardEvent) => {
    if (answerTo(event, kept)) event.preventDefault()
  }
  useListener(window, 'keydown', keepFromWindow, true)
}

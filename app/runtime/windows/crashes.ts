import type { ShellWindow } from '@/shell/types'
import { logWithUsage } from './usage'

/** A page that dies more often than this within the time would do so for ever. */
const MOST_CRASHES = 3
const CRASH_MEMORY = 60_000

/** Brings the page of a window back when its process has died, and gives a hopeless window up. */
export function reloadAfterCrashes(
  window: Pick<ShellWindow, 'on' | 'reload' | 'focus' | 'isVisible' | 'destroy'>,
) {
  let crashes: number[] = []
  // A window that is shown has the keyboard, and nobody tells of that.
  let hasKeyboard = true
  let isComingBack = false
  window.on('focus', () => (hasKeyboard = true))
  window.on('blur', () => (hasKeyboard = false))
  window.on('loaded', () => {
    // The engine leaves the keyboard with the page that has gone.
    if (isComingBack && hasKeyboard && window.isVisible()) window.focus()
    isComingBack = false
  })
  window.on('crashed', () => {
    logWithUsage('window crashed:')
    const now = Date.now()
    crashes = [...crashes.filter((time) => now - time < CRASH_MEMORY), now]
    if (crashes.length > MOST_CRASHES) return window.destroy()
    isComingBack = true
    // A reload fails when the window has closed, or with the next crash, which comes here again.
    window.reload().catch(() => undefined)
  })
}

import type { ShellWindow } from '@/shell/types'
import { logWithUsage } from './usage'

/** A page that dies more often than this within the time would do so for ever. */
const MOST_CRASHES = 3
const CRASH_MEMORY = 60_000

/** Brings the page of a window back when its process has died, and gives a hopeless window up. */
export function reloadAfterCrashes(window: Pick<ShellWindow, 'on' | 'reload' | 'destroy'>) {
  let crashes: number[] = []
  window.on('crashed', () => {
    logWithUsage('window crashed:')
    const now = Date.now()
    crashes = [...crashes.filter((time) => now - time < CRASH_MEMORY), now]
    if (crashes.length > MOST_CRASHES) window.destroy()
    // A reload fails when the window has closed, or with the next crash, which comes here again.
    else window.reload().catch(() => undefined)
  })
}

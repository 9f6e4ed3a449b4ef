import type { Connection } from '../engine/connection'
import type { Target } from '../engine/targets'
import type { ShellWindow } from '../types'

const LOADING_TIME = 5_000

/** Sets the zoom that all pages have. Only the engine's own settings page can change it. */
export async function setZoom(
  connection: Connection,
  openPage: (action: () => Promise<unknown>) => Promise<Target>,
  window: ShellWindow,
  factor: number,
) {
  // The engine remembers it, so most of the time there is nothing to do.
  const current = await window.evaluate<number>('outerWidth / innerWidth')
  if (Math.abs(current / factor - 1) < 0.02) return
  const { id, session } = await openPage(() =>
    connection.send('Target.createTarget', {
      url: 'chrome://settings/',
      newWindow: true,
      windowState: 'minimized',
    }),
  )
  try {
    await session.send('Runtime.runIfWaitingForDebugger')
    await session.send('Runtime.evaluate', {
      awaitPromise: true,
      expression: `new Promise((resolve) => {
        const end = Date.now() + ${LOADING_TIME}
        const attempt = () => {
          const settings = globalThis.chrome?.settingsPrivate
          if (settings) settings.setDefaultZoom(${Number(factor)}, resolve)
          else if (Date.now() < end) setTimeout(attempt, 10)
          else resolve()
        }
        attempt()
      })`,
    })
  } finally {
    await connection.send('Target.closeTarget', { targetId: id })
  }
}

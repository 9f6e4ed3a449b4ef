import { desktop } from '../desktop'

let mainWindowId = -1
let quitting = false

/** -1 before the main window exists. */
export const getMainWindowID = async () => mainWindowId

export const setMainWindow = (id: number) => void (mainWindowId = id)

export const isQuitting = () => quitting

/** From now on windows close without asking their page. */
export const beginQuitting = () => void (quitting = true)

export async function findWindow(id: number) {
  const shell = await desktop()
  return shell.windows().find((window) => window.id === id && !window.isDestroyed())
}

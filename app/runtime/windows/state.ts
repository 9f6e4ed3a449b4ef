import { desktop } from '../desktop'

/** -1 before the main window exists. */
export let mainWindowId = -1
let quitting = false

export const getMainWindowID = async () => mainWindowId

export const setMainWindow = (id: number) => void (mainWindowId = id)

export const isQuitting = () => quitting

/** From now on windows close without asking their page. */
export const beginQuitting = () => void (quitting = true)

export async function findWindow(id: number) {
  const shell = await desktop()
  return shell.windows().find((window) => window.id === id && !window.isDestroyed())
}

/** No page is asked. */
export async function destroyAll() {
  for (const window of (await desktop()).windows()) window.destroy()
}

export async function zoomWindow(id: number, factor: number) {
  const window = await findWindow(id)
  await window?.setZoomFactor(factor)
}

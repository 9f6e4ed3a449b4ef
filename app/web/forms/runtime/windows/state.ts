import type * as desktop from '../../../../runtime/windows/state'

/** The page is the main window, and the shell has none. */
export const mainWindowId = 1
export const getMainWindowID: typeof desktop.getMainWindowID = async () => mainWindowId
export const findWindow: typeof desktop.findWindow = async () => undefined
export const zoomWindow: typeof desktop.zoomWindow = async () => undefined

import { START_LOCATION, type RouteLocationNormalized, type Router } from 'vue-router'
import { zuf } from '@/app_shell/zuf'

const SMALLEST = { width: 1366, height: 728 }

/** Loads the code of the main window while the user is still typing. */
export const prepareMainWindow = () => requestIdleCallback(() => void import('../../main/Main.vue'))

/** Turns the sign-in window into the main window. */
export async function openMainWindow(router: Router) {
  await router.push('/main')
  await shapeWindow()
}

/** A page that had to load again on the way to the main window begins with it, in the form's small window. */
export function shapeAfterReload(_to: unknown, from: RouteLocationNormalized) {
  if (from === START_LOCATION && outerWidth < SMALLEST.width) void shapeWindow()
}

/** Where the window stands when it is no longer maximised. Grown from its upper left corner, it would hang over the edge. */
const grownFromMiddle = () => ({
  x: Math.round(screenX + (outerWidth - SMALLEST.width) / 2),
  y: Math.round(screenY + (outerHeight - SMALLEST.height) / 2),
  ...SMALLEST,
})

async function shapeWindow() {
  const ownWindow = await zuf.api.platform.getWindowById(zuf.id)
  if (!ownWindow) return
  const { platform } = zuf.api.os.getSystemInfo()
  // Linux desktops place a window that comes back anew.
  const hidesMeanwhile = platform !== 'linux'

  if (hidesMeanwhile) void ownWindow.hide()
  void ownWindow.setTitle('Devuzud')
  void ownWindow.setResizable(true)
  void ownWindow.setMaximizable(true)
  void ownWindow.setBounds(grownFromMiddle())
  void ownWindow.setMinimumSize(SMALLEST.width, SMALLEST.height)
  await ownWindow.maximize()
  if (platform === 'darwin') void ownWindow.setTrafficLightPosition({ x: 5, y: 15 })
  if (hidesMeanwhile) await ownWindow.show()
}

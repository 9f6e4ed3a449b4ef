import { START_LOCATION, type RouteLocationNormalized, type Router } from 'vue-router'
import { logFailure } from '@/app_shell/utils/logFailure'
import { zuf } from '@/app_shell/zuf'
import { insideScreen } from '../insideScreen'

const SMALLEST = { width: 1366, height: 728 }

/** Loads the code of the main window while the user is still typing. */
export const prepareMainWindow = () => requestIdleCallback(() => void import('../../main/Main.vue'))

/** The main window waits for them, and asks again for what has not come. */
export async function askForMarkets() {
  const { askForSummaries } = await import('@/market_data/startup')
  await askForSummaries().catch((error) => logFailure('no summaries yet', error, 'info'))
}

/** Turns the sign-in window into the main window. */
export async function openMainWindow(router: Router) {
  // The main page may zoom, which changes what it reads of the screen.
  const bounds = grownFromMiddle()
  await router.push('/main')
  await shapeWindow(bounds)
}

/** A page that had to load again on the way to the main window begins with it, in the form's small window. */
export function shapeAfterReload(_to: unknown, from: RouteLocationNormalized) {
  const bounds = grownFromMiddle()
  if (from === START_LOCATION && outerWidth < bounds.width) void shapeWindow(bounds)
}

/** Where the window stands when it is no longer maximised. Grown from its upper left corner, it would hang over the edge. */
function grownFromMiddle() {
  const x = Math.round(screenX + (outerWidth - SMALLEST.width) / 2)
  const y = Math.round(screenY + (outerHeight - SMALLEST.height) / 2)
  return insideScreen({ x, y, ...SMALLEST })
}

async function shapeWindow(bounds: ReturnType<typeof grownFromMiddle>) {
  const ownWindow = await zuf.api.platform.getWindowById(zuf.id)
  if (!ownWindow) return
  const { platform } = zuf.api.os.getSystemInfo()
  // Linux desktops place a window that comes back anew.
  const hidesMeanwhile = platform !== 'linux'

  if (hidesMeanwhile) void ownWindow.hide()
  void ownWindow.setTitle('Devuzud')
  void ownWindow.setResizable(true)
  void ownWindow.setMaximizable(true)
  void ownWindow.setBounds(bounds)
  void ownWindow.setMinimumSize(bounds.width, bounds.height)
  await ownWindow.maximize()
  if (platform === 'darwin') void ownWindow.setTrafficLightPosition({ x: 5, y: 15 })
  if (hidesMeanwhile) await ownWindow.show()
}

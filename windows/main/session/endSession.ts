import { isWeb } from '@/app_shell/flags'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { logFailure } from '@/app_shell/utils/logFailure'
import { within } from '@/app_shell/utils/timing'
import { zuf } from '@/app_shell/zuf'
import { nowText } from '@/dictionaries/time/dates'
import { ownWindow } from '../../auxiliary/ownWindow'
import { readSignIn } from '../rights/authorities'

const warn = (error: unknown) => logFailure('window close handler failed', error, 'warn')

/** Whoever leaves does not wait longer for a service that is silent. */
const PATIENCE = 3_000

async function tellAccountService() {
  const { access_token: token, userInfo } = await readSignIn()
  if (!token || !userInfo?.loginName) return
  const { user } = zuf.api
  const isTold = user.userLogout({ token, loginName: userInfo.loginName })
  // The terminal may end before the service has answered, and would open signed in the next time.
  void user.beforeQuitWithoutLogout().catch(warn)
  await within(PATIENCE, isTold)
}

async function report() {
  const logout_time = nowText()
  const login_time = (await zuf.api.storage.get('login_time').catch(warn)) || logout_time
  await zuf.api.sa.track({ eventName: 'terminal_logout', login_time, logout_time })
}

let ending: Promise<unknown> | undefined

/** A browser's page outlives its user: the next one signs out anew. */
export const beginSession = () => void (ending = undefined)

/** Signs the user out and reports it: once, whichever way out was taken. It never fails. */
export const signOut = () => (ending ??= tellAccountService().catch(warn).then(report).catch(warn))

/** Every way out that the user chooses. The main process lets all pages save what they hold before it ends. */
export async function signOutAndExit() {
  await signOut()
  await zuf.api.tool.exitApp()
}

/** Signs out and begins at the sign-in page. */
export async function signInAnew() {
  if (isWeb) return signOutAndExit()
  await signOut()
  await zuf.api.tool.relaunchApp()
}

/** The account service has ended the session itself: the user learns why, and the terminal ends. */
export function exitSignedOut(message: string) {
  if (ending) return
  ending = Promise.resolve()
  showMessageBox({ message, ok: () => void zuf.api.tool.exitApp() })
  // Nothing is left that a stray key could harm.
  void ownWindow.moveTop({ mayTakeKeyboard: true })
}

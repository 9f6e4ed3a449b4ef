import {
  createRouter,
  createWebHashHistory,
  type RouteLocationNormalized,
  type RouteRecordRaw,
} from 'vue-router'
import { ifAddRouterHook } from '../flags'
import { CODE_IS_MISSING } from './lateCode'
import { loadUserSettings } from './loadUserSettings'
import { requireWebSignIn } from './requireWebSignIn'
import { resumeSharedSignIn } from './resumeSharedSignIn'

const RELOADED = 'reloadedFor'

/** Says a sentence to the user. */
export type Tell = (message: string) => void

/** Every view but the sign-in page waits for `equipped`. */
export function createPageRouter(
  routes: RouteRecordRaw[],
  tell: Tell,
  equipped: () => Promise<void>,
) {
  const router = createRouter({ history: createWebHashHistory(), routes })
  router.beforeEach(ifAddRouterHook ? requireWebSignIn : resumeSharedSignIn)
  router.beforeEach(({ name }) => name === 'Login' || equipped())
  router.beforeEach(loadUserSettings)
  router.afterEach((_to, _from, failure) => {
    if (failure) return
    sessionStorage.removeItem(RELOADED)
    standStill()
  })
  addEventListener('popstate', standStill)
  router.onError((error: Error, to) => {
    if (isLoadFailure(error)) loadAgain(to, router.resolve(to).href, tell)
  })
  return router
}

/** The back button of a mouse then leads to a copy of the address, and the view stays. */
const standStill = () => history.pushState(history.state, '', location.href)

/** What the browser says when the code of a view cannot be had. */
const isLoadFailure = ({ message }: Error) =>
  /dynamically imported module|Unable to preload/.test(message)

/** An update may have replaced the files under a running page: it starts anew, once. */
function loadAgain({ fullPath }: RouteLocationNormalized, address: string, tell: Tell) {
  if (sessionStorage.getItem(RELOADED) === fullPath) {
    return tell(CODE_IS_MISSING)
  }
  sessionStorage.setItem(RELOADED, fullPath)
  location.replace(address)
  location.reload()
}

import { createApp, h, type App } from 'vue'
import { RouterView, type RouteRecordRaw } from 'vue-router'
import { platformEdition } from '../flags'
import { initStorage } from '../storage/pageStorage'
import { initStore } from '../store'
import { untilLoaded } from '../utils/untilLoaded'
import { zuf } from '../zuf'
import { reportComponentErrors, reportErrors } from './reportErrors'
import { createPageRouter, type Tell } from './router'
import { followAppearance, followPixelRatio } from './steps/followAppearance'
import { followSelectionKey, keepFieldsUnmarked, keepFunctionKeys } from './steps/followKeys'
import { followNetwork } from './steps/followNetwork'
import { keepDecimalPoints } from './steps/keepDecimalPoints'

/** What stands on this folder and is therefore handed to it. */
export interface PageParts {
  routes: RouteRecordRaw[]
  /** Loads and installs what the sign-in form does without: after that has been painted, and before any other view. */
  equip: (app: App) => Promise<void>
  /** Shows a sentence in a box. */
  tell: Tell
}

const steps = [
  followNetwork,
  followAppearance,
  followPixelRatio,
  followSelectionKey,
  keepFunctionKeys,
  keepFieldsUnmarked,
  keepDecimalPoints,
]

/** Starts the page of the sign-in window, which becomes the main window. */
export async function startPage({ routes, equip, tell }: PageParts) {
  reportErrors()
  void zuf.api.user.setmacenv(platformEdition)
  const [pinia] = await Promise.all([initStore(), initStorage()])
  for (const step of steps) step()

  const app = createApp(() => h(RouterView))
  reportComponentErrors(app)
  const equipped = untilLoaded(() => equip(app))
  const router = createPageRouter(routes, tell, equipped)
  app.use(pinia).use(router).mount('#app')
  router.afterEach((_to, _from, failure) => void (failure ?? requestIdleCallback(equipped)))
}

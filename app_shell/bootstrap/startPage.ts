import { createApp, h, type App } from 'vue'
import { RouterView, type RouteRecordRaw } from 'vue-router'
import { platformEdition } from '../flags'
import { initStorage } from '../storage/pageStorage'
import { initStore } from '../store'
import { useRootStore } from '../store/root'
import { createTranslation } from '../texts/translation'
import { zuf } from '../zuf'
import { reportComponentErrors, reportErrors } from './reportErrors'
import { createPageRouter, type Tell } from './router'
import { followAppearance, followPixelRatio } from './steps/followAppearance'
import { followSelectionKey, keepFunctionKeys } from './steps/followKeys'
import { followNetwork } from './steps/followNetwork'

/** What stands on this folder and is therefore handed to it. */
export interface PageParts {
  routes: RouteRecordRaw[]
  /** Registers directives and the control kit's settings. */
  install: (app: App) => void
  /** Shows a sentence in a box. */
  tell: Tell
  /** More that the page does once its stores are there, before anything is shown. */
  steps?: (() => void)[]
}

const ownSteps = [
  followNetwork,
  followAppearance,
  followPixelRatio,
  followSelectionKey,
  keepFunctionKeys,
]

/** Starts the page of the sign-in window, which becomes the main window. */
export async function startPage({ routes, install, tell, steps = [] }: PageParts) {
  reportErrors()
  void zuf.api.user.setmacenv(platformEdition)
  const [pinia] = await Promise.all([initStore(), initStorage()])
  for (const step of [...ownSteps, ...steps]) step()

  const app = createApp(() => h(RouterView))
  reportComponentErrors(app)
  install(app)
  app.use(pinia)
  app.use(createTranslation(useRootStore().basic.language))
  app.use(createPageRouter(routes, tell))
  app.mount('#app')
}

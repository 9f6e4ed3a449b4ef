import type { App } from 'vue'
import { vAuth } from './auth'
import { vClickoutside } from './clickoutside'
import { vOutsideIframe } from './outsideIframe'
import { vRightMenus } from './rightMenus'

/** Registers the directives that every component of a page may use. */
export function installDirectives(app: App) {
  app.directive('rightMenus', vRightMenus)
  app.directive('clickoutside', vClickoutside)
  app.directive('outsideIframe', vOutsideIframe)
  app.directive('auth', vAuth)
}

import '@/app_shell/elements'
import { createApp, type App } from 'vue'
import { createRouter, createWebHashHistory, RouterView, type RouteComponent } from 'vue-router'

type LoadView = () => Promise<RouteComponent | { default: RouteComponent }>

/** Boots the page of an auxiliary window: its one view, and nothing of the main page's store or texts. */
export function mountAuxiliary(name: string, component: LoadView, install?: (app: App) => void) {
  const routes = [{ path: `/${name}`, name, component }]
  const app = createApp(RouterView)
  app.use(createRouter({ history: createWebHashHistory(), routes }))
  install?.(app)
  app.mount('#app')
}

import '@/app_shell/elements'
import { createApp, h } from 'vue'
import { createRouter, createWebHashHistory, RouterView, type RouteComponent } from 'vue-router'

type LoadView = () => Promise<RouteComponent | { default: RouteComponent }>

/** Boots the page of an auxiliary window: its one view, and nothing of the main page's store or texts. */
export function mountAuxiliary(name: string, component: LoadView) {
  const routes = [{ path: `/${name}`, name, component }]
  const app = createApp(() => h('div', { id: 'app', class: 'theme-white' }, h(RouterView)))
  app.use(createRouter({ history: createWebHashHistory(), routes }))
  app.mount('#app')
  return app
}

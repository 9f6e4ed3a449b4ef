import '@/app_shell/elements'
import { createApp, h } from 'vue'
import { createRouter, createWebHashHistory, RouterView } from 'vue-router'
import SignInPlaceholder from './SignInPlaceholder.vue'

createApp(() => h(RouterView))
  .use(
    createRouter({
      history: createWebHashHistory(),
      routes: [{ path: '/', component: SignInPlaceholder }],
    }),
  )
  .mount('#app')

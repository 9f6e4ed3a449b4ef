import '@/components/common/styles/index.css'
import '@/app_shell/elements'
import { createApp, type Component } from 'vue'
import { installDirectives } from '@/components/common/directives'
import { setWidgetHost } from '@/components/common/host'
import { installInputRules } from '@/components/common/inputRules'
import { quietHost } from '@/components/common/quietHost'
import { followTextSize } from '@/windows/auxiliary/appearance'
import { windowHost } from '../windowHost'

/** Boots the page of an auxiliary window: its one view, and nothing of the main page's store or texts. */
export function mountAuxiliary(view: Component) {
  setWidgetHost({ ...quietHost, ...windowHost })
  void followTextSize()
  const app = createApp(view)
  installDirectives(app)
  installInputRules()
  app.mount('#app')
}

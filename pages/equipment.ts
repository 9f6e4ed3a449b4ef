/*
 * Installs on a given app what its views share: market data, the widget host, directives, input
 * rules, Element Plus and the translation. It has to run once the stores are usable, because the
 * language is taken from the root store at that moment.
 */
import '@/components/common/styles/controls.css'
import { provideGlobalConfig } from 'element-plus'
import chinese from 'element-plus/es/locale/lang/zh-cn'
import type { App } from 'vue'
import { useRootStore } from '@/app_shell/store/root'
import { createTranslation } from '@/app_shell/texts/translation'
import { installDirectives } from '@/components/common/directives'
import { setWidgetHost } from '@/components/common/host'
import { installInputRules } from '@/components/common/inputRules'
import { installMarketData } from '@/market_data/installMarketData'
import { widgetHost } from './widgetHost'

/** What every view of the first page stands on, except the sign-in form. */
export function equip(app: App) {
  installMarketData()
  setWidgetHost(widgetHost)
  installDirectives(app)
  installInputRules()
  // The last argument makes the locale global, so that Element Plus boxes opened from code,
  // outside the app's tree, are Chinese too.
  provideGlobalConfig({ locale: chinese }, app, true)
  app.use(createTranslation(useRootStore().basic.language))
}

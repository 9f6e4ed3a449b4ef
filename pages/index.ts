import '@/components/common/styles/index.css'
import '@/app_shell/elements'
import { provideGlobalConfig } from 'element-plus'
import chinese from 'element-plus/es/locale/lang/zh-cn'
import type { RouteRecordRaw } from 'vue-router'
import { startPage } from '@/app_shell/bootstrap/startPage'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { installDirectives } from '@/components/common/directives'
import { setWidgetHost } from '@/components/common/host'
import { installMarketData } from '@/market_data/installMarketData'
import LoginPage from '@/windows/login/LoginPage.vue'
import { widgetHost } from './widgetHost'

const routes: RouteRecordRaw[] = [
  { path: '/', name: 'Login', component: LoginPage },
  { path: '/excelLogin', name: 'excelLogin', component: LoginPage },
  {
    path: '/transition',
    name: 'Transition',
    component: () => import('@/windows/login/update/CheckVersion.vue'),
  },
  { path: '/sso', name: 'Sso', component: () => import('@/windows/login/SsoPage.vue') },
  {
    path: '/excelSocket',
    name: 'excelSocket',
    component: () => import('@/windows/addIn/ExcelSocket.vue'),
  },
  {
    path: '/setting',
    name: 'Setting',
    component: () => import('@/windows/settings/SettingWindow.vue'),
  },
  { path: '/main', name: 'Main', component: () => import('@/windows/main/Main.vue') },
]

void startPage({
  routes,
  install(app) {
    setWidgetHost(widgetHost)
    installDirectives(app)
    provideGlobalConfig({ locale: chinese }, app, true)
  },
  steps: [installMarketData],
  tell: (message) => void showMessageBox({ message }),
})

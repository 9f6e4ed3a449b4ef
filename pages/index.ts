/*
 * Starts the main page with its routes and a basic widget host. Only the login view is loaded
 * along with the page; the other views are fetched when their route is opened, and the equipment
 * and message box when they are called for.
 */
import '@/components/common/styles/page.css'
import '@/app_shell/elements'
import type { RouteRecordRaw } from 'vue-router'
import { startPage } from '@/app_shell/bootstrap/startPage'
import { setWidgetHost } from '@/components/common/host'
import { quietHost } from '@/components/common/quietHost'
import LoginPage from '@/windows/login/LoginPage.vue'
import { shapeAfterReload } from '@/windows/login/road/openMainWindow'
import { windowHost } from './windowHost'

const routes: RouteRecordRaw[] = [
  { path: '/', name: 'Login', component: LoginPage },
  { path: '/excelLogin', name: 'excelLogin', component: LoginPage },
  {
    path: '/transition',
    name: 'Transition',
    component: () => import('@/windows/login/update/CheckVersion.vue'),
  },
  { path: '/sso', name: 'sso', component: () => import('@/windows/login/SsoPage.vue') },
  {
    path: '/excelSocket',
    name: 'excelSocket',
    component: () => import('@/windows/addIn/ExcelSocket.vue'),
  },
  {
    path: '/setting',
    name: 'setting',
    component: () => import('@/windows/settings/SettingWindow.vue'),
  },
  {
    path: '/main',
    name: 'Main',
    // The guard runs before this view is entered.
    component: () => import('@/windows/main/Main.vue'),
    beforeEnter: shapeAfterReload,
  },
]

// Members of windowHost replace the quiet ones of the same name. This host serves until equip puts
// the page's full one in its place.
setWidgetHost({ ...quietHost, ...windowHost })

void startPage({
  routes,
  equip: async (app) => (await import('./equipment')).equip(app),
  async tell(message) {
    const { showMessageBox } = await import('@/components/common/dialogs/boxes')
    // No view is left to go on in, nor a title bar to close the window by.
    showMessageBox({ message, ok: () => location.reload() })
  },
})

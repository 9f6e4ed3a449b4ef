// @vitest-environment happy-dom
import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { openDialogs } from '../dialogs/openDialog'
import { useAlerts } from './useAlerts'

/**
 * Hoisted, because the mock factories run before the imports of this file and need it by then.
 */
const subscribe = vi.hoisted(() => vi.fn())
/**
 * Switched off during the test to make the dialog's files disappear from the site.
 */
const site = vi.hoisted(() => ({ hasFiles: true }))

vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ channel: { subscribe, unSubscribe: () => {}, publish: () => {} } }),
}))
vi.mock('@/app_shell/flags', async (flags) => ({ ...(await flags()), isWeb: true }))
vi.mock('@/app_shell/alerts/alertState', async () => {
  const { ref } = await import('vue')
  const alertsLoad = { state: ref('ready') }
  return { activeAlerts: ref([]), alertsLoad, reloadAlerts: () => {}, forgetAlerts: () => {} }
})
vi.mock('./useWarningNotice', () => ({ useWarningNotice: () => {} }))
vi.mock('../dialogs/registry', async () => {
  const { lateCode } = await import('@/app_shell/bootstrap/lateCode')
  const load = async () => {
    // Fails like an import whose file is gone, so the dialog can open later only if its code was
    // fetched while the files were there.
    if (!site.hasFiles) throw new Error('gone')
    return { default: {} }
  }
  return { dialogs: { alerts: lateCode(load) } }
})

it('shows an alert in a browser also when the site has got a new version since', async () => {
  setActivePinia(createPinia())
  const common = useCommonStore()
  common.changeNetworkStatus('ONLINE')
  // 3 is the loading status at which useAlerts starts, and with it the early fetch of the dialog.
  common.changeLoadingStatus(3)
  const scope = effectScope()
  scope.run(useAlerts)
  await flushPromises()
  // Must come after the flush, which lets that early fetch finish.
  site.hasFiles = false
  // Takes the handler that useAlerts subscribed for the topic, to call it as the channel would.
  const [, hear] = subscribe.mock.calls.find(([topic]) => topic === 'openWarning')!
  hear({ type: 2, isOpenWarning: true })
  await expect.poll(() => openDialogs.has('alerts')).toBe(true)
  scope.stop()
})

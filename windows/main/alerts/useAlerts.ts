import { onScopeDispose, watch } from 'vue'
import { activeAlerts, alertsLoad, forgetAlerts, reloadAlerts } from '@/app_shell/alerts/alertState'
import { isWeb } from '@/app_shell/flags'
import { useCommonStore } from '@/app_shell/store/common'
import { zuf } from '@/app_shell/zuf'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { useBackOnline } from '@/components/common/load/useBackOnline'
import { useTopic } from '@/components/common/useTopic'
import type { WarningRequest } from '@/contract/alerts'
import { openDialog, openDialogs } from '../dialogs/openDialog'
import { dialogs } from '../dialogs/registry'
import { useWarningNotice } from './useWarningNotice'

/** Time for the first load and two more tries. */
const PATIENCE = 15_000

function answer(request: WarningRequest) {
  const { type, status, isOpenWarning, stockCodeKey, add } = request
  void reloadAlerts()
  const isShown = type === 1 || (type === 2 && (isOpenWarning || status === 1))
  // A manager that is open turns to the security for which alerts are added.
  if (isShown || (add && openDialogs.has('alerts'))) void openDialog('alerts', { request })
  if (add) void openDialog('addAlert', { selectCode: stockCodeKey })
}

/** Keeps the user's price alerts loaded and watched, whether or not a dialog of theirs has ever been open. */
export function useAlerts() {
  const common = useCommonStore()
  let hasStarted = false
  let patience: ReturnType<typeof setTimeout> | undefined
  let box: { close: () => void } | undefined

  function start() {
    hasStarted = true
    // A new version of the site may take the files of this one away before the first alert comes.
    if (isWeb) void dialogs.alerts()
    void reloadAlerts()
    patience = setTimeout(tellOfFailure, PATIENCE)
  }

  /** Tells of the first load alone. A later failure leaves a list that is still watched; the manager tells of that. */
  async function tellOfFailure() {
    await alertsLoad.reload()
    if (alertsLoad.state.value !== 'failed') return
    box = showMessageBox({ message: '预警列表未能加载，预警暂未监控，正在重试。' })
  }

  function endPatience() {
    clearTimeout(patience)
    box?.close()
  }

  watch(
    () => common.loadingStatus === 3,
    (isLoaded) => isLoaded && !hasStarted && start(),
    { immediate: true },
  )
  watch(alertsLoad.state, (state) => state === 'ready' && endPatience())
  watch(activeAlerts, (active) => zuf.channel.publish('subscribe_custom_warning', active))
  // A load that has failed need not wait for its next try.
  useBackOnline(() => hasStarted && reloadAlerts())
  useWarningNotice()

  useTopic('openWarning', (request) => hasStarted && answer(request))
  onScopeDispose(() => {
    endPatience()
    forgetAlerts()
  })
}

import { watch } from 'vue'
import { isLoopback } from '@/contract/hosts'
import { useCommonStore } from '../../store/common'
import { useRootStore } from '../../store/root'
import { zuf } from '../../zuf'

/** Keeps the store's network status at what the browser reports. */
export function followNetwork() {
  const root = useRootStore()
  // Servers on this computer answer without any network.
  const isOnLine = () => navigator.onLine || isLoopback(root.mainSite['@Server'])
  const update = () => useCommonStore().changeNetworkStatus(isOnLine() ? 'ONLINE' : 'OFFLINE')
  const report = (text: string) => () => {
    void zuf.api.logger.log(text, 'error')
    update()
  }
  watch(() => root.mainSite, update, { immediate: true })
  addEventListener('online', report('网络连上了'))
  addEventListener('offline', report('网络断开了'))
}

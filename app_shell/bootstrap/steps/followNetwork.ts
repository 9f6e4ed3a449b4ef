import { watch } from 'vue'
import { useCommonStore } from '../../store/common'
import { useRootStore } from '../../store/root'
import { zuf } from '../../zuf'

const loopback = new Set(['127.0.0.1', 'localhost'])

/** Keeps the store's network status at what the browser reports. */
export function followNetwork() {
  const root = useRootStore()
  // Servers on this computer answer without any network.
  const isOnLine = () => navigator.onLine || loopback.has(root.mainSite['@Server'])
  const update = () => useCommonStore().changeNetworkStatus(isOnLine() ? 'ONLINE' : 'OFFLINE')
  const report = (text: string) => () => {
    void zuf.api.logger.log(text, 'error')
    update()
  }
  watch(() => root.mainSite, update, { immediate: true })
  addEventListener('online', report('网络连上了'))
  addEventListener('offline', report('网络断开了'))
}

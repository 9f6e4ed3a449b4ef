import { createPinia, setActivePinia } from 'pinia'
import type { ServerList } from '@/contract/servers'
import { networkSettings } from '../network/networkSettings'
import { parseRecord } from '@/contract/parseRecord'
import { zuf } from '../zuf'
import { useRootStore } from './root'

/** Builds the page's stores; code outside components finds them from then on too. */
export async function initStore() {
  const serverList = zuf.api.storage.get('serverlist')
  const pinia = createPinia()
  setActivePinia(pinia)
  const root = useRootStore()
  // The sites may still be starting. Nothing needs them before somebody signs in.
  void networkSettings.getNetwork().then((network) => Object.assign(root, network))
  root.serverList = parseRecord<ServerList>(await serverList)
  return pinia
}

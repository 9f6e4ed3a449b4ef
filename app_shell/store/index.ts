import { createPinia, setActivePinia } from 'pinia'
import type { ServerList } from '@/contract/servers'
import { networkSettings } from '../network/networkSettings'
import { parseRecord } from '../storage/parseRecord'
import { zuf } from '../zuf'
import { useRootStore } from './root'

/** Builds the page's stores; code outside components finds them from then on too. */
export async function initStore() {
  const [network, serverList] = await Promise.all([
    networkSettings.getNetwork(),
    zuf.api.storage.get('serverlist'),
  ])
  const pinia = createPinia()
  setActivePinia(pinia)
  Object.assign(useRootStore(), network, { serverList: parseRecord<ServerList>(serverList) })
  return pinia
}

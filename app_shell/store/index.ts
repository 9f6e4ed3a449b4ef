import { createPinia, setActivePinia } from 'pinia'
import { networkSettings } from '../network/networkSettings'
import { readServerList } from '../network/serverList'
import { useRootStore } from './root'

/** Builds the page's stores; code outside components finds them from then on too. */
export async function initStore() {
  const serverList = readServerList()
  const pinia = createPinia()
  setActivePinia(pinia)
  const root = useRootStore()
  // The sites may still be starting. Nothing needs them before somebody signs in.
  void networkSettings.getNetwork().then((network) => Object.assign(root, network))
  root.serverList = await serverList
  return pinia
}

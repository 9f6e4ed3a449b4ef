/*
 * Holds the state of the network form: the sites to choose from, the chosen one, the proxy and the
 * outcome of a connection test. The values are copied from the store at once and again whenever
 * its main site changes, and edits reach the store only through save, which test also calls first.
 */
import { reactive, ref, watch } from 'vue'
import { fromJsonText } from '@/contract/kinds'
import { type MainSite, noProxy } from '@/contract/servers'
import { networkSettings } from '@/app_shell/network/networkSettings'
import { useRootStore } from '@/app_shell/store/root'
import { logFailure } from '@/app_shell/utils/logFailure'
import { pause } from '@/app_shell/utils/timing'

/** The main process hears of a new choice and applies it while the test waits. */
const SETTLING_TIME = 300

export function useNetworkForm() {
  const store = useRootStore()
  const mainSiteList = ref<MainSite[]>([])
  const mainSiteValue = ref('')
  const proxyValue = reactive(noProxy())
  const status = reactive({ text: '', isFailure: false })

  // Right after the start the sites may still be on their way.
  watch(
    () => store.mainSite,
    (mainSite) => {
      mainSiteList.value = fromJsonText(networkSettings.getMainSiteServers())
      mainSiteValue.value = mainSite['@Id']
      // The form keeps the port as text. A later change of the main site overwrites proxy edits
      // that were not saved.
      Object.assign(proxyValue, store.proxy, { port: String(store.proxy.port) })
    },
    { immediate: true },
  )

  watch(
    () => proxyValue.type,
    (type) => {
      // Going back to type 0 also drops the other proxy entries, so none of them is saved along.
      if (type === 0) Object.assign(proxyValue, noProxy())
    },
  )

  async function save() {
    const chosen = mainSiteList.value.find((site) => site['@Id'] === mainSiteValue.value)
    // A value that matches no listed site keeps the store's present one.
    await store.setNetwork({ mainSite: chosen ?? store.mainSite, proxy: { ...proxyValue } })
  }

  const say = (text: string, isFailure = false) => Object.assign(status, { text, isFailure })

  /** Whoever tests a choice has made it. */
  async function test() {
    const started = Date.now()
    say('正在连接...')
    try {
      await save()
      await pause(SETTLING_TIME)
      await networkSettings.init()
      // The time shown includes saving and the 300 ms pause, not just the connection.
      say(`连接成功! 耗时:${Date.now() - started}毫秒`)
    } catch (error) {
      logFailure('connection test', error)
      say('连接服务器失败，请检查网络', true)
    }
  }

  return { mainSiteList, mainSiteValue, proxyValue, status, save, test }
}

import { boardFieldService } from '@/app_shell/records/boardLayouts'
import { useCommonStore } from '@/app_shell/store/common'
import { useOptionalsStore } from '@/app_shell/store/optionals'
import { log } from '@/app_shell/utils/commonUtils'
import { failureText } from '@/app_shell/utils/failureText'
import { initSystemKeyString } from '@/app_shell/utils/systemKeyStrings'
import type { QuoteServer } from '@/contract/servers'
import { createQuoteHostResolver } from '@/dictionaries/requests/quoteServers'
import { initMarketDetailCache, initMbqMarketCode } from './caches/loadTables'
import { setNewsAddress, setQuoteHostResolver } from './http/route'
import { initWebsocket } from './live'
import { codeTableModal } from './plates/codeTable'
import { getServerAddress, setQuoteServers } from './servers'
import { initCacheAndShortcuts } from './wizard/wizard'

/** Connects the page's requests, loads the market summaries and builds the hot keys. */
export async function initCodeTable(addresses: { host: QuoteServer[]; newsAddress?: string }) {
  setQuoteServers(addresses.host)
  setQuoteHostResolver(createQuoteHostResolver(addresses.host))
  setNewsAddress(addresses.newsAddress)
  await initMbqMarketCode(addresses.host)
  await initCacheAndShortcuts()
}

/** Large tables come when the first view has been drawn. */
const TABLES_DELAY = 1_000

const TRIES = 2

/** Runs a step, and once more when it fails. The window opens with what is there. */
async function attempt<T>(name: string, step: () => Promise<T>, failed?: string[]) {
  for (let tries = 1; ; tries++) {
    try {
      return await step()
    } catch (error) {
      log(`Start-up: ${name} failed: ${failureText(error)}`, 'error')
      if (tries < TRIES) continue
      failed?.push(name)
      return undefined
    }
  }
}

function loadTables() {
  void attempt('板块', () => codeTableModal.initPlateTree())
  void attempt('证券代码', initMarketDetailCache)
}

/**
 * All that the main window needs before it shows its tabs. Answers what could not be loaded, by the names that
 * users know; nothing of it keeps the window closed.
 */
export async function startMarketData(onConnecting: () => void = () => {}): Promise<string[]> {
  const common = useCommonStore()
  const failed: string[] = []
  common.changeLoadingStatus(1)

  const addresses = await attempt('服务器地址', getServerAddress, failed)
  initWebsocket({ wsServer: addresses?.wsAddr ?? [] })
  onConnecting()
  const { requestAddr: host = [], newsAddress } = addresses ?? {}
  await Promise.all([
    attempt('行情基础数据', () => initCodeTable({ host, newsAddress }), failed),
    initSystemKeyString(),
  ])
  if (!(await useOptionalsStore().getData())) failed.push('自选股')

  common.changeLoadingStatus(3)
  void attempt('行情列表设置', boardFieldService.getTableFields)
  setTimeout(loadTables, TABLES_DELAY)
  return failed
}

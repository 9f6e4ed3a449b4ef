import { reactive } from 'vue'
import { ifInitDbCodeTable } from '@/app_shell/flags'
import { boardFieldService } from '@/app_shell/records/boardLayouts'
import { useCommonStore } from '@/app_shell/store/common'
import { useOptionalsStore } from '@/app_shell/store/optionals'
import { logFailure } from '@/app_shell/utils/logFailure'
import { retries } from '@/app_shell/utils/retries'
import { initSystemKeyString } from '@/app_shell/utils/systemKeyStrings'
import { pause } from '@/app_shell/utils/timing'
import { zuf } from '@/app_shell/zuf'
import type { QuoteServer } from '@/contract/servers'
import { createQuoteHostResolver } from '@/dictionaries/requests/quoteServers'
import { initMarketDetailCache, initMbqMarketCode } from './caches/loadTables'
import { setNewsAddress, setQuoteHostResolver } from './http/route'
import { initWebsocket } from './live'
import { codeTableModal, hasLocalPlates } from './plates/codeTable'
import { getServerAddress, setQuoteServers } from './servers'
import { initCacheAndShortcuts } from './wizard/wizard'

/** The first tries to fill the code-table database, in a build that keeps one. */
let database: Promise<void> | undefined

/** Connects the page's requests at once, and loads the market summaries. Nothing waits for the database. */
export async function initCodeTable(addresses: { host: QuoteServer[]; newsAddress?: string }) {
  setQuoteServers(addresses.host)
  setQuoteHostResolver(createQuoteHostResolver(addresses.host))
  setNewsAddress(addresses.newsAddress)
  if (ifInitDbCodeTable) database ??= loadDatabase()
  await initMbqMarketCode(addresses.host)
}

/** Has the main process ask for the market summaries already, while the user is greeted. */
export async function askForSummaries() {
  const { requestAddr } = await getServerAddress()
  await zuf.api.pluginFin.cache.initCache(undefined, JSON.stringify(requestAddr))
}

/** Large tables come when the first view has been drawn. */
const TABLES_DELAY = 1_000

/** What could not be loaded so far, by the names that users know. */
const missing = reactive(new Set<string>())

const WATCH_LISTS = '自选股'
/** What is still not there. The watch lists go on trying by themselves, as do all steps in the background. */
export const missingParts = () =>
  [...missing].filter((name) => name !== WATCH_LISTS || !useOptionalsStore().isWhole)

/** Runs a step, and once more when it fails. The window opens with what is there. */
async function attempt<T>(name: string, step: () => Promise<T>, tries = 2): Promise<T | undefined> {
  try {
    const loaded = await step()
    missing.delete(name)
    return loaded
  } catch (error) {
    logFailure(`Start-up: ${name} failed`, error)
    if (tries > 1) return attempt(name, step, tries - 1)
    missing.add(name)
    return undefined
  }
}

/** A step that settles after its first tries, and goes on in the background until it succeeds. */
function inBackground<Values extends unknown[]>(
  name: string,
  step: (...values: Values) => Promise<unknown>,
) {
  const again = retries()
  /** Values of the latest start, also for a try that was planned before it. */
  let latest: Values
  async function run(tries?: number) {
    await attempt(name, () => step(...latest), tries)
    if (missing.has(name)) again.later(() => run(1))
    else again.succeeded()
  }
  return (...values: Values) => {
    latest = values
    return run()
  }
}

const loadBasics = inBackground('行情基础数据', initCodeTable)
const loadHotKeys = inBackground('快捷键', initCacheAndShortcuts)
const loadLayouts = inBackground('行情列表设置', async () => boardFieldService.whenRead())
const loadPlates = inBackground('板块', () => codeTableModal.initPlateTree())
const loadDatabase = inBackground('本地码表', async () =>
  (await import('./native/codeTableSync')).keepCodeTableFresh(),
)
const loadSecurities = inBackground('证券代码', initMarketDetailCache)

async function loadTables() {
  await pause(TABLES_DELAY)
  await Promise.all([hasLocalPlates || loadPlates(), loadSecurities()])
}

async function loadWatchLists() {
  if (!(await useOptionalsStore().getData())) throw new Error('Not all lists are there')
}

/**
 * All that the main window needs before it shows its tabs; no part waits for another, and none keeps the window
 * closed. The user is to be told what is missing then, and again when more of what loads behind the tabs has failed.
 */
export async function startMarketData(
  onMissing: (names: string[]) => void,
  onConnecting?: () => void,
) {
  const common = useCommonStore()
  common.changeLoadingStatus(1)
  missing.clear()

  const addresses = await attempt('服务器地址', getServerAddress)
  initWebsocket({ wsServer: addresses?.wsAddr ?? [] })
  onConnecting?.()
  const { requestAddr: host = [], newsAddress } = addresses ?? {}
  const hotKeys = loadHotKeys()
  await Promise.all([
    loadBasics({ host, newsAddress }),
    attempt(WATCH_LISTS, loadWatchLists),
    initSystemKeyString(),
  ])
  common.changeLoadingStatus(3)

  const told = new Set<string>()
  function tell() {
    const names = missingParts()
    if (names.every((name) => told.has(name))) return
    for (const name of names) told.add(name)
    onMissing(names)
  }
  tell()
  void Promise.all([hotKeys, loadLayouts(), loadTables(), database]).then(tell)
}

import { watch } from 'vue'
import { useKeyboardStore } from '@/app_shell/store/keyboard'
import { logFailure } from '@/app_shell/utils/logFailure'
import { inTurn } from '@/app_shell/utils/inTurn'
import { pause } from '@/app_shell/utils/timing'
import { zuf } from '@/app_shell/zuf'
import type { CacheLookups, Shortcuts } from '@/contract/services/market'
import { doExchange } from '@/dictionaries/identity/doExchange'
import { allProducts } from '../../caches/marketTables'
import { areTablesComing } from '../../caches/waitForTables'
import type {
  ShortcutRecord,
  WizardAnswer,
  WizardInitMessage,
  WizardSearchMessage,
} from './messages'

/** Products in a message: copying them takes a few milliseconds. */
const PIECE = 2_000
/** Tables come market by market. */
const COLLECTING_TIME = 500

const worker = new Worker(new URL('./wizard.ts', import.meta.url), { type: 'module' })
const post = (message: WizardInitMessage | WizardSearchMessage) => worker.postMessage(message)
const keyboard = useKeyboardStore()

/** The main process has the dictionary of readings, which the page would stop for. */
async function shortcutRecords(shortcuts: Shortcuts) {
  const records = await Promise.all(
    Object.entries(shortcuts).map(async ([key, { desc = '' }]): Promise<ShortcutRecord> => {
      const readings = await zuf.api.pluginFin.convertPY(desc.toLowerCase())
      return { prod_code: key, prod_name: desc, type: 'shortcuts', jp: doExchange(readings) }
    }),
  )
  return records.sort((a, b) => Number(a.prod_code) - Number(b.prod_code) || 0)
}

let isStale = true
let timer: ReturnType<typeof setTimeout> | undefined

/** Settles when the worker has the lists as they are now. */
const sendLists = inTurn(async () => {
  if (!isStale) return
  isStale = false
  const shortcutsDatas = await shortcutRecords(keyboard.shortcutsData)
  const products = allProducts()
  let from = 0
  for (; from + PIECE < products.length; from += PIECE) {
    post({ type: 'init', productDatas: products.slice(from, from + PIECE), hasMore: true })
    await pause()
  }
  post({ type: 'init', productDatas: products.slice(from), shortcutsDatas })
})

type Callback = Parameters<CacheLookups['getWizardData']>[1]

/** Only the newest search is answered, and what was entered before it. */
let open: { search: WizardSearchMessage; callback: Callback; isEntered?: boolean }[] = []
let count = 0

/** Brings the worker's lists up to date, and puts the open search to it. */
function ask() {
  sendLists()
    .then(() => open.forEach(({ search }) => post(search)))
    .catch(fail)
}

/** The market tables or the hot keys have changed. */
export function updateWorkerData() {
  isStale = true
  clearTimeout(timer)
  timer = setTimeout(ask, COLLECTING_TIME)
}

watch(() => keyboard.shortcutsData, updateWorkerData)

function fail(reason: unknown) {
  logFailure('The search worker failed', reason)
  isStale = true
  const unanswered = open
  open = []
  for (const { callback } of unanswered) callback([], true)
}

worker.addEventListener('error', ({ message }) => fail(message))
worker.addEventListener('message', ({ data: { id, items } }: MessageEvent<WizardAnswer>) => {
  const answered = open.find(({ search }) => search.id === id)
  if (!answered) return
  // What was sought may stand in a table that comes after the window, and is looked for again then.
  if (!items.length && areTablesComing()) return
  open = open.filter((each) => each !== answered)
  answered.callback(items, false)
})

export const searchOnWorker: CacheLookups['getWizardData'] = (query, callback) => {
  const { inputKey: data, shortcuts, isEntered } = query
  // A reactive list cannot be copied into a worker, and only labels mean something there.
  const filterMarket = query.filterMarket.filter((label: unknown) => typeof label === 'string')
  const id = ++count
  const search = { type: 'search', id, data, count: query.count, shortcuts, filterMarket } as const
  open = [...open.filter((each) => each.isEntered), { search, callback, isEntered }]
  ask()
}

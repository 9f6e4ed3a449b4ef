/*
 * Runs the page's side of the search against a fake Worker that calls a real search in the same
 * thread. The tests share one module, one store and the tables merged so far, so their order
 * matters: the first declares all tables come, and the second relies on empty answers being passed
 * on.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { useKeyboardStore } from '@/app_shell/store/keyboard'
import type { WizardItem } from '@/contract/services/market'
import { mergeDetails } from '../../caches/marketTables'
import { tablesCame } from '../../caches/waitForTables'
import type { WizardInitMessage, WizardSearchMessage } from './messages'
import { createWizardSearch } from './wizardSearch'

// The first character has two readings, and "cf" finds the hot key by the second.
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { pluginFin: { convertPY: async () => [['z', 'c'], ['f']] } } }),
}))

const { init, search } = createWizardSearch()
// Both this and the active Pinia must be in place before workerClient is imported, since it
// creates its worker and opens the keyboard store while loading.
vi.stubGlobal(
  'Worker',
  class extends EventTarget {
    postMessage(message: WizardInitMessage | WizardSearchMessage) {
      if (message.type === 'init') return init(message)
      const data = { id: message.id, items: search(message) }
      // Answers in a later task, as a worker would, so a newer search can still replace one that
      // waits.
      setTimeout(() => this.dispatchEvent(new MessageEvent('message', { data })))
    }
  },
)
setActivePinia(createPinia())
const { searchOnWorker, updateWorkerData } = await import('./workerClient')

const query = (inputKey: string) => ({ inputKey, count: 5, shortcuts: true, filterMarket: [] })
const codesFound = async (key: string) =>
  (await new Promise<WizardItem[]>((resolve) => searchOnWorker(query(key), resolve))).map(
    ({ prod_code }) => prod_code,
  )

it('answers that there is nothing only when all tables have come', async () => {
  // Asked before its product is there: the empty answer is held back while tables are coming, and
  // the search is put again after updateWorkerData.
  const early = codesFound('123')
  const product = { prod_code: '123', prod_name: '', finance_mic: 'XNYS', hq_type_code: 'ES' }
  mergeDetails({ XNYS: { products: [product] } })
  updateWorkerData()
  expect(await early).toEqual(['123'])

  const vain = codesFound('cf')
  tablesCame('all')
  updateWorkerData()
  expect(await vain).toEqual([])
})

it('searches the tables and hot keys that came later, and answers the newest search alone', async () => {
  // At 2,000 products a message, these need three; 604499 comes with the last and 602000 with the
  // second.
  const products = Array.from({ length: 4_500 }, (_, index) => ({
    prod_code: String(600_000 + index),
    prod_name: '',
    finance_mic: 'XSHG',
    hq_type_code: 'ESA.M',
  }))
  mergeDetails({ XSHG: { products } })
  updateWorkerData()
  const earlier = vi.fn()
  searchOnWorker(query('600000'), earlier)
  expect(await codesFound('604499')).toEqual(['604499'])
  expect(await codesFound('602000')).toEqual(['602000'])
  expect(earlier).not.toHaveBeenCalled()

  useKeyboardStore().addCustomShortcut({ 60: { desc: '涨幅', callbackName: 'createRankingTab' } })
  // The store's watcher may not have run at the first attempt, which then finds nothing, so the
  // search is repeated.
  await vi.waitFor(async () => expect(await codesFound('cf')).toEqual(['60']))
})

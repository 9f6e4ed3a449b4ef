/*
 * Runs useBarOverlays with a Map as page storage, a mocked engine and a quote subscription that
 * answers at once. The tests fill the storage or add to the list, wait for the watchers with
 * nextTick, and then answer the collected requests by hand, which lets bars arrive late on
 * purpose. What counts is the keys in the list, the subjects asked for and the calls that reach
 * the engine. Storage and scope are renewed for each test, as both would carry overlays over.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, onScopeDispose, reactive, type EffectScope } from 'vue'
import type { SnapshotRecord } from '@/contract/security'
import type { LiveQuotesOptions } from '@/market_data/live/useLiveQuotes'
import type { EngineChart } from '../frame/useEngineChart'
import type { BarHistory, BarSubject } from '../kline/barHistory'
import { quote, samples } from '../samples'
import { candleChart } from '../kline/descriptions'
import { useBarOverlays } from './useBarOverlays'

/**
 * Mock factories are moved above the imports, so the Map must be hoisted as well to exist when
 * they run.
 */
const storage = vi.hoisted(() => new Map<string, unknown>())
vi.mock('@/app_shell/storage/pageStorage', () => ({ storage }))
vi.mock('../../detail/security', () => ({ categoryOf: () => 0, priceDecimals: () => 2 }))
/** Subscriptions whose first quote is there at once. */
vi.mock('@/market_data/live/useLiveQuotes', () => ({
  useLiveQuotes(_: unknown, { load }: LiveQuotesOptions<SnapshotRecord>) {
    let loading = new AbortController()
    function restart() {
      // Aborts the load before, so that its answer counts as outdated when it comes after a
      // restart.
      loading.abort()
      void load!(quote(), (loading = new AbortController()).signal)
    }
    restart()
    onScopeDispose(() => loading.abort())
    return { restart }
  },
}))

let scope: EffectScope
beforeEach(() => {
  storage.clear()
  scope = effectScope()
})
afterEach(() => scope.stop())

/**
 * Builds a chart whose main key and period can be changed through `main`, and returns the requests
 * in the order in which they were made.
 */
function open() {
  const props = reactive({
    stockCodeKey: samples.share,
    isActive: true,
    isShown: true,
    featureType: 1,
    description: candleChart,
  })
  const main = reactive({ key: '600000.XSHG', period: 6 })
  const engine = { OverlaySymbol: vi.fn(), DeleteOverlaySymbol: vi.fn() }
  const asked: (BarSubject & { answer(): Promise<unknown> })[] = []
  const request = (subject: BarSubject) =>
    new Promise<BarHistory>((resolve) => {
      function answer() {
        resolve({ bars: [], sections: [], exrights: [], isCurrent: true })
        // setImmediate fires after the pending promise callbacks, so whoever awaits answer() sees
        // the bars already handled.
        return new Promise((done) => setImmediate(done))
      }
      asked.push({ ...subject, answer })
    })
  const subject = () => ({
    security: samples.share,
    source: { key: main.key },
    period: main.period,
    right: 1,
  })
  const chart = { engine, listen() {} } as unknown as EngineChart<'历史K线图'>
  const { list } = scope.run(() =>
    useBarOverlays(props, chart, {
      subject,
      request,
      oldest: () => undefined,
      range: {
        input: () => '',
        load: () => undefined,
        admitted: (quotes: SnapshotRecord[]) => quotes,
      },
    }),
  )!
  return { main, engine, asked, list, keys: () => list.items.value.map(({ Symbol }) => Symbol) }
}

test('takes five securities, each once by code and market, and not the own one', () => {
  const { list, keys } = open()
  const { share, index, growth, copper, gold, repo } = samples
  // The same code on another market makes another key, so it counts as a security of its own.
  const namesake = { ...index, finance_mic: 'XSHE' }
  // The share has the chart's own key and the second index is a duplicate, so both are passed
  // over. Gold is the fifth overlay, and the repo finds the list full.
  for (const security of [share, index, index, namesake, growth, copper, gold, repo])
    list.add(security)
  expect(keys()).toEqual([
    '000001.XSHG',
    '000001.XSHE',
    '300750.XSHE',
    'CU888.XSGE',
    'AU9999.T.AUCFES',
  ])
})

test('skips damaged records', () => {
  const whole = { Symbol: '000001.XSHG', stockCodeKey: samples.index }
  // Neither null nor the record "X" leads to a code and a market, so both are dropped. The 7 is no
  // array and reads as an empty list, which the next add replaces.
  storage.set('klineOverlaySymbol', {
    '600000.XSHG.kline': [null, { Symbol: 'X' }, whole],
    'Y.kline': 7,
  })
  const { main, list, keys } = open()
  expect(keys()).toEqual(['000001.XSHG'])
  main.key = 'Y'
  list.add(samples.growth)
  expect(keys()).toEqual(['300750.XSHE'])
})

test('finds a record that is a security itself, and offers it no more', () => {
  storage.set('klineOverlaySymbol', {
    '600000.XSHG.kline': [{ ...samples.index, Symbol: '000001.XSHG' }],
  })
  const { list } = open()
  expect(list.items.value[0]!.stockCodeKey).toMatchObject(samples.index)
  expect(list.isShown(samples.index)).toBe(true)
})

test.each([
  ['security', { key: '600519.XSHG' }],
  ['period', { period: 7 }],
])('drops bars that come after a change of %s', async (_, change) => {
  const { main, engine, asked, list } = open()
  list.add(samples.index)
  await nextTick()
  // Another key empties the list and ends the overlay; another period keeps the overlay and asks
  // again. Either way the first request is outdated.
  Object.assign(main, change)
  await nextTick()
  await asked[0]!.answer()
  expect(engine.OverlaySymbol).not.toHaveBeenCalled()

  // Back on the first key the stored overlay is wanted again. For the changed period nothing
  // differs here, and the last request is still the one for period 7.
  Object.assign(main, { key: '600000.XSHG', period: 7 })
  await nextTick()
  await asked.at(-1)!.answer()
  expect([asked.at(-1)!.period, engine.OverlaySymbol.mock.calls.length]).toEqual([7, 1])
})

test('asks for the bids of an international currency, whatever it lies over', async () => {
  const { asked, list } = open()
  list.add(samples.globalCurrency)
  await nextTick()
  // The main source has no businessType, so the 2 can only come from the overlay's own price
  // source.
  expect(asked[0]!.source).toEqual({ key: 'USDCNH.ZIVE.RDNQ', businessType: 2 })
})

test('counts the volumes of an index as its own chart does', async () => {
  const { engine, asked, list } = open()
  list.add(samples.index)
  await nextTick()
  await asked[0]!.answer()
  expect(engine.OverlaySymbol.mock.calls[0]![2]).toMatchObject({ pointerToShares: 1 })
})

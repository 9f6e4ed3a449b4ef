/*
 * Checks that stored choices are restored, and that broken or outdated records fall back to what
 * is offered. User storage is replaced by a plain map, which each case fills under the key that
 * the tested code reads. Reading is asynchronous, so the expectations poll until the value
 * settles.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { createApp, effectScope } from 'vue'
import { useImpliedCurve } from './impliedRates'
import { FxSwapsBuySellTable, FxSwapsCurveTable } from './swapCurves'
import { useSwapChoice } from './useSwapChoice'

/**
 * Mock factories are lifted above the imports, and hoisting the map with them makes sure it exists
 * when they reach for it.
 */
const store = vi.hoisted(() => new Map<string, string>())
vi.mock('@/app_shell/storage/userStorage', () => ({ openUserStorage: async () => store }))
vi.mock('@/app_shell/utils/log', () => ({ log: vi.fn() }))
vi.mock('@/app_shell/tracking/usageTracker', () => ({
  usageTracker: { trackFxSwapCurveSelectVariety: vi.fn() },
}))
vi.mock('@/market_data/requests/members', () => ({
  // The second part of the list's code ends up in the pair's code: XBFX.FXCSWAP.C.NT gives
  // USDCNY.FXCSWAP. The expected ending thus proves which market was asked for.
  membersOfMarket: async (list: string) =>
    ['USDCNY', 'EURCNY'].map((pair) => ({ prod_code_all: `${pair}.${list.split('.')[1]}` })),
}))

// A new Pinia for each case keeps the state of the one before out of it.
beforeEach(() => void setActivePinia(createPinia()))

it.each([
  [
    FxSwapsCurveTable,
    '{"type":{"value":"XBFX.FXCSWAP.C.NT"},"currency":{"value":"EURCNY.FXCSWAP"}}',
    'EURCNY.FXCSWAP',
  ],
  [
    FxSwapsCurveTable,
    '{"type":{"value":"XBFX.FXCSWAP.C.NT"},"currency":{"value":"gone"}}',
    'USDCNY.FXCSWAP',
  ],
  [FxSwapsCurveTable, '{"type":null,"currency":7}', 'USDCNY.FXSWAP'],
  [FxSwapsBuySellTable, '{"value":"EURCNY.FXSWAP"}', 'EURCNY.FXSWAP'],
  [FxSwapsBuySellTable, '{"value":"gone"}', 'USDCNY.FXSWAP'],
  [FxSwapsBuySellTable, '{"val', 'USDCNY.FXSWAP'],
])(
  'a swap table takes what is still offered of its record, case %#',
  async (table, record, block) => {
    // The record has to be in place before the choice is set up, as that is when storage gets
    // opened.
    store.set(table.choiceKey, record)
    // Outside a component, the app supplies the injection context and the scope owns the computed
    // values and the watcher.
    const { pair } = createApp({}).runWithContext(() =>
      effectScope().run(() => useSwapChoice(table))!,
    )
    await expect.poll(() => pair.value?.value).toBe(block)
  },
)

it.each([
  [
    '{"currencyTab":{"value":"EUR"},"rmbRateTab":{"value":"7R"},"spotRateTab":{"value":"MQR"}}',
    'EUR.IIR.MQR7R',
  ],
  [
    '{"currencyTab":{"value":"XYZ"},"rmbRateTab":{"value":"3S"},"spotRateTab":null}',
    'USD.IIR.CPR3S',
  ],
  ['[', 'USD.IIR.CPRS'],
])('the stored choice %s names the implied rates %s', async (record, curve) => {
  store.set('impliedRateSelectedParam', record)
  const { block } = useImpliedCurve()
  // No curve may be named before the record is read, not even the default one.
  expect(block.value).toBeUndefined()
  await expect.poll(() => block.value).toBe(`${curve}.C.XBFX`)
})

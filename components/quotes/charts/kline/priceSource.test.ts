/*
 * Checks the two steps that decide the prices of a chart: priceSourceOf turns a security and the
 * user's choices into a code and a business type, and ownPrices takes that type as an index into
 * the groups of a quote. The choices live in a Pinia store, made anew before each test so that
 * none carries over.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { useChartStore } from '@/app_shell/store/chart'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { quote, samples } from '../samples'
import { isParity, ownPrices, priceSourceOf } from './priceSource'

beforeEach(() => setActivePinia(createPinia()))

test.each([
  ['dealPrice', { key: 'USDCNY.T.FXCFES' }],
  ['buyPrice', { key: 'USDCNY.Q.FXCFES', businessType: 2 }],
  ['sellPrice', { key: 'USDCNY.Q.FXCFES', businessType: 3 }],
  ['middlePrice', { key: 'USDCNY.CPR.FXCFES' }],
])('the %s of a currency comes from %s', (chosen, source) => {
  const choices = Object.assign(useChartStore(), { foreignKlineSelectedForFSRH: chosen })
  expect(priceSourceOf(samples.currency, choices)).toEqual(source)
  expect(isParity(source)).toBe(chosen === 'middlePrice')
})

test('gold and its swaps are chosen apart', () => {
  const choices = useChartStore()
  // Both choices are set at once, so each security has to read its own.
  Object.assign(choices, {
    goldForeignKlineSelected: 'basePrice',
    goldForeignKlineSelectedForGWRX: 'buyPrice',
  })
  expect(priceSourceOf(samples.gold, choices)).toEqual({ key: 'AU9999.B.AUCFES' })
  expect(priceSourceOf(samples.goldSwap, choices)).toMatchObject({ key: 'AU9999.Q.AUCFES' })
})

// All four ask for 3: the share drops it, the repo and the forward are fixed at 1, and the
// international currency keeps it.
test.each<[keyof typeof samples, number | undefined]>([
  ['share', undefined],
  ['repo', 1],
  ['currencyForward', 1],
  ['globalCurrency', 3],
])('%s is asked for with business type %s', (name, businessType) => {
  expect(priceSourceOf(samples[name], undefined, 3).businessType).toBe(businessType)
})

test('an international currency has its bids wherever nothing is chosen', () => {
  expect(priceSourceOf(samples.globalCurrency, undefined).businessType).toBe(2)
})

test('a quote shows the chosen prices, at any hour', () => {
  // Index 3 holds 7.2. Without a business type the currency keeps its own 7, yet still reads as
  // trading despite ENDTR.
  const groups = [null, null, { last_px: 7.1 }, { last_px: 7.2 }]
  const pushed = quote({ last_px: 7, trade_status: 'ENDTR', business_data_grp: groups })
  const own = (name: keyof typeof samples, businessType?: number) =>
    ownPrices(pushed, samples[name], { key: '', businessType })
  expect(own('currency', 3)).toMatchObject({ last_px: 7.2, trade_status: 'TRADE' })
  expect(own('currency')).toMatchObject({ last_px: 7, trade_status: 'TRADE' })
  expect(own('share')).toBe(pushed)
})

test('the bars of a volatility grow by that volatility alone', () => {
  const swaption = { prod_code: 'A', finance_mic: 'XBSWOPV', hq_type_code: 'JPY_TONA_OPT' }
  const cap = { prod_code: 'B', finance_mic: 'MMCFES', hq_type_code: 'CCFIV' }
  const business_data_grp = [null, { last_px: 80 }, null, { last_px: 31 }]
  const pushed = { last_px: 2.9, volatility: 28, business_data_grp } as unknown as SnapshotRecord
  const priceOf = (security: typeof cap, model: number) =>
    ownPrices(pushed, security, priceSourceOf(security, undefined, model)).last_px
  // Model 3 finds 31, and model 2 finds null, which must not fall back to 2.9. The cap takes the
  // volatility 28, not the 80 at index 2.
  expect([priceOf(swaption, 3), priceOf(swaption, 2), priceOf(cap, 2)]).toEqual([31, NO_VALUE, 28])
})

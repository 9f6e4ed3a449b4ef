/*
 * Runs the whole calculator against a mocked server, without a component. The tests follow the
 * user's steps: choosing, typing, changing the mode and calculating, with answers that fail or
 * come late. Shared mocks are reset before each test for the rate and the pricing; `priceOf` is
 * set by the tests that use it.
 */
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import type { StockCodeKey } from '@/contract/security'
import { modes } from './choices'
import { useCalculator } from './useCalculator'

const server = vi.hoisted(() => ({
  rateOf: vi.fn(),
  priceOption: vi.fn(),
  priceOf: vi.fn(),
  termsOf: async () => ({
    closeprice: 74_000,
    expirationdate: '2027-01-08',
    strikeprice: 70_000,
    contracttype: '认购',
    ulaname: '沪铜2701',
  }),
  underlyingOf: async () => ({
    underlying: { prod_code: 'CU2701', finance_mic: 'XSGE-O' },
    style: 'A',
  }),
}))
vi.mock('./requests', () => server)
// Nothing is remembered, so each calculator starts with the default curve and asks for its rate.
vi.mock('@/app_shell/storage/useStored', () => ({ useStored: () => ref() }))
vi.mock('@/app_shell/utils/log', () => ({ log: vi.fn() }))
vi.mock('@/app_shell/tracking/usageTracker', () => ({
  usageTracker: { trackOptionPricingCalculation: vi.fn() },
}))

const [virtual, listed, asian] = modes

beforeEach(() => {
  server.rateOf.mockReset().mockResolvedValue(1.5)
  server.priceOption.mockReset().mockResolvedValue({ qsp_option_price_value: 1 })
})

/**
 * The effect scope owns the watchers that a component would otherwise own. The mode is set first,
 * while no option is chosen, so the terms are loaded only once, by `choose`.
 */
async function withListedOption() {
  const calculator = effectScope().run(useCalculator)!
  calculator.mode.value = listed!
  await calculator.choose({ option: { prod_code: 'CU2701-C-70000', finance_mic: 'XSGE-O' } })
  return calculator
}

it('never prices without the rate of the curve, and asks for it again', async () => {
  server.rateOf.mockRejectedValue(new Error('silent'))
  const { calculate, message } = await withListedOption()
  // The rate failed at the start and fails again here, so `calculate` stops before the pricing.
  await calculate()
  expect(server.priceOption).not.toHaveBeenCalled()
  expect(message.value).toBe('无风险利率未能加载')

  server.rateOf.mockResolvedValue(1.5)
  await calculate()
  expect(server.priceOption.mock.lastCall).toMatchObject([{ qsp_option_riskfree_rate: 0.015 }])
})

it('a listed option has its own terms again after the other modes', async () => {
  const { mode, paramInfo } = await withListedOption()
  mode.value = asian!
  mode.value = virtual!
  paramInfo.exercisePrice = 9
  mode.value = listed!
  // Returning to the listed mode reloads the terms without a promise to await, hence the poll.
  // Model 2 is the first one for style "A".
  await expect
    .poll(() => paramInfo)
    .toMatchObject({ exercisePrice: 70_000, currentUseWay: 'A', currentCalculationModel: 2 })
})

it('a price does not stand under another kind of option', async () => {
  const { mode, calculate, result } = await withListedOption()
  await calculate()
  expect(result.value).toBeDefined()
  // The mode watcher is synchronous, so the price is gone on the very next line.
  mode.value = asian!
  expect(result.value).toBeUndefined()
})

it('a failure leaves no price', async () => {
  const { calculate, result, message } = await withListedOption()
  await calculate()
  server.priceOption.mockRejectedValue(new Error('refused'))
  await calculate()
  expect([result.value, message.value]).toEqual([undefined, '计算失败，请检查参数后重试'])
})

it('a price that was typed since the underlying was chosen stays; the next one brings its own', async () => {
  const { paramInfo, ...calculator } = effectScope().run(useCalculator)!
  const choose = (prod_code: string) =>
    calculator.choose({ security: { prod_code, finance_mic: 'XSHG' } as StockCodeKey })
  server.priceOf.mockResolvedValue(39)
  await choose('600036')
  calculator.awaitUnderlying()
  calculator.typePrice(12)
  // Choosing a security does not forget a typed price; only `awaitUnderlying` or `refresh` does.
  // So both the 0 and the 39 are turned down here.
  await choose('600000')
  expect(paramInfo.qspOptionSpotPx).toBe(12)
  await calculator.refresh()
  expect(paramInfo.qspOptionSpotPx).toBe(39)

  calculator.typePrice(12)
  calculator.awaitUnderlying()
  const coming = choose('600036')
  // Announced by `awaitUnderlying`, the new choice clears the old price at once. The 13 typed
  // before the answer then wins over the 39.
  expect(paramInfo.qspOptionSpotPx).toBe(0)
  calculator.typePrice(13)
  await coming
  expect(paramInfo.qspOptionSpotPx).toBe(13)
})

it('prices with what is still being loaded of the underlying', async () => {
  const calculator = effectScope().run(useCalculator)!
  server.priceOf.mockResolvedValue(39)
  // The name is needed: without it `calculate` stops at the missing underlying.
  const security = { prod_code: '600036', finance_mic: 'XSHG', prod_name: '招商银行' }
  void calculator.choose({ security: security as StockCodeKey })
  await calculator.calculate()
  expect(server.priceOption.mock.lastCall).toMatchObject([{ qsp_option_spot_px: 39 }])
})

// A start date equal to the old today moves on with the day; one that the user set to another day
// stays.
it.each([
  ['2026-12-31', '2027-01-01'],
  ['2026-12-30', '2026-12-30'],
])('on the last day of a year %s is to be priced, after midnight %s', async (chosen, expected) => {
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 23, 58) })
  onTestFinished(() => void vi.useRealTimers())
  const { paramInfo } = effectScope().run(useCalculator)!
  paramInfo.startDate = chosen
  // Three minutes from 23:58 lead to 00:01 of the next day.
  await vi.advanceTimersByTimeAsync(180_000)
  expect(paramInfo.startDate).toBe(expected)
})

/*
 * Checks the factors between two currencies with a faked HTTP client whose prices come from one
 * table. Both modes run through the same fake, which is set up again before each test, so a
 * rejection set in one does not reach the next.
 */
import { beforeEach, expect, it, vi } from 'vitest'

const prices: Partial<Record<string, number>> = { CNYHKD: 1.08, USDCNY: 8, JPYCNY: 5, USDJPY: 160 }
const hqDataGet = vi.fn()
vi.mock('./http/client', () => ({ hqDataGet }))
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { logger: { log: vi.fn() } } }) }))
const { getCrossCurrencyFactor } = await import('./currencies')

beforeEach(() => {
  hqDataGet.mockReset().mockImplementation(async (_, { en_prod_code, prod_code }) => {
    // The latest price is asked for by en_prod_code and the daily bars by prod_code, so one fake
    // serves both.
    const key: string = en_prod_code ?? prod_code
    const price = prices[key.replace('.T.FXCFES', '')]
    // A day without a close has no factor.
    const bars = [0, price].map((close, day) => [20240304 + day, close])
    return {
      data: {
        snapshot: { fields: ['last_px'], ...(price && { [key]: [price] }) },
        candle: { fields: ['min_time', 'close_px'], ...(price && { [key]: bars }) },
      },
    }
  })
})

// CNYJPY has no price, so yen into yuan falls to the second pair: 5 / 100 = 0.05. The other way
// round JPYCNY is the first pair and gives 100 / 5 = 20.
it.each([
  ['XSHG', 'XHKG-M', 1 / 1.08],
  ['XNAS', 'XSHG', 1 / 8],
  ['UNKNOWN', 'XNAS', 8],
  ['XSHG', 'GL-N225', 0.05],
  ['GL-N225', 'XSHG', 20],
  ['GL-N225', 'XNAS', 160],
])('into the currency of %s, a price on %s counts %f times', async (to, from, factor) => {
  expect(await getCrossCurrencyFactor(`A.${to}`, `B.${from}`, 1)).toBe(factor)
  expect(await getCrossCurrencyFactor(`A.${to}`, `B.${from}`, 2)).toEqual([[20240305, factor]])
})

it.each(['IF888.CCFX', 'USDCNY.T.FXCFES'])('asks nothing for a share against %s', async (key) => {
  expect(await getCrossCurrencyFactor('600000.XSHG', key, 2)).toBe(1)
  expect(hqDataGet).not.toHaveBeenCalled()
})

it('tells a pair that is not quoted from a request that failed', async () => {
  const keys = ['600000.XSHG', 'SENSEX.GL-MUBA'] as const
  expect(await getCrossCurrencyFactor(...keys, 1)).toBe(1)
  expect(await getCrossCurrencyFactor(...keys, 2)).toBeUndefined()
  hqDataGet.mockRejectedValue(new Error('down'))
  await expect(getCrossCurrencyFactor(...keys, 1)).rejects.toThrow()
  await expect(getCrossCurrencyFactor(...keys, 2)).rejects.toThrow()
})

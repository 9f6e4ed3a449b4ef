import type { FieldsTable } from '@/contract/server'
import { conversionOf } from '@/dictionaries/market/currencies'
import { isPrice } from '@/dictionaries/market/values'
import { getBarRows } from './history/bars'
import { hqDataGet } from './http/client'
import { parseSnapshot } from './live/snapshot/parseSnapshot'

/** The markets of the spreads that the servers compute: of the spread analysis, and of the arbitrage analysis. */
export const spreadMarketSuffix = { jcfx: 'XUDQ-RD', tlfx: 'XUDQ-ARB' } as const

export const FactorMode = { Latest: 1, Daily: 2 } as const

export type DailyFactors = [date: number, factor: number][]

const DAILY = 6

/** The two pairs that may be quoted, each with what makes a factor of its price. */
function pairsOf(to: string, from: string) {
  const keyOf = (base: string, quote: string) => `${base}${quote}.T.FXCFES`
  // The yen is quoted by the hundred.
  const unitsOf = (base: string) => (base === 'JPY' ? 100 : 1)
  return [
    { key: keyOf(to, from), factorOf: (price: number) => unitsOf(to) / price },
    { key: keyOf(from, to), factorOf: (price: number) => price / unitsOf(from) },
  ]
}

type Pairs = ReturnType<typeof pairsOf>

async function latestFactor(pairs: Pairs) {
  for (const { key, factorOf } of pairs) {
    // Not `getReal`, which answers alike for a request that failed and a pair that does not exist.
    const query = { en_prod_code: key, fields: 'last_px' }
    const { data } = await hqDataGet<{ data: { snapshot: FieldsTable } }>('/quote/v1/real', query)
    const price = parseSnapshot(data.snapshot)[key]?.last_px
    if (isPrice(price)) return factorOf(price)
  }
  return 1
}

async function dailyFactors(pairs: Pairs) {
  for (const { key, factorOf } of pairs) {
    const bars = await getBarRows({ symbol: key, period: DAILY, mode: 1, fields: 'close_px' })
    if (bars.length) return bars.map(([date, close]) => [date, factorOf(close!)])
  }
}

/**
 * What converts a price of the second security into the currency of the first: now, or on each of the latest days. It
 * is 1 where nothing needs converting. Without a quoted pair it is 1 too, or there are no days. A failed request rejects.
 */
export function getCrossCurrencyFactor(symbol1: string, symbol2: string, mode: 1): Promise<number>
export function getCrossCurrencyFactor(
  symbol1: string,
  symbol2: string,
  mode: 2,
): Promise<DailyFactors | 1 | undefined>
export async function getCrossCurrencyFactor(symbol1: string, symbol2: string, mode: 1 | 2) {
  const conversion = conversionOf(symbol1, symbol2)
  if (!conversion) return 1
  const pairs = pairsOf(conversion.to, conversion.from)
  return (mode === FactorMode.Latest ? latestFactor : dailyFactors)(pairs)
}

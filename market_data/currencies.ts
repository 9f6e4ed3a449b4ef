import type { FieldsTable } from '@/contract/server'
import { marketOfKey } from '@/dictionaries/market/codesOf'
import { isPrice } from '@/dictionaries/market/values'
import { getKLineData } from './history/fetches'
import { hqDataGet } from './http/client'
import { parseSnapshot } from './live/snapshot/parseSnapshot'

/** Rates, currencies and indices whose figures are never converted. */
const NONE = 'NONE'

const marketsByCurrency = {
  CNY:
    'BONDCFES CCDC-C CCDC-V CCFX CCFX-O CNI CSI NEEQ SHGE XBBD XBHS XBMM XDCE XDCE-O XINE XINE-O XSGE XSGE-O ' +
    'XSHE XSHE.ESA.M XSHE.ESB XSHG XSHG.ESA.M XSHG.ESB XZCE XZCE-O',
  USD: 'CMES XCBM XCBT XCEC XLME XNYM XNYS XASE XNAS',
  HKD: 'GL-HKHS XHKG-E XHKG-G XHKG-I XHKG-M XHKG-N',
  EUR: 'GL-AEX GL-ATX GL-BFX GL-FCHI GL-GDAXI GL-IBEX GL-MIB',
  AUD: 'GL-AUST',
  CAD: 'GL-GSPTSE',
  JPY: 'GL-N225',
  NZD: 'GL-NZLD',
  GBP: 'GL-LDUN',
  CHF: 'GL-SSMI',
  SEK: 'GL-OMXSPI',
  RUB: 'GL-RUSA',
  BRL: 'GL-SAPI',
  INR: 'GL-MUBA',
  TWD: 'GL-TWII',
  MXN: 'GL-LEUM',
  KRW: 'GL-KS11',
  IDR: 'GL-INDO',
  MYR: 'GL-KLSE',
  [NONE]: 'AUCFES CCDC-I FXCFES GL-AMER MMCFES XBAU XBCB XBFX XBZS',
}

const marketCurrencyTable = new Map(
  Object.entries(marketsByCurrency).flatMap(([currency, markets]) =>
    markets.split(' ').map((market) => [market, currency]),
  ),
)

export const getMarketCurrency = (marketCode: string) => marketCurrencyTable.get(marketCode)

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
    const { data } = await getKLineData({ symbol: key, period: DAILY, mode: 1, fields: 'close_px' })
    const bars = (data.candle[key] ?? []) as unknown[][]
    const factors = bars.flatMap(([date, close]): DailyFactors =>
      isPrice(close) ? [[Number(date), factorOf(close)]] : [],
    )
    if (factors.length) return factors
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
  const currencyOf = (key: string) => getMarketCurrency(marketOfKey(key)) ?? 'CNY'
  const [to, from] = [currencyOf(symbol1), currencyOf(symbol2)]
  if (to === from || to === NONE || from === NONE) return 1
  return (mode === FactorMode.Latest ? latestFactor : dailyFactors)(pairsOf(to, from))
}

import type { StockCodeKey } from '@/contract/security'
import { IsIndexCode } from '../market/codeTests'
import { Category, homeShares } from '../market/productClasses'
import { findStockCategory, marketCodeOf } from './category'
import { formatProdCode } from './display'

type Identity = Partial<StockCodeKey>

/** Reads a security's identity from a record, whose fields may carry a prefix. */
export function getStockCodeKey(record: object = {}, prefix = ''): StockCodeKey {
  const read = (field: string) => (record as Record<string, string>)[prefix + field]!
  const security = {
    prod_code: read('prod_code'),
    prod_name: read('prod_name'),
    finance_mic: read('finance_mic'),
    hq_type_code: read('hq_type_code'),
  }
  return { ...security, display_prod_code: formatProdCode(security) }
}

/** "600000.XSHG" */
export const keyOf = ({ prod_code, finance_mic }: Identity) => `${prod_code}.${finance_mic}`

/** Takes a key apart. The code may hold dots of its own: "USDCNY.T.FXCFES". */
export function splitKey(key: string): { prod_code: string; finance_mic: string } {
  const dot = key.lastIndexOf('.')
  return dot < 0
    ? { prod_code: key, finance_mic: '' }
    : { prod_code: key.slice(0, dot), finance_mic: key.slice(dot + 1) }
}

export const isEqualStock = (a: Identity = {}, b: Identity = {}) =>
  a.prod_code === b.prod_code && a.finance_mic === b.finance_mic

/** The index of a security in a list, -1 when it is not there. */
export const isStockExist = (list: readonly Identity[], security: Identity) =>
  list.findIndex((entry) => isEqualStock(entry, security))

export const isIndex = (security?: Identity) =>
  security !== undefined && IsIndexCode(marketCodeOf(security))

/** Open-end funds are asked for under another market. */
export const changeFundFinance_mic = (market: string) => (market === 'OF' ? 'QPLRVT' : market)

/** A product of the market tables, which list open-end funds where they are quoted, as its pages know it. */
export const withOwnMarket = <Product extends { finance_mic: string; hq_type_code: string }>(
  product: Product,
): Product =>
  product.finance_mic === changeFundFinance_mic('OF')
    ? { ...product, finance_mic: 'OF', hq_type_code: '' }
    : product

/** The key of a security in watch lists: the same for both markets that list an open-end fund. */
export const identityOf = ({ prod_code, finance_mic = '' }: Identity) =>
  keyOf({ prod_code, finance_mic: changeFundFinance_mic(finance_mic) })

const futuresMarkets = /^(XZCE|XSGE|XINE|XDCE|CCFX|SHGE|CMES|XCBT|XCEC|XNYM|ICEU|ICEE)/

/** Markets of whose securities the servers of native quotes know no sectors. */
const withoutNativeSectors = ['XBHS', 'XSHG.MRI', 'XSHE.MRI', 'XSHG.ESB', 'XSHE.ESB']

/** Whether the context menu leaves out the sectors that a security belongs to. */
export function hideRelatedPlateRightMenu(security: Identity, isHQ = false): boolean {
  const { finance_mic = '' } = security
  const marketCode = marketCodeOf(security)
  if (futuresMarkets.test(finance_mic)) return false
  if (isHQ && [finance_mic, marketCode].some((code) => withoutNativeSectors.includes(code)))
    return true
  if ([...homeShares, Category.UsShare].includes(findStockCategory(finance_mic, 0))) return false
  if (finance_mic.startsWith('NEEQ')) {
    return marketCode === 'NEEQ.MRI' || marketCode === 'NEEQ.D.CCF.BJ'
  }
  return marketCode !== 'XHKG-M.ES' && marketCode !== 'XHKG-G.ES'
}

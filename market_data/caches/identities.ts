import type { SnapshotRecord } from '@/contract/security'
import type { Product } from '@/contract/services/fin'
import { changeFundFinance_mic } from '@/dictionaries/identity/securities'
import { getReal } from '../requests/real'
import { findProduct } from './marketTables'

const types = new Map<string, string>()
const details = new Map<string, Product>()

/** "600000.XSHG" → ["600000", "XSHG"]; codes hold dots of their own. */
function splitKey(key: string): [code: string, market: string] {
  const dot = key.lastIndexOf('.')
  return [key.slice(0, dot), key.slice(dot + 1)]
}

/** "XSHG.ESA.M" → "ESA.M" */
const typeOf = (marketCode: string, market: string) =>
  marketCode.startsWith(`${market}.`) ? marketCode.slice(market.length + 1) : marketCode

export function cacheHqTypeCode({ prod_code_all, hq_type_code }: SnapshotRecord) {
  const key = String(prod_code_all)
  if (!types.has(key)) types.set(key, typeOf(hq_type_code, hq_type_code.split('.', 1)[0]!))
}

async function askServer(key: string) {
  const records = await getReal({ en_prod_code: key, fields: 'prod_name,hq_type_code' })
  const record = records[key]
  return record?.prod_name ? record : undefined
}

/** The type of a security within its market. */
export async function getHqTypeCode(key: string): Promise<string | undefined> {
  if (key.endsWith('OF')) return undefined
  const known = types.get(key)
  if (known) return known
  const [code, market] = splitKey(key)
  const product = findProduct(code, market)
  if (product) {
    types.set(key, product.hq_type_code)
    return product.hq_type_code
  }
  const record = await askServer(key)
  return record && typeOf(record.hq_type_code, market)
}

/** What is known of a security that the markets' tables need not hold. */
export async function getProdDetail(key: string): Promise<Product | undefined> {
  const known = details.get(key)
  if (known) return known
  const [code, market] = splitKey(key)
  const product = findProduct(code, market) ?? (await askDetail(code, market))
  if (product) details.set(key, product)
  return product
}

async function askDetail(code: string, market: string): Promise<Product | undefined> {
  const askedMarket = changeFundFinance_mic(market)
  const record = await askServer(`${code}.${askedMarket}`)
  if (!record?.prod_name) return undefined
  const hq_type_code = typeOf(record.hq_type_code, askedMarket)
  return {
    ...record,
    prod_name: record.prod_name,
    prod_code: code,
    finance_mic: market,
    hq_type_code,
  }
}

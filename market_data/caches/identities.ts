/*
 * Answers what type a security has and what else is known of it, going from memory to the market
 * tables and only then to the server. Types come in from quote records through `cacheHqTypeCode`;
 * details are kept once the server has told them. Both maps are keyed by the full security key and
 * live as long as the module.
 */
import type { SnapshotRecord } from '@/contract/security'
import type { MarketProduct } from '@/contract/services/fin'
import { changeFundFinance_mic, splitKey } from '@/dictionaries/identity/securities'
import { rootOf } from '@/dictionaries/market/tableMarkets'
import { getReal } from '../requests/real'
import { findProduct } from './marketTables'

/** What quotes have told of securities, for those that no market table holds. */
const types = new Map<string, string>()
const details = new Map<string, MarketProduct>()

/** "XSHG.ESA.M" → "ESA.M" */
const typeOf = (marketCode: string, market: string) =>
  marketCode.startsWith(`${market}.`) ? marketCode.slice(market.length + 1) : marketCode

export function cacheHqTypeCode({ prod_code_all, hq_type_code }: SnapshotRecord) {
  const key = String(prod_code_all)
  // The first type told for a key stays; later records do not change it.
  if (!types.has(key)) types.set(key, typeOf(hq_type_code, rootOf(hq_type_code)))
}

async function askServer(key: string) {
  const records = await getReal({ en_prod_code: key, fields: 'prod_name,hq_type_code' })
  const record = records[key]
  // A record without a name counts as no answer, for both callers.
  return record?.prod_name ? record : undefined
}

function findInTables(key: string) {
  const { prod_code, finance_mic } = splitKey(key)
  return findProduct(prod_code, finance_mic)
}

/** The type of a security within its market. */
export async function getHqTypeCode(key: string): Promise<string | undefined> {
  if (key.endsWith('OF')) return undefined
  // An empty type falls through to the tables, and then to the server.
  const known = types.get(key) || findInTables(key)?.hq_type_code
  if (known) return known
  const record = await askServer(key)
  return record && typeOf(record.hq_type_code, splitKey(key).finance_mic)
}

/** What is known of a security that the markets' tables need not hold. */
export async function getProdDetail(key: string): Promise<MarketProduct | undefined> {
  // The tables come first, so a security that a table gains later is no longer answered from
  // `details`.
  const known = findInTables(key) ?? details.get(key)
  if (known) return known
  const product = await askDetail(key)
  // Only an answer is kept: a security that was not found is asked for again on the next call.
  if (product) details.set(key, product)
  return product
}

async function askDetail(key: string): Promise<MarketProduct | undefined> {
  const { prod_code, finance_mic } = splitKey(key)
  const market = changeFundFinance_mic(finance_mic)
  const record = await askServer(`${prod_code}.${market}`)
  if (!record?.prod_name) return undefined
  const hq_type_code = typeOf(record.hq_type_code, market)
  // The server may be asked under another market, but the product keeps the code and market of the
  // caller's key. The type is cut by the market that was asked.
  return { ...record, prod_name: record.prod_name, prod_code, finance_mic, hq_type_code }
}

import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { splitMarketCode } from '@/dictionaries/identity/category'
import { formatProdCode } from '@/dictionaries/identity/display'
import { getStockCodeKey, keyOf, splitKey } from '@/dictionaries/identity/securities'

/**
 * A security of a quote list, with whatever else its list tells of it. Lists that compare securities hold a second one
 * in each entry, whose members carry a prefix: `h_prod_code`.
 */
export interface ListedSecurity extends StockCodeKey {
  [member: string]: unknown
}

/** The key text of an entry's security; nothing where it has no second one. */
export function keyOfListed(entry: ListedSecurity, prefix: string): string | undefined {
  const prod_code = entry[`${prefix}prod_code`] as string | undefined
  return prod_code && keyOf({ prod_code, finance_mic: entry[`${prefix}finance_mic`] as string })
}

/** The security itself, or the second one, which most lists leave without a name of its own. */
export function listedUnder(entry: ListedSecurity, prefix = ''): StockCodeKey {
  const security = getStockCodeKey(entry, prefix)
  return { ...security, prod_name: security.prod_name || entry.prod_name }
}

/** Some lists end their keys with the interbank markets' short names. */
const marketsByEnding: Partial<Record<string, string>> = {
  FX: 'FXCFES',
  AU: 'AUCFES',
  MM: 'MMCFES',
}

/**
 * The security of a ranked record. Its key tells code and market, since a code may hold dots of its own. Premium rates
 * name no type: it comes with the security's first quote.
 */
export function toListedSecurity(record: Partial<SnapshotRecord>): ListedSecurity {
  const { hq_type_code: type = '', prod_name } = record
  const { prod_code, finance_mic: ending } = splitKey(record.prod_code_all as string)
  const finance_mic = marketsByEnding[ending] ?? ending
  const { hq_type_code } = splitMarketCode(type)
  const security = { prod_code, finance_mic, hq_type_code, prod_name }
  return { ...security, display_prod_code: formatProdCode(security) }
}

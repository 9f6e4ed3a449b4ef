/*
 * Brings the records behind the local code table into the two shapes that callers get, plates and
 * securities. Tree entries, index families and products of plate markets share one path to a
 * plate, while database rows are renamed and handed to toSecurityInfo.
 */
import type { SecurityTableRow } from '@/contract/services/codeTable'
import type { MarketProduct } from '@/contract/services/fin'
import type { PlateInfo, SecurityInfo } from '@/contract/services/market'
import { formatProdCode } from '@/dictionaries/identity/display'
import { keyOf } from '@/dictionaries/identity/securities'
import { toSecurityInfo } from '../../plates/records'

/** An entry of the local tree, a family of indices, or a product of a market of plates. */
interface PlateSource {
  category?: unknown
  sectornum?: unknown
  parentsectornum?: unknown
  prod_name: string
  prod_code?: string
  finance_mic?: string
  jp?: string[]
  blockcode?: string
  marketCodes?: string[]
  hascomponents?: unknown
}

/**
 * A code makes its own block code together with the market, so 880301 and XBHS give 880301.XBHS
 * whatever blockcode the source carries. Without a code the source's blockcode stays. The text
 * 'null' empties both, and toLocalPlate then marks the plate as not sortable.
 */
function codesOf(source: PlateSource) {
  const { prod_code } = source
  if (prod_code === 'null') return { prod_code: '', blockcode: '' }
  return { prod_code, blockcode: prod_code ? keyOf(source) : source.blockcode }
}

/**
 * Only the number 1 in hascomponents counts as having components; a text '1' or true does not.
 */
export function toLocalPlate(source: PlateSource): PlateInfo {
  const { category, sectornum, parentsectornum, prod_name, finance_mic, marketCodes } = source
  const { prod_code, blockcode } = codesOf(source)
  return {
    category,
    sectornum,
    parentsectornum,
    prod_name,
    finance_mic,
    prod_code,
    display_prod_code: prod_code,
    chilspelling: source.jp?.join() ?? '',
    blockcode,
    marketCode: marketCodes,
    marketCodes,
    isAbleSort: !!blockcode,
    isHascomponents: source.hascomponents === 1,
  } as PlateInfo
}

/** The markets' tables know nothing of the vendor's numbers and categories. */
export const securityOfProduct = ({ prod_code, finance_mic, prod_name, jp }: MarketProduct) =>
  ({
    chilspelling: jp?.join(),
    prod_code,
    display_prod_code: formatProdCode({ prod_code, finance_mic }),
    hscode: keyOf({ prod_code, finance_mic }),
    finance_mic,
    prod_name,
  }) as SecurityInfo

/**
 * The row is spread first, so the renamed fields are added to its own. The categories come after
 * the call, so the row's values win over whatever toSecurityInfo answers for them.
 */
export const securityOfRow = (row: SecurityTableRow): SecurityInfo => ({
  ...toSecurityInfo({
    ...row,
    innercode: row.secuid,
    secucode: row.tradingcode,
    chispelling: row.chilspelling,
  }),
  secucategorycodei: row.secucategorycodei,
  secucategorycodeii: row.secucategorycodeii,
})

/** Sorts by the codes of the characters. */
export const sortedByCode = <Item extends { prod_code: string }>(items: readonly Item[]) =>
  items.toSorted((a, b) => Number(a.prod_code > b.prod_code) - Number(a.prod_code < b.prod_code))

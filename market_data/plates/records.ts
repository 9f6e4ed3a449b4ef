/*
 * Converts raw rows of plates, securities and reports into the contract's records, without
 * requests or state. For a plate, the number, the block and the parent are worked out with their
 * own fallbacks. For a security, the market column decides whether code and market come from
 * `hscode` or from `gilcode`, and hasCode makes the same choice so that unusable rows can be
 * filtered out before toSecurityInfo reads them.
 */
import type {
  GilcodeMapping,
  IndexConstituent,
  PlateInfo,
  SecurityInfo,
} from '@/contract/services/market'
import { plateMarketById } from '@/dictionaries/codes/plates'
import { formatProdCode } from '@/dictionaries/identity/display'

/** A row of the sector tree as the data browser sends it. */
export interface PlateRow {
  category?: unknown
  platecode?: string | number | number[]
  code?: string | number
  platename?: string
  name?: string
  blockcode?: string
  hsmarket?: string
  crossmarket?: number | string
  chispelling?: string
  hascomponents?: number | string
  parentplatecode?: string | number
  /**
   * Read before the conversion only; toPlateInfo does not pass it on.
   */
  hidden?: unknown
}

export interface SecurityRow {
  innercode: string | number
  chispelling?: string
  secucode: string
  secuabbr: string
  gilcode: string
  hscode: string
  /**
   * May be null, missing or the text "null"; isKnown treats these alike.
   */
  hsexchangecode?: string | null
  exchangecode?: string | number
  secucategoryone?: number
  secucategorytwo?: number
}

/**
 * A list stays as it is. Otherwise an empty or zero `platecode` gives way to `code`, so '' with
 * '12' gives 12, and a row with neither gives ''.
 */
function numberOf({ platecode, code }: PlateRow): PlateInfo['sectornum'] {
  if (Array.isArray(platecode)) return platecode
  const id = platecode || code
  return id ? Number(id) : ''
}

/** The block as the quote servers list it; the fixed table knows some that the row leaves out. */
function blockOf({ blockcode, hsmarket, platecode }: PlateRow): string | undefined {
  // A block code without its market gives '', which toPlateInfo then counts as not sortable.
  if (blockcode) return hsmarket ? `${blockcode}.${hsmarket}` : ''
  return Array.isArray(platecode) ? undefined : plateMarketById[platecode ?? '']
}

/**
 * Sorting needs the row's own `blockcode`: a block found in the fixed table fills the result's
 * `blockcode` but leaves `isAbleSort` false.
 */
export function toPlateInfo(row: PlateRow): PlateInfo {
  const blockcode = blockOf(row)
  const { parentplatecode: parent } = row
  return {
    category: row.category,
    sectornum: numberOf(row),
    prod_name: row.platename || row.name || '',
    prod_code: row.blockcode || '',
    display_prod_code: row.blockcode || '',
    finance_mic: row.hsmarket,
    chilspelling: row.chispelling,
    blockcode,
    isAbleSort: Number(row.crossmarket) === 1 && !!row.blockcode && !!blockcode,
    isHascomponents: Number(row.hascomponents) === 1,
    parentsectornum: parent === undefined || parent === '' || parent === 0 ? '' : Number(parent),
    platecode: row.platecode as PlateInfo['platecode'],
  }
}

const isKnown = (market: string | null | undefined): market is string =>
  !!market && market.toUpperCase() !== 'NULL'

/** A damaged row without one cannot be shown, and must not cost the whole list. */
export const hasCode = (row: Partial<SecurityRow> | null) =>
  !!(isKnown(row?.hsexchangecode) ? row.hscode : row?.secucode && row.gilcode)

/**
 * Expects a row that passed hasCode. With `hscode` '600000.XSHG' and market 'XSHG' the code is
 * '600000'. Without a market, `secucode` '600000' and `gilcode` '600000.SH' give the market 'SH',
 * and `gilcode` also stands in for `hscode`.
 */
export function toSecurityInfo(row: SecurityRow): SecurityInfo {
  const market = row.hsexchangecode
  const known = isKnown(market)
  const prod_code = known ? row.hscode.replace(`.${market}`, '') : row.secucode
  const finance_mic = known ? market : row.gilcode.replace(`${row.secucode}.`, '')
  const { secucategoryone, secucategorytwo } = row
  return {
    secuid: row.innercode,
    chilspelling: row.chispelling,
    prod_code,
    display_prod_code: formatProdCode({ prod_code, finance_mic }),
    gilcode: row.gilcode,
    hscode: known ? row.hscode : row.gilcode,
    finance_mic,
    exchangecode: row.exchangecode,
    secucategorycodei: secucategoryone,
    secucategorycodeii: secucategorytwo,
    secucategoryone,
    secucategorytwo,
    prod_name: row.secuabbr,
  }
}

export const toGilcodeMapping = (security: SecurityInfo): GilcodeMapping => ({
  gilcode: security.gilcode,
  hscode: security.hscode,
  prod_name: security.prod_name,
  secuMarket: security.exchangecode,
  secucategoryone: security.secucategoryone,
  secucategorytwo: security.secucategorytwo,
  secucategorycodei: security.secucategorycodei,
  secucategorycodeii: security.secucategorycodeii,
})

export interface ReportRow {
  secuabbr: string
  gilcode: string
  hssecumarket: string
  secucode: string
}

/**
 * The market is taken as the row gives it, without the fallback of toSecurityInfo.
 */
export const toIndexConstituent = (row: ReportRow): IndexConstituent => ({
  prod_name: row.secuabbr,
  gilcode: row.gilcode,
  finance_mic: row.hssecumarket,
  prod_code: row.secucode,
})

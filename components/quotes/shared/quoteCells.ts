import { handlePrecision } from '@/app_shell/utils/quoteFormats'
import { type FieldValue, NO_VALUE } from '@/contract/security'
import { zuf } from '@/app_shell/zuf'
import { snapshotFields } from '@/dictionaries/fields/snapshot'
import {
  type ColorClass,
  handleChineseUnit,
  handleColor,
  handleHandUnit,
  NO_TEXT,
} from '@/dictionaries/format/fields'
import { isBeforeTrade } from '@/dictionaries/format/quoteField'
import { checkDataValidity } from '@/dictionaries/format/validity'
import { findStockCategory, marketCodeOf } from '@/dictionaries/identity/category'
import { comparisonPrice } from '@/dictionaries/market/comparison'
import { formatTime } from '@/dictionaries/time/dates'
import { words } from '@/dictionaries/words'
import { isMoneyMarket } from './interbankQuotes'
import type { LiveRow } from './quoteWriter'

/** How the values of one security are written and coloured: the same for all cells of its row. */
export interface CellRules {
  finance_mic: string
  decimals: number
  /** Shares that count as one. */
  lot: number
  /** What prices are coloured against, rounded as they are. */
  base: number
  /** Nothing has been traded today, or trading is suspended. */
  isClosed: boolean
  /** There is no price to tell: of a rate or bond without a deal today, or of figures that are out of date. */
  hasNoPrice: boolean
}

const OPEN_END_FUND = 'OF'

/** No table tells of open-end funds. */
const ownDecimals: Partial<Record<string, number>> = { [OPEN_END_FUND]: 4 }

/** Markets whose quotes tell their own decimals. */
const currencyMarkets = new Set(['FXCFES', 'RDNQ', 'AUCFES'])

function decimalsOf(finance_mic: string, tickSize: unknown, marketDecimals = 2): number {
  if (currencyMarkets.has(finance_mic) && typeof tickSize === 'number') return tickSize
  return ownDecimals[finance_mic] ?? marketDecimals
}

/** Rows hold reshaped quotes: but for settlements, every market compares with the previous close. */
function baseOf(category: number, settlement: unknown, close: unknown, lastDeal: unknown) {
  const preclose_px = (close ?? lastDeal) as number
  const prev_settlement = settlement as number
  return comparisonPrice(category, { preclose_px, prev_settlement, business_final_px: preclose_px })
}

/** The rules of a row's security or, with a prefix, of the second one that it shows. */
export function cellRules(row: LiveRow, prefix = ''): CellRules {
  const read = (name: string) => row[prefix + name]
  const finance_mic = read('finance_mic') as string
  const trade_status = read('trade_status') as string | undefined
  const marketCode = marketCodeOf({ finance_mic, hq_type_code: read('hq_type_code') as string })
  const market = zuf.api.fin.cache.getMarketSummary(marketCode)
  const decimals = decimalsOf(finance_mic, read('tick_size'), market?.px_precision)
  const base = baseOf(
    findStockCategory(marketCode),
    read('prev_settlement'),
    read('preclose_px'),
    read('business_final_px'),
  )
  return {
    finance_mic,
    decimals,
    lot:
      finance_mic === 'MMCFES' && market
        ? Number(market.px_scale) / 10_000 || 1
        : Number(read('shares_per_hand')) || 1,
    base: Number(handlePrecision('last_px', base, decimals)),
    isClosed: isBeforeTrade({ finance_mic, trade_status }),
    hasNoPrice: !!read('is_outdated') || (isMoneyMarket(marketCode) && !read('data_timestamp')),
  }
}

/** Fields that say what a security is: they stand there whatever becomes of its trading. */
const descriptions = new Set(['prod_name', 'prod_code', 'contract_type', 'business_term'])

/** Trades before the opening. */
const early = new Set(['prev_last_px', 'prev_change_rate'])

/** What stands in place of ratios that mean nothing below 0. */
const negativeRatios: Partial<Record<string, string>> = {
  pe_rate: '亏损',
  ttm_pe_rate: '亏损',
  dyn_pb_rate: '负资产',
}

type Write = (value: FieldValue, rules: CellRules) => string

/** Quotes write a date as a number, the vendor's figures with dashes. */
const writeDate: Write = (value) =>
  value ? String(value).replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3') : NO_TEXT

/** Parts of an option's price. */
const writePart: Write = (value, { decimals }) => Number(value).toFixed(decimals)

/** Fields that are no plain figures. */
const writers: Partial<Record<string, Write>> = {
  speculation_degree: (value) => Number(value).toFixed(2),
  market_date: writeDate,
  end_trade_date: writeDate,
  expire_date: writeDate,
  time_value: writePart,
  inner_value: writePart,
  // 0 until there is a deal.
  data_timestamp: (value) =>
    Number(value) ? formatTime(value).replace(/^(..)(..).*/, '$1:$2') : NO_TEXT,
}

/** Fields that are counted, not priced: the decimals of prices mean nothing here. */
const counts = new Set(
  words(`
    current_amount business_count business_amount_am business_balance_am rating_org_num
    contract_month contract_unit remain_days
  `),
)

function hasText(field: string, value: unknown, { finance_mic, isClosed, hasNoPrice }: CellRules) {
  if (value === undefined || value === null || value === NO_VALUE) return false
  if (descriptions.has(field)) return true
  if (hasNoPrice || (isClosed && !early.has(field))) return false
  return checkDataValidity(field, value, { finance_mic })
}

/** How lists write a value: without the unit that their captions name. */
export function cellText(field: string, value: unknown, rules: CellRules): string {
  if (!hasText(field, value, rules)) return NO_TEXT
  const given = value as FieldValue
  const instead = negativeRatios[field]
  if (instead && Number(given) < 0) return instead
  const write = writers[field]
  if (write) return write(given, rules)
  const scaled = handleChineseUnit(field, handleHandUnit(field, given, rules.lot))
  const isWritten = typeof scaled !== 'number' || counts.has(field)
  return String(isWritten ? scaled : handlePrecision(field, scaled, rules.decimals))
}

/** The colour of a value as it is written, so that what reads alike is flat. */
export function cellColor(
  field: string,
  text: string,
  row: LiveRow,
  { finance_mic, base }: CellRules,
): ColorClass | undefined {
  // A fund has one price a day, which its change alone tells apart.
  if (finance_mic === OPEN_END_FUND && field === 'last_px')
    return handleColor('px_change_rate', row.px_change_rate as number)
  const isPrice = snapshotFields.get(field)?.base === 'preclose_px'
  return handleColor(field, text, isPrice ? { preclose_px: base } : row)
}

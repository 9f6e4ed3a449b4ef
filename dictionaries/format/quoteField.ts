import { type FieldValue, NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { snapshotFields } from '../fields/snapshot'
import { findStockCategory } from '../identity/category'
import { comparisonPrice, sharesPerLot } from '../market/comparison'
import { IsUSA } from '../market/keyTests'
import {
  type ColorClass,
  fixDecimals,
  handleChineseUnit,
  handleColor,
  handleHandUnit,
  handlePrecision,
  handleValueSuffix,
  isClearBeforeTrade,
  NO_TEXT,
} from './fields'
import { checkDataValidity, marketOf, type MarketRecord } from './validity'

type QuoteRecord = MarketRecord & Partial<SnapshotRecord>

export interface QuoteFieldOptions {
  /** The price decimals of the security's market. */
  precision?: number
  /** Unless given, futures have one share a lot and other securities what their record says. */
  sharesPerHand?: number
  /** What prices are coloured against, unless it is the security's own comparison price. */
  base?: FieldValue
  /** Figures keep all their digits instead of eight. */
  isUncut?: boolean
}

/** Ratios that mean nothing below 0, and what stands there instead. */
const negativeRatios: Readonly<Partial<Record<string, string>>> = {
  pe_rate: '亏损',
  ttm_pe_rate: '亏损',
  dyn_pb_rate: '负资产',
}

const closedStatus = new Set(['START', 'SUSP', 'STOPT'])

/** Whether the day's trading has not begun, or is suspended. US shares trade before the open too. */
export const isBeforeTrade = (record: QuoteRecord) =>
  closedStatus.has(record.trade_status ?? '') ||
  (record.trade_status === 'PRETR' && !IsUSA({ finance_mic: marketOf(record) }))

/** The type of a record may carry its market in front, or not; a fund's is the market alone. */
function categoryOf(record: QuoteRecord): number {
  const { hq_type_code: type = '' } = record
  const market = marketOf(record)
  const isWhole = type === market || type.startsWith(`${market}.`)
  return findStockCategory(isWhole || !type ? type || market : `${market}.${type}`)
}

/** How a screen writes one field of a quote. */
export function quoteFieldText(
  field: string,
  record: QuoteRecord,
  options: QuoteFieldOptions = {},
): string {
  const value = record[field] as FieldValue | undefined
  if (value === NO_VALUE || !checkDataValidity(field, value, record)) return NO_TEXT
  if (isClearBeforeTrade(field) && isBeforeTrade(record)) return NO_TEXT

  const instead = negativeRatios[field]
  if (instead && Number(value) < 0) return instead

  const isCountedInLots = snapshotFields.get(field)?.handUnit
  const lot = isCountedInLots && (options.sharesPerHand ?? sharesPerLot(categoryOf(record), record))
  const written = handleChineseUnit(field, lot ? handleHandUnit(field, value, lot) : value)
  if (typeof written !== 'number') return String(written)
  const write = options.isUncut ? fixDecimals : handlePrecision
  return String(handleValueSuffix(field, write(field, written, options.precision ?? 2)))
}

function colorOf(
  field: string,
  text: string,
  record: QuoteRecord,
  { base, precision = 2, isUncut }: QuoteFieldOptions,
): ColorClass | undefined {
  // A fund has one price a day, which its change alone tells apart.
  if (field === 'last_px' && marketOf(record) === 'OF' && text !== NO_TEXT) {
    return handleColor('px_change_rate', record.px_change_rate)
  }
  const compared = snapshotFields.get(field)?.base ?? ''
  if (!snapshotFields.has(compared)) return handleColor(field, text, record)
  const price =
    compared === 'preclose_px'
      ? (base ?? comparisonPrice(categoryOf(record), record))
      : (record[compared] as FieldValue | undefined)
  // Written the same way, so that what reads alike is flat.
  const written = (isUncut ? fixDecimals : handlePrecision)(field, price, precision)
  return handleColor(field, text, { [compared]: Number(written ?? NaN) })
}

/** The text of a field with its colour. */
export function quoteField(
  field: string,
  record: QuoteRecord,
  options: QuoteFieldOptions = {},
): { text: string; color: ColorClass | undefined } {
  const text = quoteFieldText(field, record, options)
  return { text, color: colorOf(field, text, record, options) }
}

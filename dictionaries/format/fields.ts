import { type FieldValue, NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { snapshotFields } from '../fields/snapshot'
import { changeChineseUnit, formatValueByPlaces, toFixed } from './numbers'

/** What the screens write where there is no value. */
export const NO_TEXT = '--'

/** Style classes; the skin and the rise colour setting decide what they look like. */
export type ColorClass = 'increase' | 'decrease' | 'flat' | 'number'

export const colorOfSign = (value: number): ColorClass =>
  value > 0 ? 'increase' : value < 0 ? 'decrease' : 'flat'

type Value = FieldValue | null | undefined

const numberOf = (value: unknown) => (typeof value === 'number' ? value : parseFloat(String(value)))

/** The value with the decimals and the suffix of its field; one of no known field stays as it is. */
export function formatValue<T extends Value>(field: string, value: T, precision?: number) {
  const info = snapshotFields.get(field)
  if (value == null || value === NO_TEXT || !info) return value
  const decimals = info.precision ?? precision
  return (
    (decimals === undefined ? value : toFixed(numberOf(value), decimals)) + (info.valueSuffix ?? '')
  )
}

/** The value with the decimals of its field, or else the given ones. */
export function fixDecimals<T extends Value>(field: string, value: T, precision?: number) {
  if (value == null || value === NO_TEXT) return value
  const decimals = snapshotFields.get(field)?.precision ?? precision
  return decimals === undefined ? value : toFixed(numberOf(value), decimals)
}

/** The value with its field's decimals, in at most eight digits. */
export const handlePrecision = <T extends Value>(field: string, value: T, precision?: number) =>
  value === NO_TEXT ? value : formatValueByPlaces(fixDecimals(field, value, precision))

export const handleValueSuffix = <T extends Value>(field: string, value: T) => {
  const suffix = snapshotFields.get(field)?.valueSuffix
  return suffix ? `${value}${suffix}` : value
}

/** Turns a count of shares into lots. */
export const handleHandUnit = <T extends Value>(field: string, value: T, sharesPerHand: number) =>
  value != null && snapshotFields.get(field)?.handUnit
    ? Math.round(Number(value) / sharesPerHand)
    : value

export const handleChineseUnit = <T extends Value>(field: string, value: T) =>
  value != null && snapshotFields.get(field)?.useChineseUnit ? changeChineseUnit(value) : value

export const isClearBeforeTrade = (field: string) =>
  snapshotFields.get(field)?.clearBeforeTrade ?? false

/** What the field's value is compared with: another field of the record, or a number. */
export function getBaseValue(field: string, record: Partial<SnapshotRecord>): unknown {
  const base = snapshotFields.get(field)?.base || '0'
  return snapshotFields.has(base) ? record[base] : base
}

/** The colour class of a field's value, which may be written already: "1.23万" counts as 1.23. */
export function handleColor(
  field: string,
  value: Value,
  record: Partial<SnapshotRecord> = {},
): ColorClass | undefined {
  if (value == null || value === NO_TEXT || value === NO_VALUE) return undefined
  switch (snapshotFields.get(field)?.valueBrushType) {
    case '1':
      return compare(value, getBaseValue(field, record))
    case '2':
      return 'increase'
    case '3':
      return 'decrease'
    case '4':
      return 'flat'
    case '5':
      return 'number'
    default:
      return undefined
  }
}

function compare(value: FieldValue, base: unknown): ColorClass | undefined {
  if (base === NO_VALUE) return undefined
  const difference = numberOf(value) - numberOf(base)
  if (difference > 0) return 'increase'
  if (difference < 0) return 'decrease'
  return difference === 0 ? 'flat' : undefined
}

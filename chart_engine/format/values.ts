/*
 * Turns numbers into short texts with a unit of magnitude, Chinese or English. The size of a value
 * picks the first row of a unit table whose bound lies above it, and the value is divided by that
 * row's divisor. The other two formatters decide on unit or decimals first and leave the usual
 * case to FormatValueString.
 */
import { toFixed } from '@/dictionaries/format/numbers'
import { ChartLanguage } from '../constants/languages'

interface Unit {
  below: number
  divisor: number
  name: string
}

/**
 * Rows must ascend, as the first match wins; the bound of Infinity makes sure that a finite value
 * finds one.
 */
const ENGLISH: Unit[] = [
  { below: 1e4, divisor: 1, name: '' },
  { below: 1e6, divisor: 1e3, name: 'K' },
  { below: 1e9, divisor: 1e6, name: 'M' },
  { below: 1e12, divisor: 1e9, name: 'B' },
  { below: Infinity, divisor: 1e12, name: 'T' },
]

const CHINESE: Unit[] = [
  { below: 1e4, divisor: 1, name: '' },
  { below: 1e8, divisor: 1e4, name: '万' },
  { below: 1e12, divisor: 1e8, name: '亿' },
  { below: Infinity, divisor: 1e12, name: '万亿' },
]

/** A value below this counts as 0. */
const NOTHING = 1e-11

/**
 * 0 is falsy but a real value, so it is let through first; '', NaN, false and infinite values are
 * missing.
 */
const isMissing = (value: unknown) =>
  value !== 0 && (!value || typeof value === 'object' || !Number.isFinite(Number(value)))

/** A value with its unit of magnitude, "--" for a missing one. */
export function FormatValueString(
  value: number | string | null | undefined | false,
  decimals: number,
  language: number = ChartLanguage.CN,
): string {
  if (isMissing(value)) return '--'
  const number = Number(value)
  const size = Math.abs(number)
  if (size < NOTHING) return (0).toFixed(decimals)

  const english = language === ChartLanguage.EN
  const unit = (english ? ENGLISH : CHINESE).find(({ below }) => size < below)!
  if (unit.divisor === 1) return toFixed(number, decimals)
  if (english) return (number / unit.divisor).toFixed(decimals) + unit.name
  // With a Chinese unit, `decimals` only rounds the undivided number, and two decimals are written
  // regardless: 123456 gives 12.35万.
  return (Number(number.toFixed(decimals)) / unit.divisor).toFixed(2) + unit.name
}

/** Writes a value beside others that would all read "1.05万" in whole numbers of a smaller unit. */
export function FormatValueWithin(
  range: number,
  value: number,
  decimals: number,
  language: number = ChartLanguage.CN,
): string {
  const units = language === ChartLanguage.EN ? ENGLISH : CHINESE
  const usual = units.findIndex(({ below }) => Math.abs(value) < below)
  // The largest unit, up to the usual one, whose fifth fits into the range. For 10,500 in a range
  // of 1,000, 万 would need 2,000, so it reads 10500.
  const unit = units.findLast(
    ({ divisor }, index) => index <= usual && (divisor === 1 || range >= divisor / 5),
  )!
  return unit === units[usual]
    ? FormatValueString(value, decimals, language)
    : (value / unit.divisor).toFixed(0) + unit.name
}

/** A volume: whole numbers carry decimals only with a unit. */
export function FromatIntegerString(
  value: number | null | undefined,
  decimals: number,
  language: number = ChartLanguage.CN,
): string {
  const whole = typeof value === 'number' && Math.abs(value) < 1e4 && Number.isInteger(value)
  return FormatValueString(value, whole ? 0 : decimals, language)
}

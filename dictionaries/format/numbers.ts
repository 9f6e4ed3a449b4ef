import type { FieldValue } from '@/contract/security'

/** Rounds with halves upward, also below zero, and forgives the last bit: 1.005 gives 1.01. */
export function handleDataPrecision(value: number, decimals: number): number {
  const factor = 10 ** decimals
  const scaled = value * factor
  return Math.round(scaled + Math.abs(scaled) * 2 * Number.EPSILON) / factor
}

export const formatNumberByPrecision = (value: number, decimals: number) =>
  handleDataPrecision(value, decimals).toFixed(decimals)

/** A fall too small to be written is no fall: "0.00", not "-0.00". */
export function toFixed(value: number, decimals: number) {
  const text = value.toFixed(decimals)
  return value < 0 && Number(text) === 0 ? text.slice(1) : text
}

/** What can be divided by: 1 in place of 0. */
export const safeDivisor = (value: number) => (value === 0 ? 1 : value)

/** Drops the noise of binary fractions, as in 0.30000000000000004. */
export const handleFloatingNumber = <T>(value: T) =>
  typeof value === 'number' ? Number(value.toFixed(12)) : value

const TEN_THOUSAND = 1e4
const HUNDRED_MILLION = 1e8

/** Writes large values in 万 and 亿 with about four digits; smaller ones come back as they are. */
export function changeChineseUnit<T extends FieldValue>(value: T): T | string {
  const whole = Math.trunc(Number(value))
  const size = Math.abs(whole)
  if (!(size >= TEN_THOUSAND)) return value
  const isLarge = size >= HUNDRED_MILLION
  const scaled = whole / (isLarge ? HUNDRED_MILLION : TEN_THOUSAND)
  const scaledSize = Math.abs(scaled)
  const decimals = scaledSize < 100 ? 2 : scaledSize < 1000 ? 1 : 0
  return formatNumberByPrecision(scaled, decimals) + (isLarge ? '亿' : '万')
}

/** Cuts a number to so many digits before and after the point together; whole digits all stay. */
export function formatValueByPlaces<T>(value: T, places = 8): T | string {
  if (!value && value !== 0) return value
  const written = String(value)
  const text = written.includes('e-') ? Number(value).toFixed(places) : written
  const [whole = '', fraction] = text.split('.')
  const digits = String(Math.abs(Number(whole))).length
  return digits < places && fraction ? `${whole}.${fraction.slice(0, places - digits)}` : whole
}

const numeral = '零一二三四五六七八九'
const numeralUnits = [
  '',
  '十',
  '百',
  '千',
  '万',
  '十',
  '百',
  '千',
  '亿',
  '十',
  '百',
  '千',
  '万',
  '十',
  '百',
  '千',
  '亿',
]

/** How written numerals drop their zeros and units, in this order. */
const numeralRules: readonly [RegExp, string][] = [
  [/零[千百十]/g, '零'],
  [/十零/g, '十'],
  [/零+/g, '零'],
  [/零亿/g, '亿'],
  [/零万/g, '万'],
  [/亿万/g, '亿'],
  [/零+$/g, ''],
  [/^一十/g, '十'],
]

/** 110 → 一百一十. Anything but a positive whole number comes back as it is. */
export function toChinesNum<T>(value: T): T | string {
  if (typeof value !== 'number' || !Number.isInteger(value) || value <= 0) return value
  const digits = [...String(value)]
  const written = digits.map(
    (digit, i) => numeral[Number(digit)]! + (numeralUnits[digits.length - 1 - i] ?? ''),
  )
  return numeralRules.reduce((text, [from, to]) => text.replace(from, to), written.join(''))
}

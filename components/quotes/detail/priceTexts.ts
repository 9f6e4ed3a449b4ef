import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { colorOfSign, NO_TEXT, type ColorClass } from '@/dictionaries/format/fields'
import { formatNumberByPrecision, formatValueByPlaces } from '@/dictionaries/format/numbers'
import { Category, isFx } from '@/dictionaries/market/productClasses'
import { isFigure, percentOf } from '@/dictionaries/market/values'
import { movement, pointsOf } from './fx/points'
import { categoryOf, priceDecimals } from './security'

/** How the lists of deals write their numbers. What is no figure reads "--". */

export interface Written {
  text: string
  color?: ColorClass
}

const isKnown = (value: unknown): value is number => isFigure(value) && Number.isFinite(value)

/** The deals of interbank currencies are listed with four decimals at most. */
export function dealDecimals(security: StockCodeKey, quote?: Partial<SnapshotRecord>): number {
  const category = categoryOf(security)
  const decimals = priceDecimals(security, quote)
  return isFx(category) && category !== Category.GlobalFx ? Math.min(decimals, 4) : decimals
}

export const numberText = (value: unknown, decimals: number) =>
  isKnown(value) ? formatValueByPlaces(formatNumberByPrecision(value, decimals)) : NO_TEXT

/** Coloured as both prices are written. */
export function priceAgainst(price: unknown, base: unknown, decimals: number): Written {
  const text = numberText(price, decimals)
  return { text, color: colorOfSign(Number(text) - Number(numberText(base, decimals))) }
}

/** A change, coloured by its sign. */
export const moved = (change: unknown, decimals: number) => priceAgainst(change, 0, decimals)

export function signed(change: unknown, decimals: number): Written {
  const { text, color } = moved(change, decimals)
  return { text: color === 'increase' ? `+${text}` : text, color }
}

export const changeOf = (price: unknown, base: unknown) =>
  isKnown(price) && isKnown(base) ? price - base : NaN

/** Per cent. */
export const rateOf = (price: unknown, base: unknown) =>
  signed(percentOf(changeOf(price, base), Number(base)), 2)

export const basisPoints = (rate: unknown, base: unknown) => signed(100 * changeOf(rate, base), 2)

/** A fifth decimal is a tenth of one. */
export function pipsOf(price: unknown, base: unknown, decimals: number): Written {
  const pips =
    isKnown(price) && isKnown(base) && movement(price, base, decimals, pointsOf(decimals))
  return moved(pips, Math.max(0, decimals - 4))
}

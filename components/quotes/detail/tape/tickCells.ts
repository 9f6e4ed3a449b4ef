import { NO_VALUE, type SnapshotRecord, type StockCodeKey } from '@/contract/security'
import type { IconName } from '@/components/common/icons/symbols'
import { type ColorClass, handleColor, NO_TEXT } from '@/dictionaries/format/fields'
import { changeChineseUnit } from '@/dictionaries/format/numbers'
import { isIndex } from '@/dictionaries/identity/securities'
import { sharesPerLot } from '@/dictionaries/market/comparison'
import { Category, isFx, isFxOrGold } from '@/dictionaries/market/productClasses'
import { IsCustomIndex } from '@/dictionaries/market/recordTests'
import { movement, pointsOf } from '../fx/points'
import { basePrice, categoryOf, priceDecimals } from '../security'
import type { Tick } from './ticks'

export interface TickCell {
  text: string | number
  color?: ColorClass
  /** Which side a trade took; null keeps the place of the mark empty. */
  mark?: IconName | null
}

interface Context {
  security: StockCodeKey
  category: number
  quote: Partial<SnapshotRecord>
  decimals: number
  base: number
}

type Column = (tick: Tick, context: Context) => TickCell

const price: Column = ({ price: value }, { decimals, base }) => {
  const text = value.toFixed(decimals)
  return { text, color: handleColor('last_px', text, { preclose_px: base }) }
}

const turnover: Column = ({ balance }) => ({ text: changeChineseUnit(balance), color: 'number' })

/** Indices of interbank bonds have their turnover in the place of the volume. */
const bondIndexTurnover: Column = ({ volume }) => ({
  text: changeChineseUnit(volume),
  color: 'number',
})

export const sides: Partial<Record<number, Omit<TickCell, 'text'>>> = {
  0: { color: 'decrease', mark: 'sortDown' },
  1: { color: 'increase', mark: 'sortUp' },
}

const lots: Column = ({ volume, direction }, { category, quote }) => ({
  text: changeChineseUnit(Math.round(volume / sharesPerLot(category, quote))),
  ...(sides[direction] ?? { mark: null }),
})

/** Indices of futures count no volume, whatever their history tells. */
const noLots: Column = (tick, context) => lots({ ...tick, volume: 0 }, context)

const trades: Column = ({ count }) => ({ text: count })

/** Whether a change is counted in points: not of what is quoted in them already, nor of gold. */
export const movesByPoints = (security: StockCodeKey) =>
  isFx(categoryOf(security)) &&
  categoryOf(security) !== Category.FxSwap &&
  security.hq_type_code !== 'FWRC'

const change: Column = ({ price: value }, { security, quote, decimals }) => {
  const base = quote.business_final_px as number | undefined
  if (!base || base === NO_VALUE) return { text: NO_TEXT }
  const inPoints = movesByPoints(security)
  const moved = movement(value, base, decimals, inPoints ? pointsOf(decimals) : 1)
  // Points are what the fourth decimal counts; a finer price has some behind it.
  const text = moved.toFixed(inPoints ? Math.max(0, decimals - 4) : decimals)
  return { text, color: handleColor('px_change', moved) }
}

/** What stands behind the time; the first row that fits decides. */
const columns: readonly { of: (context: Context) => boolean; show: readonly Column[] }[] = [
  { of: ({ category }) => isFxOrGold(category), show: [price, change] },
  { of: ({ category }) => category === Category.BondIndex, show: [price, bondIndexTurnover] },
  { of: ({ security }) => isIndex(security) || IsCustomIndex(security), show: [price, turnover] },
  { of: ({ category }) => category === Category.CffexFuturesIndex, show: [price, noLots] },
  // Only this market says how many trades a row is made of.
  { of: ({ category }) => category === Category.ShenzhenShare, show: [price, lots, trades] },
  { of: () => true, show: [price, lots] },
]

/** How the ticks of a security are written beside its last quote. */
export function tickCells(security: StockCodeKey, quote: Partial<SnapshotRecord> = {}) {
  const category = categoryOf(security)
  const context: Context = {
    security,
    category,
    quote,
    decimals: priceDecimals(security, quote),
    base: basePrice(category, quote),
  }
  const { show } = columns.find(({ of }) => of(context))!
  return (tick: Tick): TickCell[] => show.map((column) => column(tick, context))
}

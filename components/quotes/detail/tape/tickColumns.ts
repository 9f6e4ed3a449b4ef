import type { CSSProperties } from 'vue'
import type { StockCodeKey } from '@/contract/security'
import { type ColorClass, handleColor, NO_TEXT } from '@/dictionaries/format/fields'
import { priceDecimals } from '../security'
import { clockText } from '../times'

/** How a column is coloured. `ByBase` compares with the first series' previous close. */
export const Brush = { ByBase: 1, Rise: 2, Fall: 3, Flat: 4, Number: 5 } as const
export type Brush = (typeof Brush)[keyof typeof Brush]

export interface BusinessTypeTickColumn {
  name: string
  /** The style of the caption and of the cells. */
  style: CSSProperties
  format: (value: number) => string
  brushType?: Brush
}

export interface BusinessTypeTickConfig {
  /** Without one there is no title bar. */
  title?: string
  /** The time, the first series and the second one. */
  header: readonly [BusinessTypeTickColumn, BusinessTypeTickColumn, BusinessTypeTickColumn]
  /** An exchange's bonds have no such series: they show price and turnover. */
  businessType: readonly [first: number, second: number]
  logName?: string
}

export const timeColumn: BusinessTypeTickColumn = {
  name: '时间',
  style: { flex: 0.5, minWidth: 'max-content', textAlign: 'left' },
  format: clockText,
}

/** Prices or yields, with the decimals of the security's market. */
export const priceColumn = (
  name: string,
  security: StockCodeKey,
  brushType?: Brush,
): BusinessTypeTickColumn => ({
  name,
  style: { flex: 1, textAlign: 'right' },
  format: (value) => value.toFixed(priceDecimals(security)),
  brushType,
})

const fixedColors: Partial<Record<Brush, ColorClass>> = {
  2: 'increase',
  3: 'decrease',
  4: 'flat',
  5: 'number',
}

export function cellOf(
  { format, brushType }: BusinessTypeTickColumn,
  value?: number,
  base?: number,
): { text: string; color?: ColorClass } {
  if (value === undefined) return { text: NO_TEXT }
  const color =
    brushType === Brush.ByBase
      ? handleColor('last_px', value, { preclose_px: base })
      : brushType && fixedColors[brushType]
  return { text: format(value), color }
}

const NARROWEST_BLOCK = 220
const MOST_BLOCKS = 3

/** How many blocks of rows stand side by side in so many px. */
export const blocksIn = (width: number) =>
  Math.max(1, Math.min(Math.floor(width / NARROWEST_BLOCK), MOST_BLOCKS))

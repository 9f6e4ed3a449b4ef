import type { SpreadPoint } from '@/chart_engine'
import { isFigure } from '@/dictionaries/market/values'
import { Calculation } from '@/dictionaries/series/spread'
import { formatNumberTime } from '@/dictionaries/time/dates'
import { priceTypeName, type Side, type SpreadConfig } from './config'

export const signOf = ({ calculateType }: SpreadConfig) =>
  calculateType === Calculation.Difference ? '-' : '/'

const formats = new Map<string, Intl.NumberFormat>()

/** "--" for what is no number. What rounds to zero has no sign. */
export function figureText(value: number | undefined, decimals: number, useGrouping = false) {
  if (!isFigure(value)) return '--'
  const key = `${decimals} ${useGrouping}`
  const digits = { minimumFractionDigits: decimals, maximumFractionDigits: decimals }
  if (!formats.has(key))
    formats.set(
      key,
      new Intl.NumberFormat('en', { ...digits, useGrouping, signDisplay: 'negative' }),
    )
  return formats.get(key)!.format(value)
}

/** The class of a value above or below the even one. */
export function brushOf(value: number | undefined, even: number) {
  if (!isFigure(value) || value === even) return undefined
  return value > even ? 'increase' : 'decrease'
}

/** The text of YYYYMMDD or YYYYMMDDHHMM. */
export const timeText = (time: number) =>
  formatNumberTime(Number(time), String(time).length === 12 ? 'yyyy-MM-dd hh:mm' : 'yyyy-MM-dd')!

/** The formula, the captions, then a row for each point. */
export function sheetOf(config: SpreadConfig, points: readonly SpreadPoint[]) {
  const term = (side: Side) => {
    const price = `${config[`${side}ProdCode`]} ${priceTypeName(config[`${side}PriceType`])}`
    return `(${price}*${config[`${side}W`]}+${config[`${side}C`]})`
  }
  return [
    [term('multi') + signOf(config) + term('short')],
    ['时间', '价差', `${config.multiProdName}价格`, `${config.shortProdName}价格`],
    ...points.map(({ Date, priceStr, Data1, Data2 }) => [timeText(Date), priceStr, Data1, Data2]),
  ]
}

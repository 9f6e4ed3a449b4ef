import { type PlotOption, tipStyle } from '@/components/common/plot/barsAndPies'
import { NO_TEXT } from '@/dictionaries/format/fields'
import { handleDataPrecision } from '@/dictionaries/format/numbers'
import { formatNumberTime } from '@/dictionaries/time/dates'

/** The prices between which a part of all chips lies. */
export interface ChipBand {
  chip_ratio: number
  chip_concentration: number
  down_px: number
  up_px: number
}

/** At which prices a share's holders bought, as of one bar. */
export interface StockChipRecord {
  date: number
  /** HHMM; 0 of a whole day. */
  min_time?: number
  price_vol_grp?: { hq_px: number; business_amount: number }[]
  chip_grp?: ChipBand[]
  average_cost?: number
  /** In per cent. */
  profit_ratio?: number
}

/** The bar under the chart's cursor. */
export interface CursorBar {
  date: number
  /** HHMM; only of minute bars. */
  time?: number
  close: number
  decimals: number
}

export interface Chips {
  record: StockChipRecord
  bar: CursorBar
}

export const chipColors = {
  trapped: '--chips-holdup-bg-color',
  cost: '--chips-flat-bg-color',
  profitable: '--chips-profit-bg-color',
}

const ROWS = 100

export interface ChipRow {
  /** The row's upper edge. */
  label: string
  /** The row's part of all chips, also of those beyond the rows. */
  share: number
  color: string
}

/** The prices that a chart shows, in the adjustment of its bars. */
export interface PriceRange {
  min?: number
  max?: number
  /** Brings a price of today, as those of chips are, to that adjustment. */
  adjust?: (price: number) => number
}

/** The chips in even rows over a range of prices, the lowest first. */
export function chipRows({ record, bar }: Chips, range: PriceRange = {}): ChipRow[] {
  const { min = 0, max = 0, adjust = (price) => price } = range
  if (!(max > min)) return []
  const step = (max - min) / ROWS
  // The little more keeps a price on an edge out of the row below.
  const rowOf = (price: number) => Math.floor((adjust(price) - min) / step + 1e-9)
  const amounts = new Float64Array(ROWS)
  let all = 0
  for (const { hq_px, business_amount } of record.price_vol_grp ?? []) {
    // One damaged amount would spoil the sum, and with it every row.
    if (!Number.isFinite(business_amount)) continue
    const row = rowOf(handleDataPrecision(hq_px, bar.decimals))
    if (row >= 0 && row < ROWS) amounts[row]! += business_amount
    all += business_amount
  }
  const costRow = record.average_cost ? rowOf(record.average_cost) : -1
  return Array.from(amounts, (amount, row) => {
    const label = (min + (row + 1) * step).toFixed(bar.decimals)
    const side = Number(label) > bar.close ? chipColors.trapped : chipColors.profitable
    return { label, share: amount / (all || 1), color: row === costRow ? chipColors.cost : side }
  })
}

export const histogramOption =
  (rows: readonly ChipRow[], isFlipped = false): PlotOption =>
  (color) => ({
    grid: { left: 0, right: 0, top: 0, bottom: 0, outerBoundsMode: 'none' },
    xAxis: { type: 'value', show: false, max: 'dataMax' },
    yAxis: {
      type: 'category',
      show: false,
      inverse: isFlipped,
      data: rows.map(({ label }) => label),
    },
    tooltip: {
      ...tipStyle(color),
      trigger: 'axis',
      axisPointer: { type: 'shadow' },
      formatter([{ dataIndex }]: [{ dataIndex: number }]) {
        const { label, share } = rows[dataIndex]!
        return `${label}: ${(share * 100).toFixed(2)}%`
      },
    },
    series: {
      type: 'bar',
      silent: true,
      barMinWidth: 1,
      barCategoryGap: '50%',
      data: rows.map((row) => ({ value: row.share, itemStyle: { color: color(row.color) } })),
    },
  })

/** A record's figures, written. Nobody in profit is a figure too. */
export function chipTexts({ record, bar }: Chips) {
  const { date, min_time, profit_ratio: profit, average_cost: cost } = record
  const time = min_time
    ? formatNumberTime(date * 10_000 + min_time, 'yyyy-MM-dd hh:mm')
    : formatNumberTime(date, 'yyyy-MM-dd')
  return {
    time: (date && time) || NO_TEXT,
    trapped: profit == null ? NO_TEXT : `${(100 - profit).toFixed(2)}%`,
    profitable: profit == null ? NO_TEXT : `${profit.toFixed(2)}%`,
    cost: cost ? cost.toFixed(bar.decimals) : NO_TEXT,
  }
}

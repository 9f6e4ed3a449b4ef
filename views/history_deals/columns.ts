/*
 * Turns bars into the texts of a table and the values of a file. A column pairs a caption with a
 * function that writes one bar; `cellOf` and `sheetOf` first pick the bar of the column's series
 * from the row, then hand it to the column with the `Format`. Outside the columns of funds,
 * changes count from `bar.base`, which has to be set beforehand.
 */
import { chinese } from '@/app_shell/texts/chinese'
import {
  basisPoints,
  changeOf,
  numberText,
  pipsOf,
  priceAgainst,
  rateOf,
  signed,
  type Written,
} from '@/components/quotes/detail/priceTexts'
import { NO_TEXT } from '@/dictionaries/format/fields'
import { changeChineseUnit } from '@/dictionaries/format/numbers'
import { isFigure, percentOf } from '@/dictionaries/market/values'
import { formatNumberTime } from '@/dictionaries/time/dates'
import { type Bar, type BarRow, dateOf } from './bars'

/** What the bars of a security are written with. */
export interface Format {
  decimals: number
  /** Shares of a lot. */
  lot: number
  /**
   * Decides how the time is written, and empties the columns marked `isOfDays`.
   */
  isByMinutes: boolean
}

export interface BarColumn {
  caption: string
  /** The series that is shown, where there are two. */
  series?: number
  cell(bar: Bar, format: Format): Written
  /** What a file holds, where that is not the screen's text. */
  plain?(bar: Bar, format: Format): string | number
  /** The column says nothing of minutes. */
  isOfDays?: true
}

export const captions = chinese.historyDealRecords

function timeText(bar: Bar, { isByMinutes }: Format) {
  if (isByMinutes) return formatNumberTime(bar.time, 'yyyy-MM-dd hh:mm')!.replace(' ', ',')
  const date = formatNumberTime(dateOf(bar), 'yyyy-MM-dd')!
  // A date without a time is parsed as UTC, so the weekday is read in UTC too; the local day could
  // be one off.
  return `${date},${'日一二三四五六'[new Date(date).getUTCDay()]}`
}

/**
 * `barFor` knows this column by identity: a copy of it would be treated as a column of the first
 * series.
 */
export const time: BarColumn = {
  caption: captions.dateTime,
  cell: (bar, format) => ({ text: timeText(bar, format) }),
}

type Price = 'open' | 'high' | 'low' | 'close'

export const price = (field: Price, caption: string = captions[`${field}_px`]): BarColumn => ({
  caption,
  cell: (bar, { decimals }) => priceAgainst(bar[field], bar.base, decimals),
})

/** With `name`, "开盘买价" and so on. */
export const prices = (name = '', fields: readonly Price[] = ['open', 'high', 'low', 'close']) =>
  fields.map((field) => price(field, captions[`${field}_px`] + name))

export const change: BarColumn = {
  caption: captions.px_change,
  cell: ({ close, base }, { decimals }) => signed(changeOf(close, base), decimals),
}

export const rate: BarColumn = {
  caption: captions.px_change_rate,
  cell: ({ close, base }) => rateOf(close, base),
}

/** A bond that had no price before changes from its opening. */
export const orFromOpen = (column: BarColumn): BarColumn => ({
  ...column,
  // Hands on a copy, so the bar itself keeps its missing base for other columns.
  cell: (bar, format) => column.cell(isFigure(bar.base) ? bar : { ...bar, base: bar.open }, format),
})

/**
 * A rate that goes from 10 to 11 reads +100.00.
 */
export const points: BarColumn = {
  caption: captions.px_change_BP,
  cell: ({ close, base }) => basisPoints(close, base),
}

export const pips: BarColumn = {
  caption: '涨跌PIP',
  cell: ({ close, base }, { decimals }) => pipsOf(close, base, decimals),
}

export const amplitude: BarColumn = {
  caption: captions.amplitude,
  // High 12 and low 8 over a base of 10 give 4 / 10, written 40.00.
  cell: ({ high, low, base }) => ({
    text: numberText(isFigure(base) && percentOf(changeOf(high, low), base), 2),
  }),
}

function amount(
  caption: string,
  read: (bar: Bar, format: Format) => number | undefined,
): BarColumn {
  // A file gets the bare number, as 12300, where the screen shortens it to 1.23万; a missing one
  // becomes `NO_TEXT` in both.
  const plain = (bar: Bar, format: Format) => read(bar, format) ?? NO_TEXT
  return {
    caption,
    plain,
    cell: (bar, format) => ({
      text: String(changeChineseUnit(plain(bar, format))),
      color: 'number',
    }),
  }
}

export const balance = amount(captions.business_balance, (bar) =>
  isFigure(bar.balance) ? bar.balance : undefined,
)

export const lots = amount(captions.business_amount, ({ volume }, { lot }) =>
  isFigure(volume) ? Math.round(volume / lot) : undefined,
)

export const turnover: BarColumn = {
  caption: captions.turnover_ratio,
  isOfDays: true,
  // A ratio of 0 is written like a missing one.
  cell: (bar) => ({ text: numberText(bar.turnover || undefined, 2) }),
}

export const netValueColumns: readonly BarColumn[] = [
  price('close', captions.net_value),
  {
    caption: captions.px_change,
    // Takes the change that the fund reports, not the difference from `bar.base`.
    cell: (bar) => signed(bar.change, 4),
    plain: (bar) => numberText(bar.change, 4),
  },
  {
    caption: captions.px_change_rate,
    cell: (bar) => signed(bar.rate, 2),
    // The percent sign goes only behind a rate other than 0, so neither 0 nor a missing rate bears
    // one.
    plain: (bar) => numberText(bar.rate, 2) + (bar.rate ? '%' : ''),
  },
]

const nothing: Written = { text: '' }
/**
 * The column itself stays in place with an empty caption and empty cells, so positions are the
 * same for days and minutes.
 */
const isBlank = ({ isOfDays }: BarColumn, { isByMinutes }: Format) => isOfDays && isByMinutes

/** A series without a bar at a time leaves its cells empty. */
function barFor(column: BarColumn, row: BarRow, format: Format) {
  // Either series may lack a bar at this time, so the first bar there is tells it.
  if (column === time) return row.find(Boolean)
  return isBlank(column, format) ? undefined : row[column.series ?? 0]
}

export const captionOf = (column: BarColumn, format: Format) =>
  isBlank(column, format) ? '' : column.caption

export function cellOf(column: BarColumn, row: BarRow, format: Format): Written {
  const bar = barFor(column, row, format)
  return bar ? column.cell(bar, format) : nothing
}

/** The captions, and below them the rows as a file holds them. */
export const sheetOf = (columns: readonly BarColumn[], rows: readonly BarRow[], format: Format) => [
  columns.map((column) => captionOf(column, format)),
  ...rows.map((row) =>
    columns.map((column) => {
      const bar = barFor(column, row, format)
      // `??` lets a 0 from `plain` through; only a column without `plain` falls back to the
      // screen's text.
      return bar ? (column.plain?.(bar, format) ?? column.cell(bar, format).text) : ''
    }),
  ),
]

import { percentOf } from '@/dictionaries/market/values'
import { isMissing } from '@/dictionaries/series/bars'
import { FormatRangeDateText } from '@/dictionaries/time/ranges'
import type { ExportColumn } from './exportColumns'
import type { ExportRow } from './exportRows'

type Cell = number | string

/** What is missing is not a number, and so is all that follows from it. */
const figure = (value: number | null | undefined) =>
  value == null || isMissing(value) ? NaN : value

type Field = Exclude<keyof ExportRow, 'time'>
type Read = (row: ExportRow) => number

const field =
  (name: Field): Read =>
  (row) =>
    figure(row[name])
/** No price has more decimals; what stands behind them is the noise of binary fractions. */
const PRICE_DECIMALS = 8
const difference = (one: ExportRow[Field], other: ExportRow[Field]) =>
  Number((figure(one) - figure(other)).toFixed(PRICE_DECIMALS))
const change: Read = ({ close, yclose }) => difference(close, yclose)
const perCent = (part: number, { yclose }: ExportRow) => percentOf(part, figure(yclose))

const readers: Readonly<Partial<Record<string, Read>>> = {
  Open: field('open'),
  High: field('high'),
  Low: field('low'),
  Close: field('close'),
  Settlement: field('settlement'),
  Vol: field('vol'),
  Amount: field('amount'),
  Position: field('position'),
  Exchange: ({ turnover_ratio }) => figure(turnover_ratio) / 100,
  PxChange: (row) => row.px_change ?? change(row),
  Increase: (row) => row.increase ?? perCent(change(row), row),
  Amplitude: (row) => perCent(difference(row.high, row.low), row),
  ChangeBP: (row) => Number((100 * change(row)).toFixed(4)),
  trendPrice: field('close'),
  AvPrice: field('average'),
  trendVol: field('vol'),
  trendAmount: field('amount'),
  dealPrice: field('dealPrice'),
  buyPrice: field('buyPrice'),
  sellPrice: field('sellPrice'),
  middlePrice: field('middlePrice'),
}

/** The digits that a number keeps exactly; further ones come from computing with it. */
const EXACT_DIGITS = 15

const dateText = ({ date }: ExportRow) => FormatRangeDateText(date, '/')
const clockText = ({ time = '' }: ExportRow) =>
  time && time.padStart(time.length > 4 ? 6 : 4, '0').replace(/\d\d(?=\d)/g, '$&:')

/** The first columns, by their headers. */
const times = {
  clock: { 时间: clockText },
  together: { 时间: (row: ExportRow) => `${dateText(row)} ${clockText(row)}`.trim() },
  apart: { 日期: dateText, 时间: clockText },
}

export interface TableLayout {
  /** The clock alone, or with the date. */
  time: keyof typeof times
  columns: readonly ExportColumn[]
  /** Yields change by basis points. */
  isYield?: boolean
}

/** The headers, then the rows of a chart from its right end to its left; one by one, since a month has many ticks. */
export function* formatToolbarExportTable(
  rows: readonly ExportRow[],
  { time, columns, isYield }: TableLayout,
): Generator<Cell[]> {
  const values = columns.map(({ key }) => (row: ExportRow): Cell => {
    const value =
      (readers[key] ?? field(key as Field))(row) * (isYield && key === 'PxChange' ? 100 : 1)
    return Number.isFinite(value) ? Number(value.toPrecision(EXACT_DIGITS)) : ''
  })
  const cells = [...Object.values(times[time]), ...values]
  // Further rows may come meanwhile.
  const newestFirst = rows.toReversed()
  yield [...Object.keys(times[time]), ...columns.map(({ label }) => label)]
  for (const row of newestFirst) yield cells.map((cellOf) => cellOf(row))
}

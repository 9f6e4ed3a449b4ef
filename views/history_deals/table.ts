/*
 * Turns the rows of a history into what the quote table draws: a header that is built at once, and
 * a function that writes a single cell when asked for it. formatOf settles the decimals, the lot
 * and whether the bars are of minutes, and tableOf uses that format for captions and cells alike.
 * Column 0 is the time, and the columns of the kind follow it.
 */
import type { QuoteTableColumn, QuoteTableData } from '@/components/common/table/quoteTable'
import { categoryOf, priceDecimals } from '@/components/quotes/detail/security'
import type { SnapshotRecord } from '@/contract/security'
import { sharesPerLot } from '@/dictionaries/market/comparison'
import { barMinutes } from '@/dictionaries/time/periods'
import { type BarKind, barKindOf } from './barKinds'
import type { BarRow } from './bars'
import { captionOf, cellOf, type Format, time } from './columns'
import type { Subject } from './requests'

/**
 * A lot given by the kind of bar goes first; otherwise it follows from the category, with an empty
 * record where no quote has come yet.
 */
export const formatOf = (
  { security, period }: Subject,
  quote?: Partial<SnapshotRecord>,
): Format => ({
  decimals: priceDecimals(security, quote),
  lot: barKindOf(security).lot ?? sharesPerLot(categoryOf(security), quote ?? {}),
  isByMinutes: !!barMinutes[period],
})

const rest: QuoteTableColumn = { id: 'rest', name: '', commonStyle: { width: '0' } }

/** Only the rows in sight are written, so a quote that changes the newest one costs no more in a long history. */
export function tableOf(kind: BarKind, rows: readonly BarRow[], format: Format): QuoteTableData {
  const columns = [time, ...kind.columns]
  const [timeStyle, valueStyle] = kind.isNarrow
    ? [{ flex: 'none' }, { flex: 'none', width: '140px' }]
    : [{}, {}]
  const header = columns.map((column, i): QuoteTableColumn => ({
    id: String(i),
    name: captionOf(column, format),
    commonStyle: i ? { textAlign: 'right', ...valueStyle } : { width: '140px', ...timeStyle },
  }))
  // The filler column of a narrow table is not among columns, so its index finds none and the cell
  // stays undefined. The row must lie below rowCount.
  function at(row: number, index: number) {
    const column = columns[index]
    const written = column && cellOf(column, rows[row]!, format)
    return written && { content: written.text, class: written.color }
  }
  return {
    header: kind.isNarrow ? [...header, rest] : header,
    cells: { rowCount: rows.length, at },
  }
}

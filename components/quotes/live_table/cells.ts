/*
 * Builds, for a column of a live table, the function that turns a row and its quote into a cell. A
 * value is read from the quote, a group of it, the row or the column's own function, then written
 * as text, and the color is found from that finished text. A cell without a value shows the
 * placeholder and gets no color. The rules of the column are unpacked once, so later changes to
 * them mostly go unnoticed.
 */
import { handlePrecision } from '@/app_shell/utils/quoteFormats'
import { zuf } from '@/app_shell/zuf'
import type { QuoteTableCell } from '@/components/common/table/quoteTable'
import type { FieldValue, SnapshotRecord } from '@/contract/security'
import { handleChineseUnit, handleColor, NO_TEXT } from '@/dictionaries/format/fields'
import { formatNumberTime, formatTime } from '@/dictionaries/time/dates'
import { groupValue } from '../shared/businessGroups'
import { BLANK, type CellSource, type FormatName, type LiveColumn } from './columns'

/**
 * Keeps hours, minutes and seconds and drops the rest: 93005123 gives 09:30 or 09:30:05. Zero
 * means that there is no time yet.
 */
const clock = (value: FieldValue, form: string) =>
  Number(value) ? formatTime(value).replace(/^(..)(..)(..).*/, form) : NO_TEXT

const formats: Record<FormatName, (value: FieldValue) => string> = {
  text: String,
  amount: (value) => String(handleChineseUnit('business_balance', value)),
  date: (value) => (Number(value) && formatNumberTime(Number(value), 'yyyy-MM-dd')) || NO_TEXT,
  minute: (value) => clock(value, '$1:$2'),
  second: (value) => clock(value, '$1:$2:$3'),
}

const formatOfField: Partial<Record<string, FormatName>> = {
  market_date: 'date',
  data_timestamp: 'minute',
}

/**
 * Two decimals serve both a row without a quote and a market without a summary.
 */
const marketDecimals = (quote?: SnapshotRecord) =>
  (quote && zuf.api.fin.cache.getMarketSummary(quote.hq_type_code)?.px_precision) ?? 2

/** A field of no dictionary, which has the decimals that it is given. */
const ANY_FIGURE = ''

/** Makes what writes the cells of a column. All that is the same for every row is settled here, once. */
export function cellWriter<Row>(column: LiveColumn<Row>) {
  const { id, field = id, group, value, decimals, scale = 1, hidesZero, base, color } = column
  const { format = formatOfField[field], usualDecimals } = column
  const formatted = typeof format === 'string' ? formats[format] : format
  // An undefined group becomes a list with one undefined entry, so plain columns take the same
  // path as those with one group.
  const groups = [group].flat()
  // Only a column about the row's own security, outside the groups, may fall back on what the row
  // knows.
  const isOwn = !column.code && group === undefined

  function read(source: CellSource<Row>, from?: number) {
    if (value) return value(source)
    const { quote, row } = source
    const record = isOwn && quote?.[field] === undefined ? (row as SnapshotRecord) : quote
    return groupValue<FieldValue>(record, from, field)
  }

  // Decimals fixed by the column win, then those of the quote, of the column's usual ones and of
  // the market.
  const figure = (number: number, { quote }: CellSource<Row>) =>
    String(
      decimals === undefined
        ? handlePrecision(
            field,
            number * scale,
            quote?.tick_size ?? usualDecimals ?? marketDecimals(quote),
          )
        : handlePrecision(ANY_FIGURE, number * scale, decimals),
    )

  function write(given: FieldValue | undefined, source: CellSource<Row>) {
    const isNumber = typeof given === 'number'
    // Zero is tested before scaling, and NaN or infinite results of a column's own function end
    // here too.
    if (given === undefined || (isNumber && !isFinite(given)) || (hidesZero && given === 0))
      return NO_TEXT
    // A format receives the number already scaled, as figure does its own scaling.
    if (formatted) return formatted(isNumber ? given * scale : given, source)
    return isNumber ? figure(given, source) : given
  }

  function baseOf(source: CellSource<Row>) {
    if (typeof base === 'function') return base(source)
    // A named base comes from the first group, even when the cell shows two.
    return typeof base === 'string' ? groupValue(source.quote, groups[0], base) : base
  }

  /** Both sides are compared as they are written, so that what reads alike is flat. */
  function classOf(text: string, source: CellSource<Row>) {
    if (text === NO_TEXT) return undefined
    if (color) return typeof color === 'string' ? color : color(source)
    const against = baseOf(source)
    if (against === undefined) return undefined
    // The base gets the same scale and decimals as the text: 1.52 against 1.52004 reads 1.5200 on
    // both sides and is flat. A base of 0 is passed on as it is.
    return handleColor('last_px', text, { preclose_px: against && Number(figure(against, source)) })
  }

  function textOf(source: CellSource<Row>) {
    if (groups.length === 1) return write(read(source, groups[0]), source)
    const sides = groups.map((side) => write(read(source, side), source))
    return sides.every((side) => side === NO_TEXT) ? NO_TEXT : sides.join('/')
  }

  return (source: CellSource<Row>): QuoteTableCell => {
    // Such a column gets the whole row as content and skips reading, writing and coloring.
    if (column.render) return { content: source.row }
    if (column.isBlank?.(source.row)) return { content: '', class: BLANK }
    const text = textOf(source)
    const cell: QuoteTableCell = { content: text, class: classOf(text, source) }
    if (column.hasTooltip) cell.title = text
    return cell
  }
}

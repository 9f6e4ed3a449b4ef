import { NO_VALUE, type FieldValue } from '@/contract/security'
import { quoteBoardTableFields } from '@/dictionaries/fields/boardColumns'
import { fundamentals } from '@/dictionaries/fields/fundamentals'
import { indicatorValue } from '../reports/indicators'
import { businessGroup } from './businessGroups'
import { extendedReader } from './extras/extendedHours'
import { fieldReader, quoteFields, type Reading } from './fields'
import { readingOf, type Asked, type QuoteSource } from './source'

type Read = (reading: Reading) => FieldValue | object

const inGroup =
  (type: number, field: string): Read =>
  (reading) =>
    (businessGroup(reading, type) as Record<string, FieldValue> | null)?.[field] ?? NO_VALUE

/** What banks offer for a bond: columns that terminals make of its groups. */
const offers: Record<string, Read> = {
  buy_contributor_name: inGroup(2, 'contributor name'),
  buy_last_px: inGroup(2, 'last_px'),
  buy_volume_piece: inGroup(2, 'volume_piece'),
  sell_contributor_name: inGroup(3, 'contributor name'),
  sell_last_px: inGroup(3, 'last_px'),
  sell_volume_piece: inGroup(3, 'volume_piece'),
  optimal_buy_last_px: inGroup(6, 'last_px'),
  optimal_sell_last_px: inGroup(7, 'last_px'),
}

/** "buy_price_2": how a column names a level of the order book. */
const level = /^(buy|sell)_(price|size)_(\d+)$/

function levelReader(column: string) {
  const [, side, quantity, number] = level.exec(column) ?? []
  if (!side) return undefined
  const name = `${side === 'buy' ? 'bid' : 'offer'}_${quantity === 'price' ? 'price' : 'qty'}`
  return quoteFields[name + number]
}

const indicatorOf = new Map(
  fundamentals.flatMap(([id, columns]) => columns.map((column) => [column, String(id)])),
)

/** Fundamentals come from the reports, and stand in the columns of boards beside the quotes. */
function fundamentalReader(column: string): Read | undefined {
  const id = indicatorOf.get(column)
  return id === undefined
    ? undefined
    : ({ source, quote: { security } }) => indicatorValue(id, { source, security }) ?? NO_VALUE
}

const ofFamily = (column: string, asked: readonly Asked[]) =>
  asked.some(({ security }) => column in (security.pricing?.().fields ?? {}))

/** Whatever a board may show: some of it is empty for all that the board lists. */
const shown = new Set(quoteBoardTableFields.map(({ id }) => id))

/** Reads what a column shows. One that nobody knows has no order that could pass for it. */
function readerOf(column: string, asked: readonly Asked[]): Read {
  const ofQuote = extendedReader(column) ?? levelReader(column) ?? offers[column]
  if (ofQuote) return ofQuote
  const isQuoted = column in quoteFields || ofFamily(column, asked)
  const fundamental = fundamentalReader(column)
  if (!isQuoted && !fundamental && !shown.has(column))
    throw new Error(`no such field to sort by: ${column}`)
  const own = fieldReader(column)
  if (!fundamental) return own
  return (reading) => {
    const value = isQuoted ? own(reading) : NO_VALUE
    return value === NO_VALUE ? fundamental(reading) : value
  }
}

/** What each security has in a column of a board, or in one of its groups. */
export function columnValues(
  source: QuoteSource,
  asked: readonly Asked[],
  column: string,
  businessType: number,
) {
  const read = businessType ? inGroup(businessType, column) : readerOf(column, asked)
  return asked.map((one) => read(readingOf(source, one)))
}

/*
 * Turns one field of an index quote into text and a colour. `figureOf` looks up the writer for the
 * field, and `signed` wraps a writer where a rise should show its plus.
 */
import type { SnapshotRecord } from '@/contract/security'
import { formatValue, handleChineseUnit, handleColor, NO_TEXT } from '@/dictionaries/format/fields'
import { isFigure } from '@/dictionaries/market/values'

type IndexQuote = Partial<SnapshotRecord>
type Write = (field: string, value: number, quote: IndexQuote) => unknown

const asPrice: Write = (_, value, { px_precision }) => value.toFixed(Number(px_precision ?? 2))

/**
 * A negative value brings its own minus from the inner writer, and zero gets no sign.
 */
const signed =
  (write: Write): Write =>
  (field, value, quote) =>
    `${value > 0 ? '+' : ''}${write(field, value, quote)}`

const writers = {
  last_px: asPrice,
  open_px: asPrice,
  high_px: asPrice,
  low_px: asPrice,
  px_change: signed(asPrice),
  px_change_rate: signed((field, value) => formatValue(field, value)),
  business_balance: handleChineseUnit,
  business_amount: handleChineseUnit,
} satisfies Record<string, Write>

export function figureOf(field: keyof typeof writers, quote: IndexQuote = {}) {
  const value = quote[field]
  // Must come before the writers, since `asPrice` calls `toFixed` on the value. The result then
  // has no colour at all.
  if (!isFigure(value)) return { text: NO_TEXT }
  const text = String(writers[field](field, value, quote))
  return { text, color: handleColor(field, value, quote) }
}

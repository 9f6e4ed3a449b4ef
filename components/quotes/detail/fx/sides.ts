import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { type ColorClass, handleColor, NO_TEXT } from '@/dictionaries/format/fields'
import { formatNumberByPrecision, formatValueByPlaces } from '@/dictionaries/format/numbers'
import type { BidAndOffer } from '@/dictionaries/market/forwards'

/** Currencies and gold are quoted from two sides: a price to buy at and one to sell at. */
export const Side = { Buy: 2, Sell: 3 } as const
export type Side = (typeof Side)[keyof typeof Side]

type SideRecord = Readonly<Record<string, number | undefined>>

export const sideOf = (record: SnapshotRecord | undefined, side: Side) =>
  (record?.business_data_grp as (SideRecord | null)[] | undefined)?.[side] ?? undefined

/** A price of one side; nothing where the record does not tell it. */
export function sidePrice(record: SnapshotRecord | undefined, side: Side, field = 'last_px') {
  const price = sideOf(record, side)?.[field]
  return price === NO_VALUE ? undefined : price
}

/** The latest prices of both sides. */
export const bidAndOffer = (record: SnapshotRecord | undefined): BidAndOffer => ({
  bid: sidePrice(record, Side.Buy),
  offer: sidePrice(record, Side.Sell),
})

export interface SideFigure {
  text: string
  color?: ColorClass
}

/** As written, so that what reads alike is flat. */
const written = (price: number, decimals: number) =>
  String(formatValueByPlaces(formatNumberByPrecision(price, decimals)))

/** A price of one side, coloured against the previous close of that side. */
export function sideFigure(
  record: SnapshotRecord | undefined,
  side: Side,
  price: number | undefined,
): SideFigure {
  if (price === undefined) return { text: NO_TEXT }
  const decimals = record?.tick_size ?? 4
  const text = written(price, decimals)
  const close = sidePrice(record, side, 'business_final_px') ?? NaN
  return {
    text,
    color: handleColor('last_px', text, { preclose_px: Number(written(close, decimals)) }),
  }
}

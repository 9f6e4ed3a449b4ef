/*
 * Decides which columns the deals of a security have and turns ticks into their cells.
 * `dealKindOf` takes the first row of a table whose test accepts the security, and `readingOf`
 * gathers what the cells need beside the tick. `sheetOf` prefers a column's `plain` and falls back
 * to the text of its `cell`. The same table tells `dealSourceOf` which business groups to load, so
 * a row's columns and groups must agree.
 */
import {
  pipsOf,
  dealDecimals,
  moved,
  changeOf,
  numberText,
  priceAgainst,
} from '@/components/quotes/detail/priceTexts'
import { basePrice, categoryOf } from '@/components/quotes/detail/security'
import type { PairedTick } from '@/components/quotes/detail/tape/history'
import { sides, type TickCell } from '@/components/quotes/detail/tape/tickCells'
import { clockText } from '@/components/quotes/detail/times'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { changeChineseUnit } from '@/dictionaries/format/numbers'
import { isIndex } from '@/dictionaries/identity/securities'
import { sharesPerLot } from '@/dictionaries/market/comparison'
import { Category, isFx, isGold, spotFx } from '@/dictionaries/market/productClasses'
import { IsBJBond, IsDBond } from '@/dictionaries/market/recordTests'
import { figureOrZero } from '@/dictionaries/market/values'

/** What the ticks of a security are read beside. */
export interface Reading {
  category: number
  quote?: Partial<SnapshotRecord>
  decimals: number
  /**
   * What the price and pip columns measure a tick against.
   */
  base: number
  /** Shares of a lot. */
  lot: number
}

/**
 * The quote may be missing; the lot size is then worked out from an empty record. A changed quote
 * needs a new reading, as decimals, base and lot are fixed here.
 */
export function readingOf(security: StockCodeKey, quote?: Partial<SnapshotRecord>): Reading {
  const category = categoryOf(security)
  const decimals = dealDecimals(security, quote)
  const lot = sharesPerLot(category, quote ?? {})
  return { category, quote, decimals, lot, base: basePrice(category, quote) }
}

export interface DealColumn {
  caption: string
  cell(tick: PairedTick, reading: Reading): TickCell
  /** What a file holds, where the screen shortens it. */
  plain?(tick: PairedTick, reading: Reading): number
}

export interface DealKind {
  of(category: number, security: StockCodeKey): boolean
  columns: readonly DealColumn[]
  /** The business groups of the price and of the figure beside it, where a security has two series. */
  groups?: readonly [price: number, paired: number]
  canFilter?: true
}

/**
 * Whole lots, the remainder dropped: 1250 shares at 100 a lot are 12. The filter compares this
 * same number, so an upper bound of 12 still lets that deal pass. One category yields 0 whatever
 * its volume.
 */
export const lotsOf = ({ volume }: PairedTick, { category, lot }: Reading) =>
  category === Category.CffexFuturesIndex ? 0 : Math.floor(figureOrZero(volume) / lot)

const time: DealColumn = { caption: '时间', cell: (tick) => ({ text: clockText(tick.time) }) }

const price: DealColumn = {
  caption: '价格',
  cell: (tick, { base, decimals }) => priceAgainst(tick.price, base, decimals),
}

const uncoloured = (
  caption: string,
  field: 'price' | 'paired',
  color?: TickCell['color'],
): DealColumn => ({
  caption,
  cell: (tick, { decimals }) => ({ text: numberText(tick[field], decimals), color }),
})

/** A price against the previous close of a business group. */
const ofGroup = (caption: string, field: 'price' | 'paired', group: number): DealColumn => ({
  caption,
  // The group of the close is passed apart from the field, because they need not match: the
  // weighted average is a `paired` figure measured against the close of group 1, the group of the
  // price.
  cell: (tick, { quote, decimals }) =>
    priceAgainst(tick[field], groupValue(quote, group, 'business_final_px'), decimals),
})

const sum = (caption: string, field: 'balance' | 'volume'): DealColumn => ({
  caption,
  // The text is shortened with a unit, so `plain` has to supply the number itself for a file.
  cell: (tick) => ({ text: changeChineseUnit(figureOrZero(tick[field])), color: 'number' }),
  plain: (tick) => figureOrZero(tick[field]),
})

const pips: DealColumn = {
  caption: '涨跌PIP',
  // The quote's `tick_size` goes before the decimals: 7.12345 against 7.12 gives 34.5 with 5 and
  // 35 with 4.
  cell: (tick, { base, quote, decimals }) => pipsOf(tick.price, base, quote?.tick_size ?? decimals),
}

const change: DealColumn = {
  caption: '涨跌',
  // Measured against the previous close of the quote, not against `base`: 7.12345 with a close of
  // 7 shows 0.12.
  cell: (tick, { quote, decimals }) => moved(changeOf(tick.price, quote?.preclose_px), decimals),
}

const lots: DealColumn = {
  caption: '成交',
  // A direction that `sides` does not know is shown as flat and without a mark.
  cell: (tick, reading) => ({
    text: changeChineseUnit(lotsOf(tick, reading)),
    ...(sides[tick.direction] ?? { color: 'flat', mark: null }),
  }),
  plain: lotsOf,
}

const trades: DealColumn = { caption: '笔数', cell: ({ count }) => ({ text: count }) }

const among =
  (...categories: number[]) =>
  (category: number) =>
    categories.includes(category)

const { InterbankFx, FxForward, CentralParity, RmbIndex } = Category

/** The first row that fits decides. */
const kinds: readonly DealKind[] = [
  {
    of: among(InterbankFx, FxForward, CentralParity, RmbIndex, ...spotFx),
    columns: [time, price, pips],
  },
  { of: among(Category.FxSwap), columns: [time, price, change] },
  { of: isGold, columns: [time, price, change], canFilter: true },
  {
    of: among(Category.GlobalFx),
    groups: [2, 3],
    columns: [time, ofGroup('买价', 'price', 2), ofGroup('卖价', 'paired', 3)],
  },
  {
    of: among(Category.InterbankRepo),
    groups: [1, 2],
    columns: [time, price, ofGroup('加权平均', 'paired', 1)],
  },
  {
    of: among(Category.InterbankBond),
    groups: [2, 1],
    columns: [time, uncoloured('净价', 'price', 'flat'), uncoloured('收益率', 'paired', 'number')],
  },
  { of: (_, security) => isIndex(security), columns: [time, price, sum('成交', 'balance')] },
  {
    // Must stand above the last row, which accepts everything; below it these bonds would show
    // lots in place of the turnover.
    of: (_, security) => IsDBond(security) || IsBJBond(security),
    columns: [time, uncoloured('净价', 'price'), sum('成交额', 'balance')],
  },
  { of: among(Category.BondIndex), columns: [time, price, sum('成交', 'volume')] },
  { of: isFx, columns: [time, price, lots] },
  { of: among(Category.ShenzhenShare), columns: [time, price, lots, trades], canFilter: true },
  { of: () => true, columns: [time, price, lots], canFilter: true },
]

/**
 * The `!` holds because the last row accepts whatever is left.
 */
export const dealKindOf = (security: StockCodeKey) =>
  kinds.find(({ of }) => of(categoryOf(security), security))!

/** The captions, and below them the ticks as a file holds them. */
export const sheetOf = ({ columns }: DealKind, ticks: readonly PairedTick[], reading: Reading) => [
  columns.map(({ caption }) => caption),
  ...ticks.map((tick) =>
    columns.map(({ cell, plain }) => plain?.(tick, reading) ?? cell(tick, reading).text),
  ),
]

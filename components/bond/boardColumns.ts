/*
 * Translates the description of a bond board's column into the form that live tables draw. Columns
 * fed by snapshots read the quote, in the group of their business type, while the others show an
 * indicator that the row itself carries.
 */
import type { CellSource, LiveColumn } from '@/components/quotes/live_table/columns'
import { groupOf, groupValue } from '@/components/quotes/shared/businessGroups'
import type { FieldValue, StockCodeKey } from '@/contract/security'
import type { BondBoardColumn } from '@/dictionaries/fields/bondBoardColumns'
import { formatNumberByPrecision } from '@/dictionaries/format/numbers'
import { keyOf } from '@/dictionaries/identity/securities'
import { bondKeyOf } from './codes'

type Source = CellSource<StockCodeKey>

/** Indicators may come as texts. */
const indicatorText = (decimals: number, unit: string) => (value: FieldValue) =>
  formatNumberByPrecision(Number(value), decimals) + unit

/**
 * For a column based on the market, `baseValue` is the name of a field, read from the bond's deal
 * record instead of the row's own quote.
 */
function baseOf({ baseValue, isBasedOnMarket, type }: BondBoardColumn) {
  if (!isBasedOnMarket) return baseValue
  return ({ row, quoteOf }: Source) => groupValue(quoteOf(bondKeyOf(row)), type, String(baseValue))
}

/** A column of the bond boards' table, as live tables take it. */
export function toLiveColumn(column: BondBoardColumn, index: number): LiveColumn<StockCodeKey> {
  const {
    id,
    name,
    width,
    align,
    type,
    field,
    record,
    derive,
    format,
    decimals,
    unit = '',
  } = column
  const derived = ({ quote }: Source) => {
    // A quote may lack the group, and `derive` is then not called. The assertion holds because
    // `derived` is used only where `derive` exists.
    const prices = groupOf(quote, type)
    return prices && derive!(prices)
  }
  // `record` must bring its own leading dot: ".Q" turns "CN240011.T.BONDCFES" into
  // "CN240011.Q.BONDCFES". Exchange keys contain no ".T." and stay as they are.
  const own: Partial<LiveColumn<StockCodeKey>> = column.fromSnapshot
    ? {
        group: type,
        value: derive && derived,
        code: record && ((row) => keyOf(row).replace('.T.', `${record}.`)),
        base: baseOf(column),
        format,
      }
    : {
        value: ({ row }) => groupValue<FieldValue>({ ...row }, undefined, field ?? id),
        format: decimals === undefined ? 'text' : indicatorText(decimals, unit),
      }
  return {
    id,
    name,
    width,
    align,
    field,
    decimals,
    hasTooltip: format === 'text' && align === 'left',
    isFrozen: index < 3 && !!align,
    ...own,
  }
}

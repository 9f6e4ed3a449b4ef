import { Side } from '@/components/quotes/detail/fx/sides'
import type { ColumnRules } from '@/components/quotes/live_table/columnSets'
import type { CellRule } from '@/components/quotes/live_table/columns'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import { keyOf } from '@/dictionaries/identity/securities'
import { watched } from '../watched'
import { shortNameOf, type SpotRow } from './pairs'

const PREVIOUS = 'business_final_px'

/** Bid and offer rise and fall against the last deal of the day before. */
const best = (group: Side): CellRule<SpotRow> => ({
  code: ({ bestKey }) => bestKey,
  group,
  field: 'last_px',
  base: ({ row, quoteOf }) => groupValue(quoteOf(keyOf(row)), undefined, PREVIOUS),
})

/** A price that is fixed once a day, by the ending of its code. */
export const fixing = (ending: string): CellRule<SpotRow> => ({
  code: ({ money_type, finance_mic }) => `${money_type}${ending}.${finance_mic}`,
  field: 'last_px',
  base: PREVIOUS,
})

export const spotRules: ColumnRules<SpotRow> = {
  prod_code: { value: ({ row }) => row.display_prod_code, color: watched },
  prod_name: { value: ({ row }) => shortNameOf(row), color: watched, hasTooltip: true },
  buy_price: best(Side.Buy),
  sell_price: best(Side.Sell),
  last_px: { base: PREVIOUS },
  px_change_rate: { base: 0 },
  px_change: { base: 0 },
  open_px: { base: PREVIOUS },
  high_px: { base: PREVIOUS },
  low_px: { base: PREVIOUS },
  special_close_px: { base: PREVIOUS, hidesZero: true },
  business_last_closedate: { format: 'date' },
}

/*
 * Computes the spreads between offshore and onshore yuan rates and describes the columns that show
 * them. Offshore rows are first joined with their onshore counterparts, by pair for spot and by
 * term for swaps. The cells then look up the quotes of both shores and subtract the onshore price
 * from the offshore one. Quotes other than the row's own are found by key, and the two code
 * functions name those keys for each kind of row.
 */
import { columnsOfSet } from '@/components/quotes/live_table/columnSets'
import type { CellRule, CellSource } from '@/components/quotes/live_table/columns'
import type { StockCodeKey } from '@/contract/security'
import { formatNumberByPrecision } from '@/dictionaries/format/numbers'
import { pipsBetween, spreadOf, type ShownPrice } from '@/dictionaries/market/shoreSpreads'
import { isFigure } from '@/dictionaries/market/values'
import { quoteTables } from '@/market_data/rules'
import { shortNameOf, type SpotRow } from '../spot/pairs'
import { offshoreForward, onshoreForward, partsOf, quotedIn, swapPoints } from '../swaps/prices'
import type { PricesOf, Quoted } from '../swaps/prices'
import type { SwapRow } from '../swaps/tenors'
import { offshorePairs, offshoreSecurity } from './quotes'

const { CnhCnySpread, CnhCnySwapSpread } = quoteTables.foreignExchangeField()

type SideName = 'bid' | 'offer'

const sideOf = (quoted: Quoted, side: SideName): ShownPrice => ({
  price: quoted[side],
  decimals: quoted.decimals,
})

/** An offshore pair with its onshore counterpart. */
export type SpotSpread = StockCodeKey & { onshore: SpotRow }

/** A pair that is quoted the other way round onshore has no spread. */
export const spotSpreadsOf = (listed: readonly SpotRow[]): SpotSpread[] =>
  offshorePairs.flatMap((pair) => {
    // Only the yuan's code is swapped and the order stays, so CNHKRW looks for CNYKRW, and MYRCNH
    // does not match CNYMYR.
    const onshore = listed.find(({ money_type }) => money_type === pair.replace('CNH', 'CNY'))
    return onshore ? { ...offshoreSecurity(pair), onshore } : []
  })

export const spotSpreadCodes = ({ onshore }: SpotSpread) => [onshore.bestKey!]

/**
 * A missing count, or one that is not above 1, means a price for a single unit.
 */
const unitOf = (count: unknown) => (isFigure(count) && count > 1 ? count : 1)

const pips = (side: SideName): CellRule<SpotSpread> => ({
  value({ row, quote: offshore, quoteOf }) {
    const onshore = quoteOf(row.onshore.bestKey!)
    // The two shores keep the unit in different fields. A price for 100 units less a price for one
    // would mean nothing, so such a pair stays blank.
    if (unitOf(offshore?.interest_days) !== unitOf(onshore?.contract_unit)) return undefined
    return pipsBetween(sideOf(quotedIn(offshore), side), sideOf(quotedIn(onshore), side))
  },
  decimals: 2,
  base: 0,
})

export const spotSpreadColumns = columnsOfSet<SpotSpread>(CnhCnySpread, {
  prod_code: {
    // Until a quote arrives, the row's own code stands in, as in USDCNH-USDCNY.
    value: ({ row, quote, quoteOf }) =>
      [quote ?? row, quoteOf(row.onshore.bestKey!) ?? row.onshore]
        .map(({ display_prod_code }) => display_prod_code)
        .join('-'),
  },
  prod_name: { value: ({ row }) => `${shortNameOf(row.onshore)}离岸在岸价差`, hasTooltip: true },
  last_px_buy: pips('bid'),
  last_px_sell: pips('offer'),
})

/** An offshore swap with the onshore one of its term. */
export type SwapSpread = SwapRow & { onshore: SwapRow }

export const swapSpreadsOf = (offshore: readonly SwapRow[], listed: readonly SwapRow[]) =>
  offshore.flatMap((swap): SwapSpread[] => {
    // Terms must be equal, and an offshore swap without a partner is left out; the offshore order
    // is kept.
    const onshore = listed.find(({ term }) => term === swap.term)
    return onshore ? [{ ...swap, onshore }] : []
  })

/**
 * A forward is computed from its parts, but the onshore one also needs its own record and stays
 * blank without it, so that key is added.
 */
export const swapSpreadCodes = (row: SwapSpread) => [
  row.onshore.forwardKey,
  ...[row, row.onshore].flatMap(partsOf),
]

/**
 * Takes one price function for each shore, as onshore and offshore forwards are computed
 * differently while swap points share one.
 */
function difference(abroad: PricesOf, atHome: PricesOf, side: SideName): CellRule<SwapSpread> {
  const prices = ({ row, quoteOf }: CellSource<SwapSpread>) =>
    [sideOf(abroad(row, quoteOf), side), sideOf(atHome(row.onshore, quoteOf), side)] as const
  return {
    value: (source) => spreadOf(...prices(source)),
    // The finer shore sets the decimals, with 2 where a shore gives none: points with one and two
    // decimals give -24.00. The prices are worked out again here because the spread alone does not
    // tell its precision.
    format: (spread, source) =>
      formatNumberByPrecision(
        Number(spread),
        Math.max(...prices(source).map(({ decimals = 2 }) => decimals)),
      ),
    base: 0,
  }
}

export const swapSpreadColumns = columnsOfSet<SwapSpread>(CnhCnySwapSpread, {
  business_term: { value: ({ row }) => row.term },
  swap_buy_price: difference(swapPoints, swapPoints, 'bid'),
  swap_sell_price: difference(swapPoints, swapPoints, 'offer'),
  forward_buy_price: difference(offshoreForward, onshoreForward, 'bid'),
  forward_sell_price: difference(offshoreForward, onshoreForward, 'offer'),
})

import { columnsOfSet, type ColumnRules } from '@/components/quotes/live_table/columnSets'
import type { CellRule, LiveColumn } from '@/components/quotes/live_table/columns'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import { formatNumberByPrecision } from '@/dictionaries/format/numbers'
import { keyOf } from '@/dictionaries/identity/securities'
import { quoteTables } from '@/market_data/rules'
import { offshoreForward, onshoreForward, swapPoints, type PricesOf } from './prices'
import type { SwapRow } from './tenors'

/** A market of swaps, for `SwapTable`. */
export interface SwapMarket {
  /** Names the list on the quote page. */
  name: string
  /** What usage events call the market. */
  usageName: string
  /** Follows the pair in the title. */
  caption: string
  columns: readonly LiveColumn<SwapRow>[]
  hasNoForward?: boolean
}

type Rule = CellRule<SwapRow>

const PREVIOUS = 'business_final_px'

/** The columns `<kind>_buy_price` and `<kind>_sell_price`. */
const sides = (kind: string, pricesOf: PricesOf, bid: Rule, offer = bid): ColumnRules<SwapRow> => ({
  [`${kind}_buy_price`]: { value: ({ row, quoteOf }) => pricesOf(row, quoteOf).bid, ...bid },
  [`${kind}_sell_price`]: { value: ({ row, quoteOf }) => pricesOf(row, quoteOf).offer, ...offer },
})

const ofBest: Rule = { code: ({ bestKey }) => bestKey }
const ofForward: Rule = { code: ({ forwardKey }) => forwardKey }
const traded = (field: string): Rule => ({
  field,
  base: PREVIOUS,
  hidesZero: true,
  hasTooltip: true,
})

/** Onshore, bid and offer rise and fall against the last deal of the day before. */
const bestPoints: Rule = {
  ...ofBest,
  base: ({ row, quoteOf }) => groupValue(quoteOf(keyOf(row)), undefined, PREVIOUS),
  hasTooltip: true,
}
const bestForward: Rule = { ...ofForward, group: undefined, base: PREVIOUS, hasTooltip: true }

const onshore: ColumnRules<SwapRow> = {
  business_term: { value: ({ row }) => row.term },
  ...sides('swap', swapPoints, bestPoints),
  swap_last_px: traded('last_px'),
  swap_open_px: traded('open_px'),
  swap_high_px: traded('high_px'),
  swap_low_px: traded('low_px'),
  swap_data_timestamp: { field: 'data_timestamp' },
  ...sides('forward', onshoreForward, bestForward),
  forward_last_px: { ...ofForward, ...traded('last_px') },
  forward_px_change: { ...ofForward, ...traded('px_change'), base: 0 },
  forward_data_timestamp: { ...ofForward, field: 'data_timestamp' },
  start_rest_date: { ...ofForward, format: 'date' },
}

const { RMBSwap, CNYSwapForward, CNHSwapForward } = quoteTables.foreignExchangeField()
const { GOLDForward } = quoteTables.cfesGoldFields()

export const rmbSwaps: SwapMarket = {
  name: RMBSwap.title,
  usageName: '掉期及远期报价',
  caption: '掉期和远期报价',
  columns: columnsOfSet(RMBSwap, {
    ...onshore,
    ...sides('swap', swapPoints, { ...bestPoints, hidesZero: true }),
  }),
}

export const pairSwaps: SwapMarket = {
  ...rmbSwaps,
  caption: '掉期报价',
  columns: rmbSwaps.columns.slice(0, 6),
  hasNoForward: true,
}

/** Gold's best swap points count only once they bear a time. */
const whenTimed =
  (pricesOf: PricesOf): PricesOf =>
  (row, quoteOf) =>
    pricesOf(row, (key) => {
      const quote = quoteOf(key)
      return key.includes('SWAP') && !quote?.data_timestamp ? undefined : quote
    })

export const goldSwaps: SwapMarket = {
  ...rmbSwaps,
  name: GOLDForward.title,
  columns: columnsOfSet(GOLDForward, {
    ...onshore,
    ...sides('swap', whenTimed(swapPoints), bestPoints),
    ...sides('forward', whenTimed(onshoreForward), bestForward),
    // The narrowest columns would cut their captions.
  }).map((column) =>
    column.isFrozen ? column : { ...column, width: Math.max(80, column.width!) },
  ),
}

/** The dollar's swaps on both shores, which stand side by side. */
export const cnySwaps: SwapMarket = {
  name: CNYSwapForward.title,
  usageName: 'USDCNY掉期及远期',
  caption: ' 掉期和远期',
  columns: columnsOfSet(CNYSwapForward, { ...onshore, data_timestamp: ofBest }),
}

const offshoreText: Rule['format'] = (price, { row, quoteOf }) =>
  formatNumberByPrecision(Number(price), offshoreForward(row, quoteOf).decimals!)

export const cnhSwaps: SwapMarket = {
  name: CNHSwapForward.title,
  usageName: 'USDCNH掉期及远期',
  caption: ' 掉期和远期',
  columns: columnsOfSet(CNHSwapForward, {
    business_term: onshore.business_term!,
    ...sides('swap', swapPoints, { base: PREVIOUS }),
    swap_data_timestamp: { field: 'data_timestamp' },
    ...sides(
      'forward',
      offshoreForward,
      { format: offshoreText, color: 'increase' },
      { format: offshoreText, color: 'decrease' },
    ),
  }),
}

import { companionKey } from '@/components/quotes/detail/security'
import { columnsOfSet } from '@/components/quotes/live_table/columnSets'
import type { LiveColumn } from '@/components/quotes/live_table/columns'
import { keyOf } from '@/dictionaries/identity/securities'
import { quoteTables } from '@/market_data/rules'
import { watched } from '../watched'
import { fixing, spotRules } from './columns'
import type { Pair, SpotRow, TradingMode } from './pairs'

/** A market of spot deals, for `SpotTable`. */
export interface SpotMarket {
  /** Names the list on the quote page, and the table unless the host has another title. */
  name: string
  /** What usage events call the market. */
  usageName: string
  /** The first is shown at first. */
  modes: readonly [TradingMode, ...TradingMode[]]
  columns: readonly LiveColumn<SpotRow>[]
  /** A sort leaves no row selected, instead of the first. */
  sortDeselects?: boolean
}

const withTwin = (pair: Pair): SpotRow => ({ ...pair, bestKey: companionKey(pair, '.Q') })

/** The auction lists its best quotes beside the deals, under codes that end in "A". They have no rows of their own. */
function auctionRows(listed: readonly Pair[]): SpotRow[] {
  const isQuote = ({ prod_code }: Pair) => /^[^.]*A(\.|$)/.test(prod_code)
  const best = new Map(listed.filter(isQuote).map((one) => [one.money_type, keyOf(one)]))
  return listed
    .filter((one) => !isQuote(one))
    .map((pair) => ({ ...pair, bestKey: best.get(pair.money_type) }))
}

/** Matching lists its best quotes alone; the deals are the pair's usual ones. */
const matchedRow = (quotes: Pair): SpotRow => ({
  ...quotes,
  prod_code: quotes.prod_code.replace('ODM', '').replace('.Q', '.T'),
  hq_type_code: 'FSRH',
  prod_name: quotes.prod_name?.replace('撮合最优报价', '行情'),
  display_prod_code: quotes.money_type,
  bestKey: keyOf(quotes),
})

const inquiry = { value: 'inquiry', name: '询价' } as const
const bidding = { value: 'bidding', name: '竞价' } as const
const match = { value: 'match', name: '撮合' } as const

const { RMBSpot, currencyPair } = quoteTables.foreignExchangeField()
const { GOLDSpot } = quoteTables.cfesGoldFields()

export const rmbSpot: SpotMarket = {
  name: RMBSpot.title,
  usageName: '人民币即期询价',
  modes: [
    { ...inquiry, marketCodes: ['FXCFES.FSRH'], rowsOf: (listed) => listed.map(withTwin) },
    { ...bidding, marketCodes: ['FXCFES.FSQJ', 'FXCFES.FSRH'], rowsOf: auctionRows },
    { ...match, marketCodes: ['FXCFES.FSQC'], rowsOf: (listed) => listed.map(matchedRow) },
  ],
  columns: columnsOfSet(RMBSpot, {
    ...spotRules,
    // The quote's has the amount in front that a price buys: "100JPYCNY".
    prod_code: { field: 'display_prod_code', sort: 'prod_code', color: watched },
    median_price: fixing('.CPR'),
  }),
}

/** Whichever way it is traded, a pair goes by its six letters. */
const pairRows = (listed: readonly Pair[]) =>
  listed.map((pair) =>
    withTwin({ ...pair, display_prod_code: pair.display_prod_code?.slice(0, 6) }),
  )

export const pairSpot: SpotMarket = {
  name: currencyPair.title,
  usageName: '外币对即期询价',
  modes: [
    { ...inquiry, marketCodes: ['FXCFES.FSRX'], rowsOf: pairRows },
    { ...bidding, marketCodes: ['FXCFES.FSRJ'], rowsOf: pairRows },
    { ...match, marketCodes: ['FXCFES.FSRC'], rowsOf: pairRows },
  ],
  columns: columnsOfSet(currencyPair, spotRules),
  sortDeselects: true,
}

const goldRow = (contract: Pair) =>
  withTwin({
    ...contract,
    prod_name: `黄金${contract.prod_name?.replace(/\D/g, '') ?? ''}`,
    display_prod_code: contract.money_type,
  })

export const goldSpot: SpotMarket = {
  name: GOLDSpot.title,
  usageName: '黄金即期',
  modes: [{ ...inquiry, marketCodes: ['AUCFES.GSRX'], rowsOf: (listed) => listed.map(goldRow) }],
  columns: columnsOfSet(GOLDSpot, {
    ...spotRules,
    prod_name: { value: ({ row }) => row.prod_name, color: watched },
    last_px: {},
    base_price: fixing('.B'),
    business_last_closedate: { format: 'date', align: 'right', width: 100 },
  }).map((column) => ({ ...column, hasTooltip: true })),
}

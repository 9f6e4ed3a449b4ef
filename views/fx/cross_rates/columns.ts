/*
 * Describes the columns of two live tables of currency rates, one for pairs and one for swaps.
 * Both use the same time and quoter columns. The bid and offer of a pair take their text and
 * colour from one shared rule, while a swap's pair and term are cut out of its code.
 */
import { Side } from '@/components/quotes/detail/fx/sides'
import { dayText, hourText } from '@/components/quotes/detail/times'
import type { LiveColumn } from '@/components/quotes/live_table/columns'
import type { StockCodeKey } from '@/contract/security'
import { pairCodeOf } from '../world/currencyTabs'
import { baseLabel, CELL_DIGITS, quoteCurrencyOf, rateRule } from './crossRates'

type Column = LiveColumn<StockCodeKey>

const time: Column = {
  id: 'time',
  name: '时间',
  width: 95,
  // A quote without its date or its time gives undefined instead of half a stamp.
  value: ({ quote }) =>
    quote?.market_date && quote.data_timestamp
      ? `${dayText(quote.market_date).replace('/', '-')} ${hourText(quote.data_timestamp)}`
      : undefined,
}

const quoter: Column = { id: 'data_name_ext', name: '报价商', width: 84, hasTooltip: true }

export const pairColumns: Column[] = [
  {
    id: 'base',
    name: '基准货币',
    width: 68,
    align: 'left',
    value: ({ row }) => baseLabel(row.prod_code.slice(0, 3)),
  },
  { id: 'quote', name: '非基准货币', align: 'left', value: ({ row }) => quoteCurrencyOf(row) },
  { id: 'bid', name: '买价', width: 76, ...rateRule(Side.Buy, CELL_DIGITS) },
  { id: 'offer', name: '卖价', width: 76, ...rateRule(Side.Sell, CELL_DIGITS) },
  time,
  quoter,
]

/** "EURUSDSWAP1M.ZIVE" */
const partsOf = (swap: StockCodeKey) => pairCodeOf(swap).split('SWAP')

/**
 * One column holds both sides of a field, and the order of the groups must match the order in its
 * name.
 */
const sides = Object.entries({
  last_px: '掉期买价/掉期卖价',
  px_change: '买价涨跌/卖价涨跌',
  open_px: '开盘买价/开盘卖价',
  high_px: '最高买价/最高卖价',
  low_px: '最低买价/最低卖价',
}).map(([id, name]): Column => ({
  id,
  name,
  width: 125,
  group: [Side.Buy, Side.Sell],
  hidesZero: true,
}))

/**
 * Centring comes last and works on copies, so the time column shared with the pairs keeps its own
 * alignment.
 */
export const swapColumns = (
  [
    { id: 'pair', name: '货币对', width: 100, value: ({ row }) => partsOf(row)[0] },
    { id: 'term', name: '期限', width: 50, value: ({ row }) => partsOf(row)[1] },
    ...sides,
    time,
    { ...quoter, width: 130 },
  ] satisfies Column[]
).map((column): Column => ({ ...column, align: 'center' }))

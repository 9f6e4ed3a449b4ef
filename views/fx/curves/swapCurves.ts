import type { SeriesLine } from '@/components/quotes/charts/series/types'
import type { LiveColumn } from '@/components/quotes/live_table/columns'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { ListedSecurity } from '@/components/quotes/shared/listedSecurity'
import type { SnapshotRecord } from '@/contract/security'
import { handleColor } from '@/dictionaries/format/fields'
import { handleDataPrecision } from '@/dictionaries/format/numbers'
import type { BlockChoice } from '../blockChoices'

/** A market where swaps are traded: its list of pairs, and what stands between pair and tenor in its codes. */
export interface MarketType {
  name: string
  value: string
  type: string
}

const inquiry: MarketType = { name: '询价', value: 'XBFX.FXSWAP.C.NT', type: 'SWAP' }
const matching: MarketType = { name: '撮合', value: 'XBFX.FXCSWAP.C.NT', type: 'CSWAP' }

export interface SwapChoice {
  type?: Partial<MarketType>
  currency?: Partial<BlockChoice>
}

type Column = LiveColumn<ListedSecurity>

/** A table of a pair's tenors with the chart under it. */
export interface SwapCurveDescription {
  title: string
  /** In usage events. */
  dataType: string
  markets: readonly MarketType[]
  columnsOf: (market: MarketType) => Column[]
  lines: SeriesLine[]
  linesKey: string
  choiceKey: string
  /** With one market there is only the pair to keep, and the record is that alone. */
  storesPairAlone?: boolean
}

/** The groups of a tenor's quote. */
const [RATE, BID, OFFER, RATE_BID, RATE_OFFER, POINTS] = [1, 2, 3, 4, 5, 6]
const RATE_DECIMALS = 4

/** A tenor that has not traded today has no time, and what its quote holds is older. */
export const todays = (quote: SnapshotRecord | undefined, group?: number, field?: string) =>
  quote?.data_timestamp ? groupValue(quote, group, field) : undefined

const column = (id: string, name: string, width: number, field = id, group?: number): Column => ({
  id,
  name,
  width,
  field,
  value: ({ quote }) => todays(quote, group, field),
  decimals: id.startsWith('rate_') ? RATE_DECIMALS : undefined,
})

/** A price and its change, both in the colour of the change as it is written. */
const withChange = (prefix: string, names: [string, string], group: number) =>
  ['last_px', 'px_change'].map((field, index): Column => {
    const plain = column(prefix + field, names[index]!, 80, field, group)
    return {
      ...plain,
      color({ quote }) {
        const change = todays(quote, group, 'px_change')
        const decimals = plain.decimals ?? quote?.tick_size ?? 2
        return handleColor('px_change', change && handleDataPrecision(change, decimals))
      },
    }
  })

const tenor: Column = { id: 'business_term', name: '期限', align: 'left', isFrozen: true }
const colorAt = (index: number) => `--fx-swaps-curve-chart-color${index}`

export const FxSwapsCurveTable: SwapCurveDescription = {
  title: '外汇掉期曲线',
  dataType: '外汇掉期曲线',
  markets: [inquiry, matching],
  columnsOf: (market) => [
    tenor,
    ...withChange('', ['掉期点', '掉期涨跌'], POINTS),
    ...withChange('rate_', ['全价汇率', '汇率涨跌'], RATE),
    ...(market === inquiry
      ? [{ ...column('start_rest_date', '交割日', 95), format: 'date' as const }]
      : []),
    column('data_timestamp', '时间', 64),
    column('market_date', '日期', 95),
  ],
  lines: [
    { id: 'last_px', name: '掉期点', businessType: POINTS, color: colorAt(0) },
    { id: 'rate_last_px', name: '全价汇率', businessType: RATE, color: colorAt(1) },
  ],
  linesKey: 'fx.swaps.curve.multi.chart.checked',
  choiceKey: 'fx.swaps.curve.table.trade',
}

const sides = [
  { id: 'buy_price', name: '买价', businessType: BID },
  { id: 'sell_price', name: '卖价', businessType: OFFER },
  { id: 'rate_buy_price', name: '买全价', businessType: RATE_BID },
  { id: 'rate_sell_price', name: '卖全价', businessType: RATE_OFFER },
]

export const FxSwapsBuySellTable: SwapCurveDescription = {
  title: '外汇掉期报买/报卖曲线(询价)',
  dataType: '外汇掉期报买报卖曲线',
  markets: [inquiry],
  columnsOf: () => [
    tenor,
    ...sides.map(({ id, name, businessType }): Column => ({
      ...column(id, name, 92, 'last_px', businessType),
      color: id.includes('buy') ? 'increase' : 'decrease',
    })),
    column('data_timestamp', '时间', 92),
    column('market_date', '日期', 92),
  ],
  lines: sides.map((side, index) => ({ ...side, color: colorAt(index) })),
  linesKey: 'fx.swaps.buy.sell.multi.chart.checked',
  choiceKey: 'fx.swaps.buy.sell.table.currency',
  storesPairAlone: true,
}

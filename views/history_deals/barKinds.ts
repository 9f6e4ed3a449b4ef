import { categoryOf } from '@/components/quotes/detail/security'
import type { StockCodeKey } from '@/contract/security'
import { marketCodeOf } from '@/dictionaries/identity/category'
import { Category } from '@/dictionaries/market/productClasses'
import { IsBJBond, IsDBond, IsFund } from '@/dictionaries/market/recordTests'
import {
  amplitude,
  balance,
  type BarColumn,
  captions,
  change,
  lots,
  netValueColumns,
  orFromOpen,
  pips,
  points,
  price,
  prices,
  rate,
  turnover,
} from './columns'

/** A kind of product: what is asked for, and what is shown of it. */
export interface BarKind {
  of(security: StockCodeKey): boolean
  /** The columns behind the time. */
  columns: readonly BarColumn[]
  /** The business group of each series, in requests and in quotes; by default one, the security's own. */
  groups?: readonly (number | undefined)[]
  /** The adjustment that is always asked for, whatever the charts have. */
  mode?: number
  /** The title names the adjustment. */
  isAdjusted?: true
  /** The server knows what stood before its oldest bar; of other kinds that one changes from its opening. */
  hasBase?: true
  /** Shares of a lot, where its quotes don't tell. */
  lot?: number
  /** Few columns keep together at the left. */
  isNarrow?: true
  /** What the last price and its change are called above the table, where that is not the usual. */
  captions?: readonly [price: string, change: string]
}

const of = (category: number) => (security: StockCodeKey) => categoryOf(security) === category

const ofSecond = (column: BarColumn): BarColumn => ({ ...column, series: 1 })

const sideColumns = (name: string) => [
  ...prices(name),
  ...[pips, rate].map((column) => ({ ...column, caption: name + column.caption })),
]

const daily = [...prices(), change, rate]
const extremes = ['open', 'high', 'low'] as const
const moneyRate = { columns: [price('close', '利率'), points, rate], isNarrow: true } as const
const FORWARD = 1

/** The first row that fits decides. */
const kinds: readonly BarKind[] = [
  { of: IsFund, columns: netValueColumns, isAdjusted: true, isNarrow: true },
  {
    of: of(Category.InterbankBond),
    groups: [1, 2],
    mode: FORWARD,
    lot: 100,
    columns: [
      price('close', captions.yield_rate),
      points,
      lots,
      ofSecond(price('close', captions.net_price)),
      ...prices(captions.yield_rate, extremes),
      ...prices(captions.net_price, extremes).map(ofSecond),
    ],
  },
  {
    of: of(Category.GlobalFx),
    groups: [2, 3],
    mode: FORWARD,
    columns: [...sideColumns('买价'), ...sideColumns('卖价').map(ofSecond)],
  },
  { of: of(Category.BondIndex), columns: [...daily, amplitude, lots] },
  { of: of(Category.RmbIndex), columns: daily, isNarrow: true },
  { of: of(Category.BondForward), columns: daily, isNarrow: true },
  {
    of: (security) => IsDBond(security) || IsBJBond(security),
    mode: FORWARD,
    isAdjusted: true,
    hasBase: true,
    columns: [...prices(), orFromOpen(change), orFromOpen(rate), { ...balance, caption: '金额' }],
  },
  { of: of(Category.GlobalIndex), hasBase: true, columns: [...daily, amplitude] },
  {
    of: of(Category.InterbankRepo),
    groups: [1],
    columns: [...prices(), points, rate, lots],
    captions: ['最新净价', '涨幅BP'],
  },
  { of: (security) => marketCodeOf(security) === 'MMCFES.CBSA', groups: [1], ...moneyRate },
  { of: of(Category.MoneyRate), ...moneyRate },
  {
    of: () => true,
    isAdjusted: true,
    hasBase: true,
    columns: [...daily, amplitude, balance, lots, turnover],
  },
]

export const barKindOf = (security: StockCodeKey) => kinds.find((kind) => kind.of(security))!

export const groupsOf = ({ groups = [undefined] }: BarKind) => groups

import { handlePrecision } from '@/app_shell/utils/quoteFormats'
import type { QuoteTableCell } from '@/components/common/table/quoteTable'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { handleColor, NO_TEXT } from '@/dictionaries/format/fields'
import { handleFloatingNumber } from '@/dictionaries/format/numbers'
import { comparisonPrice } from '@/dictionaries/market/comparison'
import { Category } from '@/dictionaries/market/productClasses'

interface FigureColumn {
  id: string
  name: string
  width?: number
  /** The field of a quote, where it is not the id. Of a side of the book, the best price is shown. */
  field?: string
  /** What the server has worked out is multiplied by this and rounded; the rest is shown as it comes. */
  scale?: number
  isColoured?: boolean
  /** Where nobody bids, the book has a price of 0. */
  isOfBook?: boolean
}

const greek = (name: string): FigureColumn => ({
  id: `${name.toLowerCase()}_index`,
  name,
  scale: 1,
  isColoured: true,
})

/** From the edge of the table towards the strike. */
const figures: FigureColumn[] = [
  ...['RHO', 'VEGA', 'THETA', 'GAMMA', 'DELTA'].map(greek),
  { id: 'theo_price', name: '理论价格', field: 'option_price', scale: 1 },
  { id: 'implied_volatility', name: '隐含波动率%', scale: 100 },
  { id: 'history_iv', name: '历史波动率%', scale: 100 },
  { id: 'call_put_rate', name: '溢价比率%', scale: 100, isColoured: true },
  { id: 'leverage', name: '杠杆比率' },
  { id: 'intrinsic_value', name: '内在价值', field: 'inner_value' },
  { id: 'time_value', name: '时间价值' },
  { id: 'amount_delta', name: '日增仓' },
  { id: 'amount', name: '持仓量' },
  { id: 'business_amount', name: '成交量' },
  {
    id: 'last_px_sell',
    name: '卖价',
    width: 94,
    field: 'offer_grp',
    isColoured: true,
    isOfBook: true,
  },
  {
    id: 'last_px_buy',
    name: '买价',
    width: 94,
    field: 'bid_grp',
    isColoured: true,
    isOfBook: true,
  },
  { id: 'px_change_rate', name: '涨幅%', width: 80, isColoured: true },
  { id: 'px_change', name: '涨跌', width: 80, isColoured: true },
  { id: 'last_px', name: '现价', width: 80, isColoured: true },
]

/** Columns of the calls, reversed for the puts. The narrow ones, with the prices, fill a small window in any font. */
export const sideColumns = [{ id: 'prod_code', name: '代码', width: 120 }, ...figures].map(
  ({ id, name, width = 100 }) => ({ id, name, width, isRoomy: width < 100 }),
)

/** All that the cells read, and of which moment it is. */
export const quoteFields = [
  'market_date',
  'data_timestamp',
  'preclose_px',
  'prev_settlement',
  ...figures.map(({ id, field = id }) => field),
]

/** A model that answers more than this has run away. */
const LARGEST = 100_000

function textOf(
  { id, field = id, scale, isOfBook }: FigureColumn,
  quote?: Partial<SnapshotRecord>,
) {
  const [carried = ''] = String(quote?.[field] ?? '').split(',', 1)
  const value = parseFloat(carried)
  if (Number.isNaN(value) || value === NO_VALUE || (isOfBook && !value)) return NO_TEXT
  // Sums leave their noise behind the last digit, or in place of 0.
  const isNoisy = !scale && carried.length > 15
  if (isNoisy) return String(handleFloatingNumber(Number(value.toPrecision(12))))
  if (!scale) return carried
  return String(handlePrecision(id, Math.abs(value) > LARGEST ? 0 : value * scale))
}

/** The cells after an option's code. */
export function figureCells(quote?: Partial<SnapshotRecord>): QuoteTableCell[] {
  // A price is measured as its change is, so that both have one colour. All options are measured alike.
  const measured = quote && { preclose_px: Number(comparisonPrice(Category.ShareOption, quote)) }
  return figures.map((column) => {
    const content = textOf(column, quote)
    return {
      content,
      class: column.isColoured ? handleColor(column.id, content, measured) : undefined,
    }
  })
}

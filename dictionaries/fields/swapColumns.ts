/*
 * Builds the columns of a swap and forward table from one map of ids to headings, with widths
 * supplied by the caller. The key order of the map is the column order.
 */
import { type GridField, value } from './grid'

const columns = {
  swap_buy_price: '掉期买价',
  swap_sell_price: '掉期卖价',
  swap_last_px: '掉期成交价',
  swap_open_px: '掉期开盘',
  swap_high_px: '掉期最高',
  swap_low_px: '掉期最低',
  swap_data_timestamp: '掉期成交时间',
  forward_buy_price: '远期买价',
  forward_sell_price: '远期卖价',
  forward_last_px: '远期成交价',
  forward_px_change: '远期涨跌',
  forward_data_timestamp: '远期成交时间',
  start_rest_date: '远期交割日',
}

type SwapColumn = keyof typeof columns

/**
 * These are plain strings to the compiler, so an id renamed in the map must be renamed here too or
 * its column stops sorting.
 */
const sortedBy = new Set(['swap_last_px', 'swap_open_px', 'swap_high_px', 'swap_low_px'])

/** The swaps of a pair and the forwards that follow from them, one row a tenor. */
export const swapColumns = (
  minWidth: number,
  minWidths: Partial<Record<SwapColumn, number>>,
  withTooltips = false,
): GridField[] =>
  (Object.keys(columns) as SwapColumn[]).map((id) => {
    const name = columns[id]
    // Spreading false adds nothing, so without tooltips a sortable column carries no title.
    const extras = sortedBy.has(id)
      ? { canSort: true as const, ...(withTooltips && { title: name }) }
      : undefined
    return value(id, name, minWidths[id] ?? minWidth, extras)
  })

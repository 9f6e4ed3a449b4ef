/*
 * Writes the last bars of a bond as table rows of text and colour. Series are joined by date, cut
 * to the newest dates, and each column then turns the bar of its own series into a cell. Changes
 * and colours are measured against a bar's `yclose`, so interbank bars have to go through chained
 * before historyRows cuts off the older ones.
 */
import { handlePrecision } from '@/app_shell/utils/quoteFormats'
import {
  type ColorClass,
  handleChineseUnit,
  handleColor,
  handleHandUnit,
  NO_TEXT,
} from '@/dictionaries/format/fields'
import { isPrice } from '@/dictionaries/market/values'
import type { KlineBar } from '@/dictionaries/series/bars'
import { formatNumberTime } from '@/dictionaries/time/dates'
import { joinByTime } from '@/dictionaries/time/joinByTime'
import { YIELD_HAND } from '../codes'

export const SHOWN_BARS = 5

export interface Cell {
  text: string
  color?: ColorClass
}

export interface HistoryColumn {
  name: string
  /** The series that the column tells of. */
  series: number
  /**
   * Called only with a bar that exists; historyRows fills the gaps itself.
   */
  cell: (bar: KlineBar, decimals: number) => Cell
}

const column = (name: string, cell: HistoryColumn['cell'], series = 0): HistoryColumn => ({
  name,
  series,
  cell,
})

/**
 * Falls back to the bar's own opening where the previous close is no usable price, so that changes
 * and colours still have a base.
 */
const baseOf = ({ yclose, open }: KlineBar) => (isPrice(yclose) ? yclose : open)

const price =
  (field: 'open' | 'high' | 'low' | 'close'): HistoryColumn['cell'] =>
  (bar, decimals) => ({
    text: bar[field].toFixed(decimals),
    color: handleColor('last_px', bar[field], { preclose_px: baseOf(bar) }),
  })

/**
 * The colour is judged by the written text, not the raw value, so a change that is written as 0.00
 * is also coloured as none.
 */
function change(value: number, decimals: number): Cell {
  const text = String(handlePrecision('px_change', value, decimals))
  return { text, color: handleColor('px_change', text) }
}

/**
 * Yields are in percent, so a hundredfold gives basis points: from 2.48 to 2.53 is +5.00. The plus
 * sign is added here because change writes none.
 */
function basisPoints(bar: KlineBar): Cell {
  const { text, color } = change(100 * (bar.close - baseOf(bar)), 2)
  return { text: color === 'increase' ? `+${text}` : text, color }
}

function volume(bar: KlineBar): Cell {
  if (!isPrice(bar.vol)) return { text: NO_TEXT }
  // Lots come first and the Chinese unit after: 3,000,000 becomes 30,000 lots, written 3.00万.
  const lots = handleHandUnit('business_amount', bar.vol, YIELD_HAND)
  return { text: String(handleChineseUnit('business_amount', lots)), color: 'number' }
}

const turnover = ({ amount }: KlineBar): Cell => ({
  text: isPrice(amount) ? String(handleChineseUnit('business_balance', amount)) : NO_TEXT,
})

/** Series 0 holds yields, series 1 net prices. */
export const interbankColumns = [
  column('收益率', price('close')),
  column('涨跌BP', basisPoints),
  column('成交量', volume),
  column('净价', price('close'), 1),
  ...['收益率', '净价'].flatMap((measure, series) => [
    column(`开盘${measure}`, price('open'), series),
    column(`最高${measure}`, price('high'), series),
    column(`最低${measure}`, price('low'), series),
  ]),
]

/**
 * All read series 0, the only one an exchange's bond has. With a close of 100.25 after 100, both
 * the change and the percentage are 0.25.
 */
export const exchangeColumns = [
  column('开盘', price('open')),
  column('最高', price('high')),
  column('最低', price('low')),
  column('收盘', price('close')),
  column('涨跌', (bar, decimals) => change(bar.close - baseOf(bar), decimals)),
  column('涨幅%', (bar) => change(100 * (bar.close / baseOf(bar) - 1), 2)),
  column('金额', turnover),
]

/** An interbank bond's bar is measured against the one before it, the very first against its own opening. */
export const chained = (bars: readonly KlineBar[]): KlineBar[] =>
  bars.map((bar, i) => ({ ...bar, yclose: bars[i - 1]?.close ?? bar.open }))

/** The newest dates, the oldest of them first. Cells of a series without that date stay empty. */
export const historyRows = (
  series: readonly (readonly KlineBar[])[],
  columns: readonly HistoryColumn[],
  decimals: number,
) =>
  joinByTime(series, ({ date }) => date)
    .slice(-SHOWN_BARS)
    .map(({ time, items }) => ({
      date: formatNumberTime(time, 'yyyy-MM-dd'),
      cells: columns.map(({ series: index, cell }): Cell => {
        const bar = items[index]
        return bar ? cell(bar, decimals) : { text: '' }
      }),
    }))

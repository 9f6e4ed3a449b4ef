import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { marketCodeOf } from '@/dictionaries/identity/category'
import { isFigure } from '@/dictionaries/market/values'
import { groupValue } from '../../shared/businessGroups'
import type { Line } from '../figures/lines'

export interface DayClose {
  /** YYYYMMDD */
  date: number
  close: number
}

/** A caption, and how many closes it is the mean of. */
type Average = readonly [name: string, count: number]

const monthly = [3, 6, 12].map((count): Average => [`最近${count}月平均`, count])
const daily = [5, 10, 20, 60, 90, 120, 250].map((count): Average => [`${count}日平均`, count])

/** The loan prime rate has one close a month. */
export const averagesOf = (security: StockCodeKey) =>
  marketCodeOf(security) === 'MMCFES.CLRQ' ? monthly : daily

/** A day without a fixing counts as no day. */
export const isFixed = (close: unknown): close is number => isFigure(close) && close !== 0

/** A quote is the close of its own day: the last one, or one more. */
export function withQuote(
  closes: readonly DayClose[],
  quote: SnapshotRecord | undefined,
  businessType?: number,
): readonly DayClose[] {
  const [last, close] = [closes.at(-1), groupValue(quote, businessType)]
  if (!last || !isFixed(close)) return closes
  const date = quote?.market_date || last.date
  if (date < last.date) return closes
  return [...(date > last.date ? closes : closes.slice(0, -1)), { date, close }]
}

/** Without closes, the captions alone. */
export const averageLines = (averages: readonly Average[], closes?: readonly DayClose[]): Line[] =>
  averages.map(([name, count]) => {
    if (!closes) return { name, cells: [{ text: '' }] }
    const sum = closes.slice(-count).reduce((all, { close }) => all + close, 0)
    return { name, cells: [{ text: closes.length < count ? '--' : (sum / count).toFixed(4) }] }
  })

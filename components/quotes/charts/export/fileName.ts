/*
 * Composes the name of an exported file from an optional date range, a label for the type of chart
 * and the security's name. The label is settled first by kind and then by period, and the joined
 * text is cleared of characters that file names may not hold.
 */
import { barMinutes } from '@/dictionaries/time/periods'
import { FormatRangeDateText, type DateRange } from '@/dictionaries/time/ranges'
import { Period } from '../hub/periods'
import type { ChartKind } from '../hub/types'
import { barKinds, historyTickKinds, tickChartKinds } from '../range/kinds'

export interface ExportedChart {
  kind: ChartKind
  period: number
  dayCount: number
}

const longPeriods: Readonly<Partial<Record<number, string>>> = {
  [Period.Day]: '日',
  [Period.Week]: '周',
  [Period.Month]: '月',
  [Period.Year]: '年',
}

/**
 * The order decides: bars ignore the later checks, and the period of several days wins over the
 * tick kinds.
 */
function chartTypeLabel({ kind, period, dayCount }: ExportedChart): string {
  if (barKinds.includes(kind)) {
    const length = barMinutes[period] ? `${barMinutes[period]}分` : longPeriods[period]
    return length ? `${length}K线` : 'K线图'
  }
  if (period === Period.Days) return `${dayCount}日分时`
  if (historyTickKinds.includes(kind)) return '历史Tick图'
  return period === Period.Ticks || tickChartKinds.includes(kind) ? 'Tick图' : '分时'
}

/** "2024-01-02~2024-03-29 日K线 浦发银行", without an ending. */
export function buildToolbarExportFileName(chart: ExportedChart, name: string, range?: DateRange) {
  const dates = range && [range.startDate, range.endDate].map((date) => FormatRangeDateText(date))
  // Without a range the first part joins as empty text, and the final trim removes the space it
  // leaves.
  return [dates?.join('~'), chartTypeLabel(chart), name || 'chart']
    .join(' ')
    .replace(/[\\/:*?"<>|\s]+/g, ' ')
    .trim()
}

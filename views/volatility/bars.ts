import type { BarRange } from '@/components/analysis/parameters'
import type { DayBar } from '@/components/analysis/useDayQuotes'
import { Period } from '@/components/quotes/charts/hub/periods'
import { barNumbers } from '@/components/quotes/charts/series/seriesDays'
import { figureOrZero } from '@/dictionaries/market/values'
import { joinPages } from '@/dictionaries/series/joinPages'
import { getBarRows } from '@/market_data/history/bars'
import { getKLineDataByDateRange } from '@/market_data/history/fetches'

export interface Bar {
  date: number
  close: number
  volume: number
  preclose: number
}

export interface History {
  period: number
  /** The bars that the first windows need, then those of the range. */
  bars: Bar[]
  /** The index of the range's first bar. */
  start: number
  /** The newest day, as far as it is in the last bar. */
  lastDay?: Bar
}

export interface HistoryRequest extends BarRange {
  symbol: string
  /** The longest window. */
  reach: number
  hasToday: boolean
}

const fields = 'close_px,business_amount,preclose_px'

const toBars = (rows: readonly number[][]) =>
  rows.map(
    ([date, close, volume, preclose]) =>
      ({ date, close, volume: figureOrZero(volume), preclose }) as Bar,
  )

const barNumber = (period: number, date: number) => barNumbers[period]?.(date) ?? date

/** Nothing for a range without bars. */
export async function loadHistory(request: HistoryRequest): Promise<History | undefined> {
  const { symbol, period, startDate, endDate, reach, hasToday } = request
  const page = async (span: { period: number; count: number; date?: number }) =>
    toBars(await getBarRows({ symbol, fields, mode: 1, ...span }))

  const [inRange, before, days] = await Promise.all([
    getKLineDataByDateRange({ symbol, period, startDate, endDate, fields }).then(toBars),
    // The page may end with the range's first bar.
    page({ period, count: reach + 1, date: startDate }),
    hasToday && period !== Period.Day ? page({ period: Period.Day, count: 1 }) : undefined,
  ])
  if (!inRange.length) return undefined
  const bars = joinPages([before, inRange], ({ date }) => barNumber(period, date))
  return { period, bars, start: bars.length - inRange.length, lastDay: (days ?? inRange).at(-1) }
}

/** The bars with the present day in the last one, or in a new one behind it. */
export function withDay({ period, bars, lastDay }: History, day?: DayBar): Bar[] {
  const last = bars.at(-1)!
  if (!day || day.date < (lastDay ?? last).date) return bars
  const { date, close, volume } = day
  if (barNumber(period, date) > barNumber(period, last.date))
    return [...bars, { date, close, volume, preclose: last.close }]
  // A server may have counted more than this push, which is then the older one.
  const grown = Math.max(0, volume - (lastDay?.date === date ? lastDay.volume : 0))
  return bars.with(-1, { ...last, date, close, volume: last.volume + grown })
}

import type { InfoBoard } from '@/chart_engine'
import type { TradePointEvent } from '../drawings/useTradePoints'
import type { ChartEvents, ChartProps } from '../hub/types'
import type { SelectionEvent } from '../statistics/useIntervalSelection'

export interface TrendChartProps extends ChartProps {
  /** One day by the minute, several, or the trades of one. */
  currentType: number
  trendDayCount: number
  subIndexType: string
  flipCoordinates: boolean
  isDrawAverageLineTrend: boolean
  /** The price axis: 0 around the previous close, 1 up to the limits, 2 as high as the prices. */
  splitType: number
  businessTrendType?: number
  KLineInfoBoard: InfoBoard
  /** The day is one that is played again. A chart stays live or replayed as it was made. */
  isPlayBack?: boolean
}

/** What a day's data depend on. Without more it is one day by the minute. */
export type DayProps = ChartProps & Partial<TrendChartProps>

export type TrendChartEvents = Pick<
  ChartEvents,
  | SelectionEvent
  | TradePointEvent
  | 'changeCurrentType'
  | 'decreaseTrendWindowCount'
  | 'isMouseOnClient'
  | 'delayClick'
>

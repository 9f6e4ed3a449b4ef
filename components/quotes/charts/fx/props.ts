import type { SeriesOption } from '@/app_shell/store/chart'
import type { InfoBoard } from '@/chart_engine'
import type { ChartProps } from '../hub/types'
import type { HistoryTickSource } from './history/sources'

interface TickChartProps extends ChartProps {
  /** The price axis: 0 around the reference, 2 as high as the prices. */
  splitType: number
  KLineInfoBoard: InfoBoard
}

export interface GlobalTickChartProps extends TickChartProps {
  /** The lines that are shown, in their order. */
  globalForeignTickDataOptions: readonly string[]
}

export interface ForeignTickChartProps extends TickChartProps {
  /** All lines, with a mark on those that are shown. */
  dataOptions: readonly SeriesOption[]
}

export interface HistoryTickChartProps extends ForeignTickChartProps {
  /** A chart keeps the one that it was made with. */
  source: HistoryTickSource
}

import type { SeriesOption } from '@/app_shell/store/chart'
import type { SplitChartProps } from '../frame/useSplitChart'
import type { HistoryTickSource } from './history/sources'

export interface GlobalTickChartProps extends SplitChartProps {
  /** The lines that are shown, in their order. */
  globalForeignTickDataOptions: readonly string[]
}

export interface ForeignTickChartProps extends SplitChartProps {
  /** All lines, with a mark on those that are shown. */
  dataOptions: readonly SeriesOption[]
}

export interface HistoryTickChartProps extends ForeignTickChartProps {
  /** Where the prices come from. A chart keeps the source that it was made with. */
  source: HistoryTickSource
}

import type { InfoBoard } from '@/chart_engine'
import type { TradePointEvent } from '../drawings/useTradePoints'
import type { ChartEvents, ChartKind, ChartProps } from '../hub/types'
import type { IndexManager } from '../indicators/indexManager'
import type { SelectionEvent } from '../statistics/useIntervalSelection'
import type { BarChartDescription } from './descriptions'

export interface KlineChartProps extends ChartProps {
  /** A chart stays of the kind that it was made as. */
  description: BarChartDescription
  /** A period of bars. */
  periodTypeKline: number
  /** 0 as traded, 1 adjusted forward, 2 backward. */
  right: number
  /** 1 close line, 2 bars, 3 candles, 5 tower line. */
  drawType: number
  /** Price gaps to mark. */
  gapAmount: number
  flipCoordinates: boolean
  mainIndexTypeKline: string
  mainIndexShowKline: boolean
  subIndexType: string
  windowCount: number
  zoomIndex: number
  isLockKlineCount: boolean
  klineRequestCount: number
  businessKlineType?: number
  incomePrecision?: number
  indexManager: IndexManager
  isChangeSubTypeFromIndexTitle: boolean
  KLineInfoBoard: InfoBoard
}

/** What the bars of a chart depend on. A chart without indicator windows has no manager of them. */
export type BarsProps = ChartProps &
  Pick<KlineChartProps, 'periodTypeKline' | 'right' | 'businessKlineType' | 'incomePrecision'> &
  Partial<Pick<KlineChartProps, 'klineRequestCount' | 'indexManager'>> & {
    description: { kind: ChartKind }
    /** Shares in a hand, where they are not simply those that the quote tells. */
    handOf?: (quoted?: number) => number
  }

export interface KlineChartEvents extends Pick<
  ChartEvents,
  | 'changeCurrentType'
  | SelectionEvent
  | TradePointEvent
  | 'changeSubIndex'
  | 'changeSubTypeFromIndexTitle'
  | 'changeWindowCount'
  | 'increaseWindowCount'
  | 'decreaseWindowCount'
> {
  /** The user made the bars wider or narrower. */
  changeZoomIndex: [level: number]
}

import type { EmitFn } from 'vue'
import type { StockCodeKey } from '@/contract/security'
import type { SeriesOption } from '@/app_shell/store/chart'
import type { PriceBar } from '@/chart_engine'
import type { IndexManager } from '../indicators/indexManager'
import type { KlineInfoData } from '../info_board/types'

/** What the hub can show of a security. Two kinds of bonds differ only in their fields. */
export type ChartKind =
  | 'TREND'
  | 'KLINE'
  | 'FUND'
  | 'FUNDTREND'
  | 'INTERBANKRATE'
  | 'FOREIGNTICK'
  | 'FOREIGNHISTORYTICK'
  | 'GOLBALFOREIGNTICK'
  | 'GOLBALFOREIGNHISTORYTICK'
  | 'BONDTICKCHART'
  | 'DBONDTICK'
  | 'BONDKLINECHART'
  | 'DBONDKLINE'

/** A trade to mark on the chart. */
export interface TradePoint {
  /** 0 has the first mark, anything else the second. */
  type: number
  price: number
  /** YYYYMMDD and HHMM. */
  date: number
  time?: number
  color: string
  id: string
}

/** The bars or points between two moments that the user chose. */
export interface IntervalSelection {
  type: 'kline' | 'trend'
  data: readonly PriceBar[]
  px_precision: number
  sharesPerHand?: number
}

/** Where the statistics of a selection stand. */
export interface StatisticsModalState {
  visible: boolean
  x?: number
  y?: number
  symbol?: StockCodeKey
}

/** What a screen tells its charts. */
export interface ChartHubProps {
  stockCodeKey: StockCodeKey
  /** The period: below 0 within a day, above it bars. */
  currentType?: number
  /** Days that stand side by side. */
  trendDayCount?: number
  /** Indicators below the day and below the bars; none without a name. */
  trendSubIndexType?: string
  klineSubIndexType?: string
  /** Windows of a chart, the prices included. */
  windowCount?: number
  /** The screen by its number, which decides what a chart offers; 1 is the page of one security. */
  featureType?: number
  /** The number of bars in view stays when other data come. */
  isLockKlineCount?: boolean
  indexManager?: IndexManager
  /** The next indicator was chosen in the chart itself, which shows it already. */
  isChangeSubTypeFromIndexTitle?: boolean
  /** Bars of one request. */
  klineRequestCount?: number
  modalData?: StatisticsModalState
  startDate?: string
  endDate?: string
  salePointsData?: readonly TradePoint[]
  /** The series of securities that have several: 1 middle, 2 buying, 3 selling. */
  businessKlineType?: number
  businessTrendType?: number
  /** Decimals of the bars, in place of those of the market. */
  incomePrecision?: number
  /** Lines of the charts of ticks. */
  globalForeignTickDataOptions?: readonly string[]
  globalForeignHistoryTickDataOptions?: readonly SeriesOption[]
  foreignTickDataOptions?: readonly SeriesOption[]
  foreignHistoryTickDataOptions?: readonly SeriesOption[]
  goldForeignTickDataOptions?: readonly SeriesOption[]
  /** Toolbars stay on their charts instead of the hub's corner. */
  chartToolbarMountOnCanvas?: boolean
  /** Takes the toolbar of the charts of ticks. */
  chartToolbarHost?: HTMLElement | null
  /** The day is one of the past, played again. */
  isPlayBack?: boolean
}

/** What happens in a chart. The hub hands it on to the screen. */
export interface ChartEvents {
  changeCurrentType: [code: number]
  changeSubIndex: [name: string]
  /** The next change of the indicator comes from the chart. */
  changeSubTypeFromIndexTitle: [isFromTitle: true]
  changeWindowCount: [count: number]
  increaseWindowCount: []
  decreaseWindowCount: []
  decreaseTrendWindowCount: []
  selectData: [selection: IntervalSelection]
  changeStaticticsModalVisible: [state: StatisticsModalState]
  changeStartDate: [date: string]
  changeEndDate: [date: string]
  onPointsClick: [id: string, event: MouseEvent]
  onPointsMove: [id: string | undefined, event: MouseEvent]
  isMouseOnClient: [isInside: boolean]
  delayClick: [reason?: unknown]
  /** The record under the cursor. */
  handlerColumnData: [record: KlineInfoData]
}

/** A chart's `emit`, for a composable that tells some of its events. */
export type ChartEmit<Told extends keyof ChartEvents> = EmitFn<Pick<ChartEvents, Told>>

export interface ChartHubEvents extends ChartEvents {
  /** Told again whenever the security, the period or the screen changes. */
  chartType: [kind: ChartKind | '']
  /** The period of the bars. */
  period: [code: number]
}

/** What every chart of the hub gets. */
export interface ChartProps {
  stockCodeKey: StockCodeKey
  /** The user sees the view. */
  isActive: boolean
  /** This is the kind of chart that the hub shows. */
  isShown: boolean
  featureType: number
  modalData?: StatisticsModalState
  /** The borders of the statistics, as "YYYY-MM-DD". */
  startDate?: string
  endDate?: string
  salePointsData?: readonly TradePoint[]
}

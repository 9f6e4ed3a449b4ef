import type { StockCodeKey } from '@/contract/security'
import type { BarSeries, KLineDataPacket, PriceBar } from './bars'
import type { ChartEventId, EventRecord, EventRegistration } from './events'
import type { FrameSet, WindowFrame } from './frame'
import type {
  IndicatorArgument,
  IndicatorParameters,
  StoredIndicatorParameters,
  WindowIndicator,
} from './indicator'
import type { ChartPainter } from './painter'
import type { Viewport } from './viewport'

export interface Point {
  X: number | null
  Y: number | null
}

/** What the floating data window is told of the cross cursor. */
export interface InfoBoardPoint extends Partial<PriceBar> {
  /** The container's `ClassName`. */
  chartType: string
  /** There is no record under the cursor. */
  isEmpty: boolean
}

/** The floating data window beside a chart. */
export interface InfoBoard {
  IsGlobalShowTooltipBoard?: boolean
  CreateInfoBoard(point: InfoBoardPoint, container: ChartContainer): void
  SetIsShowTooltip(container: ChartContainer, shown: boolean): void
}

/** An indicator drawn over a window with a value range of its own. */
export interface OverlayIndicator {
  Identify: string
  Frame: WindowFrame
  ChartPaint: ChartPainter[]
  Scprit?: WindowIndicator
  UpdateFrameMaxMin(): void
}

export interface SelectRectData {
  Data: BarSeries | null
  REDarorContainer: ChartContainer | null
  /** Bar indexes, `Start` not above `End`. */
  Start: number
  End: number
  /** Canvas pixels. */
  XStart: number
  XEnd: number
  Stock: { Symbol: string; Name: string }
}

/**
 * How much has to be drawn: what follows the pointer; the newest point besides; everything.
 */
export type RedrawLevel = 'cursor' | 'light' | 'full'

/** What every chart kind offers. */
export interface ChartContainer {
  ClassName: string
  Symbol: string
  Name: string
  Period: number
  StockCodeKey?: StockCodeKey
  SymbolTypeCode?: string
  Px_precision?: number | null
  FeatureType: number
  LanguageID: number
  readonly viewport: Viewport
  readonly Frame: FrameSet
  readonly Canvas: CanvasRenderingContext2D
  readonly UIElement: HTMLCanvasElement
  readonly ChartPaint: ChartPainter[]
  readonly OverlayChartPaint: ChartPainter[]
  WindowIndex: (WindowIndicator | undefined)[]
  SourceData: BarSeries | null
  /** The cursor's slot, counted from the first visible one; the pointer gives it a fraction. */
  CursorIndex: number
  LastPoint: Point
  IsFund?: boolean
  HasData: boolean
  KLineInfoBoard: InfoBoard | null
  CustomIndexParamsData: Map<string, IndicatorParameters>

  AddEventCallback(record: EventRecord): void
  RemoveEventCallback(id: ChartEventId): void
  GetEventCallback(id: ChartEventId): EventRegistration | null

  /** Asks for a draw; all wishes within the throttle make one. */
  Draw(level?: RedrawLevel): void
  DrawStart(): void
  DrawDynamicInfo(): void
  UpdateFrameMaxMin(): void
  IsKLineContainer(): boolean
  IsMinuteContainer(): boolean
  SetLanguage(name: 'CN' | 'EN'): void
  /** Ends everything: listeners, timers, elements. */
  dispose(): void
}

/** What the K-line kinds offer beyond that. */
export interface KLineContainer extends ChartContainer {
  IsApiPeriod: boolean
  Right: number
  PageSize: number
  ZoomIndex: number
  KLineDrawType: number
  isLockKlineCount: boolean
  ShowMainFrameIndex: boolean
  HasDownloadedAllData: boolean
  IsEnlargedIndex: boolean

  SetData(packet: KLineDataPacket): void
  AppendData(packet: KLineDataPacket): void
  UpdateLastData(packet: KLineDataPacket, replace: boolean): void
  ChangePeriod(
    period: number,
    option?: { KLine?: { DrawType?: number }; Reload?: boolean | 0 | 1 },
  ): void
  ChangeRight(right: number): void
  ChangeSymbol(symbol: string): void
  ChangeIndex(window: number, name: string): void
  ChangeIndexWindowCount(count: number, names: string[], selected?: number): void
  RemoveIndexWindow(window: number): void
  DrawEnlargedIndex(name: string): void
  ResetEnlargedIndex(names: string[], selected?: number): void
  UpdateWindowIndexByIndexArgs(window: number, args: IndicatorArgument[]): void
  UpdateIndexStyleByArgs(window: number, styles: StoredIndicatorParameters['stylesArgs']): void
  ResetIndexParams(window: number, parameters: StoredIndicatorParameters): void
  SetIndexParams(window: number, parameters: StoredIndicatorParameters): void
  UpdateIndexParams(mainName: string, table?: Record<string, StoredIndicatorParameters>): void
  ChangeCoordinateType(type: number): void
  ChangeKLineDrawType(type: number, redraw?: boolean): void
  ChangeGapAmount(amount: number): void
  SetZoomIndex(index: number): void
  SetIsLockKlineCount(locked: boolean, zoomIndex?: number): void
  GetChartStatus(): unknown
}

import type { InfoBoard } from './container'
import type { CustomLine } from './frame'
import type { StoredIndicatorParameters } from './indicator'
import type { RequestHost } from './requests'

export interface WindowOption {
  /** The key of an indicator definition. */
  Index?: string
  /** A script of one's own instead. */
  Script?: string
  Name?: string
  Args?: { Name: string; Value: number }[]
  /** A script that a server has supplied, where there is no `Script`. The engine computes it like any other. */
  API?: Pick<WindowOption, 'Name' | 'Script' | 'Args'>
  /** The buttons of the window's toolbar. */
  Modify?: boolean
  Change?: boolean
  Close?: boolean
  /** CSS pixels. */
  TitleHeight?: number
  StringFormat?: number
  FloatPrecision?: number
}

export interface AxisOption {
  SplitCount?: number
  StringFormat?: number
  IsShowLeftText?: boolean | 0 | 1
  IsShowRightText?: boolean | 0 | 1
  /** Weight among the windows' heights. */
  Height?: number
  Custom?: CustomLine[]
  RightTextFormat?: number
  /** CSS pixels. */
  BottomSpace?: number
}

export interface KLineOption {
  Right?: number
  Period?: number
  PageSize?: number
  IsShowTooltip?: boolean
  DrawType?: number
  DragMode?: number
  GapAmount?: number
  ZoomType?: number
  ZoomIndex?: number
  isLockKlineCount?: boolean
  LockKlineCount?: number
  IsShowMaxMinPrice?: boolean
  IsShowStatistics?: boolean
  /** The layers of events to mark on the bars. */
  Info?: string[]
  MainLineColorIndex?: number
  OverlayLineColorIndex?: number
}

export interface MinuteLineOption {
  IsShowVolBar?: boolean | 0 | 1
  IsDrawAreaPrice?: boolean | 0 | 1
  IsDrawAverageLine?: boolean | 0 | 1
  IsShowLead?: boolean | 0 | 1
  IsShowAveragePrice?: boolean | 0 | 1
  SplitType?: number
}

/** A remark that crosses the chart from right to left. */
export interface Barrage {
  Text: string
  Color?: string
}

/** What a screen asks of a chart. Lengths are CSS pixels. */
export interface ChartOption<Type extends string = string> extends RequestHost {
  /** The kind of chart. */
  Type: Type
  /** An option without a symbol is refused. */
  Symbol?: string
  Windows?: WindowOption[]
  Frame?: AxisOption[]
  Border?: { Left?: number; Right?: number; Top?: number; Bottom?: number }
  KLine?: KLineOption
  KLineTitle?: { IsShow?: boolean }
  MinuteLine?: MinuteLineOption
  MinuteTitle?: { IsShowName?: boolean | 0 | 1; IsShowDate?: boolean }
  Minute?: { IsShowTooltip?: boolean | 0 | 1 }
  CorssCursorInfo?: {
    Left?: number
    Right?: number
    Bottom?: number
    IsShowCorss?: boolean
    RightTextFormat?: number
  }
  IsShowCorssCursorInfo?: boolean
  DragDownload?: { Day?: { Enable?: boolean }; Minute?: { Enable?: boolean } }
  Toolbar?: { ShowRange?: boolean; ShowExport?: boolean }
  IndexParams?: Record<string, StoredIndicatorParameters>
  KLineInfoBoard?: InfoBoard
  IsGlobalShowTooltipBoard?: boolean
  /** 1 marks a chart of the quote page. */
  FeatureType?: number
  CoordinateType?: number
  /** The bars arrive in the chosen period and adjustment. */
  IsApiPeriod?: boolean
  ShowMainFrameIndex?: boolean
  SelectRectRightMenu?: boolean
  IsShowRightMenu?: boolean | 0 | 1
  IsShowStatistics?: boolean | 0 | 1
  IsShowBeforeData?: boolean
  IsKlineShowAll?: boolean
  DayCount?: number
  ZoomIndex?: number
  IsAutoUpdate?: boolean
  AutoUpdateFrequency?: number
  EnableScrollUpDown?: boolean
  /** False leaves the wheel to the page. */
  EnableWheel?: boolean
  DisableMouse?: boolean
  CorssCursorTouchEnd?: boolean
  Language?: 'CN' | 'EN'
  SplashTitle?: string
  /** Paints above an intraday chart, by their class. Its tooltip is always there. */
  ExtendChart?: { Name: string; BarrageList?: readonly Barrage[] }[]
  Overlay?: { Symbol: string; Color?: string }[]
}

/*
 * Translates a screen's parameters into the option object from which the engine makes a chart. A
 * table maps kinds to builders; a kind that is not in it gets history bars. Builders for a single
 * day, for ticks and for bars set borders, axes and toolbar, and buildChartOption then adds the
 * fields that all charts share. The same table gives the compiler the engine's type name for each
 * kind, so its keys and the builders' types matter beyond the lookup.
 */
import type { AxisOption, ChartOption, InfoBoard, StoredIndicatorParameters } from '@/chart_engine'
import { Feature } from '@/dictionaries/features'
import type { ChartKind } from '../hub/types'
import type { IndexManager } from '../indicators/indexManager'
import type { EngineKind } from './useEngineChart'

/**
 * The empty string stands for parameters that name no kind, and is the default in
 * buildChartOption.
 */
type Kind = ChartKind | 'MULTITICK' | ''

export interface ChartOptionParams<Own extends Kind = Kind> {
  /** Every kind without a chart of its own has bars. */
  trendOrKline?: Own
  symbol?: string
  featureType?: number
  KLineInfoBoard?: InfoBoard
  indexParams?: Record<string, StoredIndicatorParameters>

  // Within a day
  subIndexType?: string
  dayCount?: number
  isDrawAverageLine?: boolean
  isShowBeforeData?: boolean
  IsShowLead?: boolean
  splitType?: number
  coordinateTypeTrend?: number

  // Bars
  right?: number
  /** The period by the engine's own number. */
  period?: number
  drawType?: number
  gapAmount?: number
  pageSize?: number
  /**
   * One when left out.
   */
  windowCount?: number
  yAxisTextDirection?: 'LEFT' | 'RIGHT'
  coordinateTypeKline?: number
  mainIndexType?: string
  /**
   * Supplies the indicator windows below the bars; without it Windows stays undefined.
   */
  indexManager?: IndexManager
  volIndexType?: string
  showMainFrameIndex?: boolean
  zoomIndex?: number
  isLockKlineCount?: boolean
  /**
   * Read for bars only, where leaving it out means true.
   */
  IsShowTooltip?: boolean
}

type Build<Type extends EngineKind> = (params: ChartOptionParams) => ChartOption<Type>

/** The page of one security has a title above its charts; elsewhere the screen has one. */
const isQuotePage = ({ featureType }: ChartOptionParams) => featureType === Feature.QuotePage

/** The room above a screen's chart, in px: "导出" stands in the corner, where the line must not reach. */
const TOOLBAR_ROOM = 20

/**
 * Three frames, of which the first can be adjusted: `main` is spread last, so it can add fields or
 * replace the two defaults.
 */
const axes = (main: AxisOption = {}): AxisOption[] => [
  { SplitCount: 5, StringFormat: 0, ...main },
  { SplitCount: 3, StringFormat: 0 },
  { SplitCount: 3, StringFormat: 0 },
]

/**
 * Without a sub-indicator the list of windows is empty. The top border is 30 px on the page of one
 * security and 20 px elsewhere.
 */
const withinDay: Build<'分钟走势图'> = (params) => ({
  Type: '分钟走势图',
  Windows: params.subIndexType ? [{ Index: params.subIndexType, Modify: true, Change: true }] : [],
  IsAutoUpdate: true,
  DayCount: params.dayCount,
  IsShowCorssCursorInfo: false,
  IsShowRightMenu: true,
  IsShowBeforeData: params.isShowBeforeData,
  CoordinateType: params.coordinateTypeTrend,
  IndexParams: params.indexParams,
  Toolbar: { ShowRange: false, ShowExport: true },
  MinuteLine: {
    IsShowLead: params.IsShowLead,
    IsDrawAreaPrice: false,
    IsDrawAverageLine: params.isDrawAverageLine,
    SplitType: params.splitType,
  },
  Minute: { IsShowTooltip: false },
  Border: { Left: 60, Right: 60, Bottom: 25, Top: isQuotePage(params) ? 30 : TOOLBAR_ROOM },
  CorssCursorInfo: { IsShowCorss: false },
  Frame: axes(),
})

/**
 * The spread is shallow, so each nested object given here replaces the whole one from withinDay.
 * Border is therefore spread again to keep Right, Bottom and Top, IsShowCorss is repeated, and one
 * frame takes the place of three.
 */
const fundWithinDay: Build<'分钟走势图'> = (params) => {
  const option = withinDay(params)
  return {
    ...option,
    IsShowStatistics: false,
    Border: { ...option.Border, Left: 10 },
    CorssCursorInfo: { IsShowCorss: false, RightTextFormat: 1 },
    Frame: [
      {
        SplitCount: 5,
        StringFormat: 0,
        RightTextFormat: 1,
        IsShowLeftText: false,
        IsShowRightText: true,
      },
    ],
  }
}

interface TickLook {
  /** The user may choose the days. */
  hasRange?: boolean
  /** Percentages stand on the right. */
  hasRightAxis?: boolean
  /**
   * Unlike the two flags above, this is not taken out of the look but passes into the option as it
   * is.
   */
  IsGlobalShowTooltipBoard?: boolean
}

/**
 * Works in two steps: the look is fixed once, when the table of builders is made, and the
 * parameters come with each chart. Without a right axis the right border shrinks from 60 to 10 px
 * and the first frame hides its right texts. The rest of the look is spread last, so it would win
 * over a field set above it.
 */
const ticks =
  <Type extends EngineKind>(
    Type: Type,
    { hasRange = false, hasRightAxis = false, ...more }: TickLook,
  ): Build<Type> =>
  (params) => ({
    Type,
    IsAutoUpdate: true,
    IsShowCorssCursorInfo: false,
    IsShowRightMenu: true,
    Toolbar: { ShowRange: hasRange, ShowExport: true },
    MinuteLine: { SplitType: params.splitType },
    CorssCursorInfo: { IsShowCorss: false },
    Border: {
      Left: 60,
      Right: hasRightAxis ? 60 : 10,
      Bottom: 25,
      Top: !isQuotePage(params) ? TOOLBAR_ROOM : 10,
    },
    Frame: axes(hasRightAxis ? {} : { IsShowRightText: false }),
    ...more,
  })

interface BarLook<Type> {
  Type: Type
  /** Which side has the price texts. */
  side?: 'LEFT' | 'RIGHT'
  /**
   * Top is left out because bars sets it to 0 for both charts.
   */
  border: { Left: number; Right: number; Bottom: number }
  hasRange: boolean
}

/**
 * Shared by history bars and interbank rates, which differ only in what BarLook carries.
 */
function bars<Type extends EngineKind>(
  params: ChartOptionParams,
  { Type, side, border, hasRange }: BarLook<Type>,
): ChartOption<Type> {
  // An undefined side makes both flags false, so no price texts are shown on either side.
  const texts = { IsShowLeftText: side === 'LEFT', IsShowRightText: side === 'RIGHT' }
  return {
    Type,
    DragDownload: { Day: { Enable: true }, Minute: { Enable: true } },
    Windows: params.indexManager?.getSubWindowData(
      params.windowCount ?? 1,
      params.mainIndexType,
      params.volIndexType,
    ),
    IsShowCorssCursorInfo: true,
    Border: { ...border, Top: 0 },
    CorssCursorInfo: { IsShowCorss: false },
    IsGlobalShowTooltipBoard: true,
    CoordinateType: params.coordinateTypeKline,
    Toolbar: { ShowRange: hasRange, ShowExport: true },
    IndexParams: params.indexParams,
    ShowMainFrameIndex: params.showMainFrameIndex,
    Frame: [{ ...texts }, { ...texts }],
    KLine: {
      Right: params.right,
      Period: params.period,
      PageSize: params.pageSize,
      IsShowTooltip: params.IsShowTooltip ?? true,
      DrawType: params.drawType,
      DragMode: 2,
      GapAmount: params.gapAmount,
      ZoomType: 1,
      ZoomIndex: params.zoomIndex,
      isLockKlineCount: params.isLockKlineCount,
    },
    KLineTitle: { IsShow: false },
    IsApiPeriod: true,
  }
}

/**
 * LEFT gives borders of 60 and 10 px, RIGHT 0 and 60, and no direction 0 and 10. Only KLINE and
 * FUND get the range in the toolbar and the taller bottom border; other kinds that end up here,
 * such as a missing one, get neither.
 */
const history: Build<'历史K线图'> = (params) => {
  const { yAxisTextDirection: side, trendOrKline } = params
  const isKline = trendOrKline === 'KLINE' || trendOrKline === 'FUND'
  const border = {
    Left: side === 'LEFT' ? 60 : 0,
    Right: side === 'RIGHT' ? 60 : 10,
    Bottom: isKline ? 25 : 15,
  }
  return bars(params, { Type: '历史K线图', side, border, hasRange: isKline })
}

/**
 * The side follows from the page and not from yAxisTextDirection, which has no effect here: prices
 * stand on the right on the page of one security and on the left elsewhere.
 */
const interbankRate: Build<'银行间利率'> = (params) => {
  const isRight = isQuotePage(params)
  const border = { Left: isRight ? 0 : 60, Right: isRight ? 60 : 10, Bottom: 15 }
  const side = isRight ? 'RIGHT' : 'LEFT'
  return bars(params, { Type: '银行间利率', side, border, hasRange: true })
}

/**
 * Left without a type annotation on purpose of inference: EngineKindOf reads the keys and each
 * builder's return type, and a wider record type would lose both.
 */
const options = {
  TREND: withinDay,
  FUNDTREND: fundWithinDay,
  GOLBALFOREIGNTICK: ticks('国际外汇Tick图', { hasRightAxis: true }),
  GOLBALFOREIGNHISTORYTICK: ticks('国际外汇历史Tick图', { hasRightAxis: true, hasRange: true }),
  MULTITICK: ticks('多线Tick图', { IsGlobalShowTooltipBoard: false }),
  FOREIGNTICK: ticks('外汇Tick图', { IsGlobalShowTooltipBoard: true }),
  FOREIGNHISTORYTICK: ticks('外汇历史Tick图', { IsGlobalShowTooltipBoard: true, hasRange: true }),
  INTERBANKRATE: interbankRate,
}

/** The engine's own name of a kind. */
export type EngineKindOf<Own extends Kind> = Own extends keyof typeof options
  ? ReturnType<(typeof options)[Own]>['Type']
  : '历史K线图'

/** How a chart of a kind looks on its screen, with the user's settings. */
export function buildChartOption<Own extends Kind = ''>(
  params: ChartOptionParams<Own>,
): ChartOption<EngineKindOf<Own>> {
  // The wider type allows a lookup by any kind and admits that the result may be undefined, which
  // the fallback to history handles.
  const builders: Partial<Record<Kind, Build<EngineKind>>> = options
  const option = (builders[params.trendOrKline ?? ''] ?? history)(params)
  // The builder's option is spread first, so the shared fields below it win. Type is assigned
  // again only to narrow it for the compiler; its value stays the same.
  return {
    ...option,
    Type: option.Type as EngineKindOf<Own>,
    Symbol: params.symbol,
    FeatureType: params.featureType,
    KLineInfoBoard: params.KLineInfoBoard,
    SelectRectRightMenu: true,
    // On the page of a security the wheel leads to the next one.
    EnableWheel: !isQuotePage(params),
  }
}

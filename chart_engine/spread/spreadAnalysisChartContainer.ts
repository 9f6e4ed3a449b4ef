/*
 * Holds the points of a spread and the view over them, shown in one or two windows. Create comes
 * first, as it makes the cursor, the main window and its painter. Each later packet with data
 * replaces the whole series, joined from the oldest day to the newest, and is handed to the
 * subject. Then bindWindows gives the windows the time axis for minutes or days, sets how many
 * points are in view and draws. The viewport is shared with the series, so counts are written into
 * it instead of a new one being made.
 */
import { Calculation, plainWeights, type SpreadFormula } from '@/dictionaries/series/spread'
import { KLineDateAxisSplitOperator } from '../axis/klineDateAxis'
import { LAST_ZOOM_LEVEL } from '../constants/zoom'
import { REDarorContainer } from '../container/redarorContainer'
import { dropRange } from '../container/valueRanges'
import { CrossCursor } from '../cursor/crossCursor'
import { BarSeries } from '../data/barSeries'
import { Windows } from '../frame/frameSet'
import { DaySubject } from '../intraday/daySubject'
import { GetDevicePixelRatio } from '../pixel'
import { TITLE_ROW } from '../title/klineTitle'
import { REDAROR_EVENT_ID as EVENT } from '../types'
import { isNewestInView, showNewest, zoomTo } from '../viewport'
import {
  SpreadPercentAxisSplitOperator,
  SpreadTimeAxisSplitOperator,
  SpreadValueAxisSplitOperator,
  spreadDays,
} from './spreadAxes'
import {
  SpreadChartType,
  type SpreadChart,
  type SpreadDataPacket,
  type SpreadPoint,
} from './spreadChart'
import { SpreadCursorTimeFormat, SpreadCursorValueFormat } from './spreadFormats'
import { SpreadAnalysisFrame } from './spreadFrame'
import { ChartSpreadAnalysisAreaLine, ChartSpreadAnalysisOverlayLine } from './spreadPaints'
import { SpreadTitlePainting } from './spreadTitle'

/** Free space above and below the values, in CSS pixels. The lower one holds the times. */
const TOP_SPACE = 15
const BOTTOM_SPACE = 26
/** The weight of a window's height. */
const HEIGHT = 50

/** The difference or ratio of two legs, by minutes or by days; on request a second window has the legs' own changes. */
export class SpreadAnalysisChartContainer
  extends REDarorContainer<SpreadAnalysisFrame>
  implements SpreadChart
{
  override ClassName = 'SpreadAnalysisChartContainer'
  override IsShowStatistics = false
  override IsShowExportToolbar = false
  readonly subject = new DaySubject()
  readonly Frame = new Windows<SpreadAnalysisFrame>(this)
  readonly g_MinuteCoordinateData = this.subject.coordinate
  ChartType: number = SpreadChartType.Minutes
  /** All days fit the width; otherwise they zoom and scroll as bars do. */
  IsKlineShowAll = false
  /**
   * A lower level shows fewer days at a larger width, so zooming in counts down. It has an effect
   * only on days that need not all fit.
   */
  ZoomIndex = 11
  SpreadData: readonly SpreadPoint[] = []
  CalculateParams: SpreadFormula = { ...plainWeights, calculateType: Calculation.Difference }
  DefaultCalculateParams: SpreadChart['DefaultCalculateParams'] = plainWeights
  StockName1 = ''
  StockName2 = ''
  Symbol1Precision = 2
  Symbol2Precision = 2

  // Windows

  Create(windowCount: number): void {
    this.ChartCorssCursor = new CrossCursor(
      this,
      new SpreadCursorTimeFormat(this),
      new SpreadCursorValueFormat(),
    )
    // The main window and its painter have to be the first in their lists, since
    // RemoveOverlayTrendLine keeps just the first entries.
    const frame = this.addWindow()
    frame.YSplitOperator = new SpreadValueAxisSplitOperator(frame, this)
    this.ChartPaint.push(new ChartSpreadAnalysisAreaLine(frame, this))
    if (windowCount > 1) this.AddOverlayTrendLine()
  }

  private addWindow(): SpreadAnalysisFrame {
    const frame = new SpreadAnalysisFrame(this)
    const ratio = GetDevicePixelRatio()
    // The spaces are given in CSS pixels while the border counts device pixels: at a ratio of 2, a
    // space of 15 becomes 30.
    frame.ChartBorder.TitleHeight = TITLE_ROW * ratio
    frame.ChartBorder.TopSpace = TOP_SPACE * ratio
    frame.ChartBorder.BottomSpace = BOTTOM_SPACE * ratio
    frame.ModifyIndex = frame.ChangeIndex = frame.CloseIndex = false
    this.TitlePaint.push(new SpreadTitlePainting(frame))
    return this.Frame.add(frame, HEIGHT)
  }

  AddOverlayTrendLine(): void {
    // A second call changes nothing, otherwise another window and two more painters would be
    // added.
    if (this.Frame.SubFrame.length > 1) return
    const frame = this.addWindow()
    frame.YSplitOperator = new SpreadPercentAxisSplitOperator(frame)
    this.ChartPaint.push(
      new ChartSpreadAnalysisOverlayLine(frame, this, 'Data1', 'UpBarColor'),
      new ChartSpreadAnalysisOverlayLine(frame, this, 'Data2', 'DownBarColor'),
    )
    // The new window has no time axis yet and does not know whether days stand in slots. Binding
    // all windows again settles both, and the view stays at the newest point only if it was there
    // before.
    this.bindWindows(isNewestInView(this.viewport, this.mainLength))
  }

  RemoveOverlayTrendLine(): void {
    // Cuts the three lists back to what Create put first: the main window, its title and the area
    // line. Repeating it is harmless, but it relies on Create having run.
    this.Frame.SubFrame.length = this.TitlePaint.length = this.ChartPaint.length = 1
    this.Draw()
  }

  // Data

  /** Every packet is the whole series. Without a type, it is of the one before. */
  SetData(packet: SpreadDataPacket, chartType?: number): void {
    // Set even when the packet brings no data, so drawing may start while the old points stay.
    this.IsDrawStart = true
    if (!packet.data) return
    // Has to be asked before the series is replaced, because afterwards mainLength counts the new
    // points and a view at the old end would no longer seem to be at the newest.
    const isAtEnd = isNewestInView(this.viewport, this.mainLength)
    this.ChartType = chartType ?? this.ChartType
    this.Px_precision = packet.precision
    this.StockName1 = packet.stockName1
    this.StockName2 = packet.stockName2
    this.Symbol1Precision = packet.symbol1Precision
    this.Symbol2Precision = packet.symbol2Precision
    this.CalculateParams = packet.calculateParams
    this.DefaultCalculateParams = packet.defaultCalculateParams
    // Days arrive newest first, but the points within each run forwards. Only the order of days is
    // turned, on the new array from map, so the packet keeps its own: [3] and [1, 2] become 1, 2,
    // 3.
    const days = packet.data.map(({ dataArray }) => dataArray).reverse()
    this.SpreadData = ([] as SpreadPoint[]).concat(...days)
    // Daily points have no sessions to lay out, so the subject gets days only for minutes.
    this.subject.days = this.isDaily ? [] : spreadDays(packet.data, this.subject.coordinate)

    const series = new BarSeries(this.SpreadData, { viewport: this.viewport })
    this.subject.series = series
    this.bindWindows(isAtEnd)
    // Listeners hear of the series only when the packet holds two or more days; one with a single
    // entry, or none, ends here.
    if (days.length < 2) return
    const Stock = { Symbol: this.Symbol, Name: this.Name }
    this.mapEvent.fireWithRegistration(EVENT.RECV_MINUTE_DATA, { MinuteData: series, Stock }, this)
  }

  UpdateLastData(packet: SpreadDataPacket, chartType?: number): void {
    this.SetData(packet, chartType)
  }

  private get isDaily() {
    return this.ChartType === SpreadChartType.Days
  }
  private get zooms() {
    return this.isDaily && !this.IsKlineShowAll
  }

  private bindWindows(showsNewest: boolean) {
    // The type may change from one packet to the next, so slots and time axis are set anew in both
    // windows each time.
    for (const { Frame: frame } of this.Frame.SubFrame) {
      frame.hasSlots = this.isDaily
      frame.XSplitOperator = this.isDaily
        ? new KLineDateAxisSplitOperator(frame)
        : new SpreadTimeAxisSplitOperator(frame)
    }
    this.SetDataCount(showsNewest)
    this.Draw()
  }

  /** Without points the axes tell what they would be like. */
  override UpdateFrameMaxMin(): void {
    // Forgets the range of the data before, which would otherwise stay on the axis when no painter
    // has a range to give.
    for (const { Frame } of this.Frame.SubFrame) dropRange(Frame)
    super.UpdateFrameMaxMin()
  }

  // View

  private SetDataCount(showsNewest: boolean) {
    const { viewport, mainLength, subject } = this
    // Zoomable days take as many as the width holds at this level, other days take all points, and
    // minutes take the slots of every day. Those include minutes still to come: an older day of 2
    // points and a newest one of 241 slots give 243.
    if (this.zooms) viewport.count = this.Frame.main.CalculateCount(this.ZoomIndex)
    else if (this.isDaily) viewport.count = mainLength
    else viewport.count = subject.days.reduce((sum, { count }) => sum + count, 0)
    // Where everything is in view there is no scrolled position to keep, so the view is always put
    // back to the newest.
    if (showsNewest || !this.zooms) showNewest(viewport, mainLength)
  }

  override UpdateKlineDataOffsetWhenResize(): void {
    this.SetDataCount(isNewestInView(this.viewport, this.mainLength))
  }

  /** Minutes do not zoom: the screen is told, and may ask for fewer or more days. */
  override zoomByKey(direction: 'in' | 'out'): void {
    // For days the event follows only a zoom that took place, so none is fired at the last level
    // or when all days are shown. Minutes skip the attempt and fire every time, with 1 for in and
    // 2 for out.
    if (this.isDaily && !this.zoomTo(this.ZoomIndex + (direction === 'in' ? -1 : 1))) return
    this.mapEvent.fire(EVENT.ON_SPREADCHART_ZOOM, direction === 'in' ? 1 : 2)
  }

  private zoomTo(level: number): boolean {
    if (!this.zooms || level < 0 || level > LAST_ZOOM_LEVEL) return false
    this.ZoomIndex = level
    const { cursorDataIndex: index, viewport } = this
    const count = this.Frame.main.CalculateCount(level)
    // The last argument is the cursor's distance from the first visible point, taken with the old
    // offset. Moving the cursor to the same index afterwards keeps it on its point although the
    // slots have changed.
    zoomTo(viewport, this.mainLength, count, index - viewport.offset)
    this.cursor.move(index)
    this.refreshView()
    return true
  }

  override onViewMoved(): void {
    const { count: XPointCount, offset: DataOffset } = this.viewport
    this.mapEvent.fire(EVENT.ON_TICK_ZOOM, { XPointCount, DataOffset })
  }

  closeAt(index: number): number | undefined {
    // Undefined for an index outside the points.
    return this.SpreadData[index]?.Close
  }

  /** There are no indicators. */
  BindIndexData(): void {}
}

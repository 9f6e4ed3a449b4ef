import { drawCustomLines, drawGridLines, drawGridTexts } from '../frame/drawGrid'
import type { BaseFrame } from '../frame/windowFrame'
import { REDAROR_EVENT_ID as EVENT, type ChartPainter, type Pen, type SlotRange } from '../types'
import { paintOrder } from './paintOrder'
import type { REDarorContainer } from './redarorContainer'

/** Further right than any window: the cursor then stands on the newest visible point. */
export const OUTSIDE = 100000

type Container = REDarorContainer<BaseFrame>

const frames = (chart: Container) => chart.Frame.SubFrame.map(({ Frame }) => Frame)

/** Draws the static layer, or of it only what the newest point changed, and all that lies above. */
export function drawChart(chart: Container, level: 'light' | 'full'): void {
  for (const frame of frames(chart)) frame.split()
  const state = layoutState(chart)
  const strip = level === 'light' && state === drawnStates.get(chart) ? newestStrip(chart) : null

  if (chart.ChartSplashPaint?.IsEnableSplash) {
    drawSplash(chart)
    return
  }
  if (strip) drawStrip(chart, strip)
  else drawStaticLayer(chart)
  drawnStates.set(chart, state)

  followNewData(chart)
  drawDynamicLayer(chart, 'Draw')
  chart.mapEvent.fireWithRegistration(EVENT.CHART_STATUS, chart.GetChartStatus() ?? {}, chart)
}

/** What the last picture of the static layer looked like, apart from its newest point. */
const drawnStates = new WeakMap<Container, string>()

function layoutState(chart: Container): string {
  const { offset, count } = chart.viewport
  const ranges = frames(chart).map((frame) => [
    frame.HorizontalMax,
    frame.HorizontalMin,
    frame.CustomHorizontalInfo.map(({ Value }) => Value),
  ])
  const rest = chart.ChartPaint.map((paint) => paint.RestKey?.())
  return JSON.stringify([offset, count, chart.mainLength, ranges, rest])
}

function drawSplash(chart: Container) {
  const { pen } = startPicture(chart)
  for (const frame of frames(chart)) {
    drawGridLines(pen, frame)
    drawGridTexts(pen, frame)
  }
  chart.staticLayer.copyTo(chart.Canvas)
  chart.ChartSplashPaint!.Draw(chart.Canvas, chart)
  // The pointer is ignored behind the waiting screen, and what was drawn before it is gone.
  chart.staticLayer.isDrawn = false
  drawnStates.delete(chart)
}

function startPicture({ staticLayer, canvasSize }: Container) {
  staticLayer.clear(canvasSize.width, canvasSize.height)
  return staticLayer
}

function drawStaticLayer(chart: Container) {
  const { pen } = startPicture(chart)
  if (chart.HasData) {
    for (const frame of frames(chart)) {
      drawGridLines(pen, frame)
      drawGridTexts(pen, frame)
    }
  }
  drawPaints(chart, pen, { from: 0, to: chart.viewport.count })
  for (const frame of frames(chart)) {
    drawCustomLines(pen, frame)
    frame.SizeChange = false
  }
  chart.mapEvent.fire(EVENT.ON_CUSTOM_VERTICAL_DRAW, pen, chart)
}

function drawPaints(chart: Container, pen: Pen, slots: SlotRange) {
  chart.MaskPaint?.Draw(pen)
  for (const paint of paintOrder(chart)) drawInWindow(pen, paint, slots)
  if (chart.FeatureType === 1) chart.exrights.Draw(pen)
  for (const paint of chart.ExtendChartPaint) if (!paint.IsDynamic) paint.Draw(pen)
}

/** A value outside its window's range doesn't reach into the next window. */
function drawInWindow(pen: Pen, paint: ChartPainter, slots: SlotRange) {
  const border = paint.ChartFrame.ChartBorder
  const top = border.GetTopTitle()
  pen.save()
  pen.beginPath()
  pen.rect(border.GetLeft(), top, border.GetWidth(), border.GetBottom() - top)
  pen.clip()
  paint.Draw(pen, slots)
  pen.restore()
}

interface Strip {
  left: number
  slots: SlotRange
}

/** From the middle of the bar before the newest one on: lines between the two end there. */
function newestStrip(chart: Container): Strip | null {
  const newest = chart.mainLength - 1 - chart.viewport.offset
  if (newest < 3 || newest >= chart.viewport.count) return null
  const left = Math.floor(chart.Frame.GetXFromIndex(newest - 1))
  return { left, slots: { from: newest - 2, to: chart.viewport.count } }
}

function drawStrip(chart: Container, { left, slots }: Strip) {
  const { pen } = chart.staticLayer
  const top = chart.Frame.ChartBorder.GetTop()
  const bottom = chart.Frame.ChartBorder.GetBottom()
  const width = chart.Frame.ChartBorder.GetRight() - left
  pen.save()
  pen.beginPath()
  pen.rect(left, top, width, bottom - top)
  pen.clip()
  pen.clearRect(left, top, width, bottom - top)
  for (const frame of frames(chart)) drawGridLines(pen, frame)
  drawPaints(chart, pen, slots)
  pen.restore()
}

/** Puts the static layer on the visible canvas and draws above it what follows the pointer. */
export function drawDynamicLayer(chart: Container, by: 'Draw' | 'DrawDynamicInfo'): void {
  const pen = chart.Canvas
  chart.staticLayer.copyTo(pen)
  const dynamic = chart.ExtendChartPaint.filter(({ IsDynamic }) => IsDynamic)
  for (const paint of dynamic) if (!paint.DrawAfterTitle) paint.Draw(pen)
  chart.ChartCorssCursor?.Draw(pen)

  const titles = chart.TitlePaint.filter(({ IsDynamic }) => IsDynamic).map((title) => {
    title.CursorIndex = chart.CursorIndex
    title.FunctionName = by
    const isIndicator = title.ClassName === 'DynamicChartTitlePainting'
    title.OnDrawEvent = chart.GetEventCallback(
      isIndicator ? EVENT.ON_INDEXTITLE_DRAW : EVENT.ON_TITLE_DRAW,
    )
    return title.Draw(pen, chart)
  })
  if (by === 'Draw') {
    chart.mapEvent.fire(
      EVENT.DRAW_INDEX_TITLE,
      titles.filter((title) => title !== null),
    )
  }
  for (const paint of dynamic) if (paint.DrawAfterTitle) paint.Draw(pen)
  for (const tool of chart.tools) tool.Draw?.(pen)
}

/** Without the pointer on the chart, the cursor stands on the newest visible point. */
function followNewData(chart: Container) {
  const { X, Y } = chart.LastPoint
  if (chart.IsMouseOnChart(X, Y)) return
  if (chart.ChartCorssCursor?.DrawXYText && !chart.IsSetData) return
  chart.IsSetData = false
  chart.LastPoint = { X: OUTSIDE, Y: 0 }
  chart.CursorIndex = chart.Frame.GetXData(OUTSIDE)
  chart.tooltip.hide()
}

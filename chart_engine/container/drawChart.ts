import { REDAROR_EVENT_ID as EVENT } from '../types'
import { drawDynamicPicture, hasOnlyTitles } from './dynamicPicture'
import {
  canDrawNewest,
  drawEmptyWindows,
  drawNewest,
  drawWhole,
  framesOf,
  type Container,
} from './staticPicture'

/** Further right than any window: the cursor then stands on the newest visible point. */
export const OUTSIDE = 100000

/** What the canvas shows now. */
interface Shown {
  /** Everything that was drawn away from the newest point. */
  state: string
  /** Which points. */
  view: string
  hasOnlyTitles: boolean
}
const shown = new WeakMap<Container, Shown>()

/** Draws the chart anew, or of it only what its newest point changed. */
export function drawChart(chart: Container, level: 'light' | 'full'): void {
  if (chart.ChartSplashPaint.IsEnableSplash) return drawSplash(chart)
  followNewData(chart)

  const before = shown.get(chart)
  const view = [chart.viewport.offset, chart.viewport.count, chart.mainLength].join()
  const now = { view, state: view + stateOf(chart), hasOnlyTitles: hasOnlyTitles(chart) }
  const isLight = level === 'light' && before?.state === now.state && canDrawNewest(chart)
  if (now.hasOnlyTitles) {
    // Without the pointer the picture goes straight to the screen; the layer is made when it comes.
    chart.staticLayer.isDrawn = false
    if (isLight && before.hasOnlyTitles) drawNewest(chart, chart.Canvas)
    else {
      chart.Canvas.clearRect(0, 0, chart.canvasSize.width, chart.canvasSize.height)
      drawWhole(chart, chart.Canvas)
    }
  } else {
    if (isLight && chart.staticLayer.isDrawn) drawNewest(chart, chart.staticLayer.pen)
    else drawLayer(chart)
    chart.staticLayer.copyTo(chart.Canvas)
  }
  shown.set(chart, now)
  drawDynamicPicture(chart, 'Draw')
  if (!isLight) {
    chart.SelectRect.follow()
    chart.toolbars.refresh()
    chart.onWholeDraw()
  }
  if (now.view !== before?.view) chart.mapEvent.fire(EVENT.ON_VIEW_MOVED)
  chart.mapEvent.fireWithRegistration(EVENT.CHART_STATUS, chart.GetChartStatus() ?? {}, chart)
}

/** Draws what follows the pointer. Nothing else is drawn again. */
export function drawPointer(chart: Container): void {
  const before = shown.get(chart)
  if (!before || chart.ChartSplashPaint.IsEnableSplash) return
  if (!chart.staticLayer.isDrawn) drawLayer(chart)
  chart.staticLayer.copyTo(chart.Canvas)
  before.hasOnlyTitles = hasOnlyTitles(chart)
  drawDynamicPicture(chart, 'DrawDynamicInfo')
}

function drawLayer(chart: Container) {
  const { staticLayer, canvasSize } = chart
  staticLayer.clear(canvasSize.width, canvasSize.height)
  drawWhole(chart, staticLayer.pen)
}

/** The waiting screen: the pointer is ignored behind it, and the picture before it is gone. */
function drawSplash(chart: Container) {
  chart.Canvas.clearRect(0, 0, chart.canvasSize.width, chart.canvasSize.height)
  drawEmptyWindows(chart, chart.Canvas)
  chart.ChartSplashPaint.Draw(chart.Canvas, chart)
  chart.staticLayer.isDrawn = false
  shown.delete(chart)
}

function stateOf(chart: Container): string {
  const windows = framesOf(chart).map((frame) => [
    frame.HorizontalMax,
    frame.HorizontalMin,
    frame.Selected,
    frame.CustomHorizontalInfo.map(({ Value }) => Value),
  ])
  const marks = chart.ChartPaint.map((paint) => paint.RestKey?.())
  return JSON.stringify([windows, marks])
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

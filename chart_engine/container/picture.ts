import { StaticLayer } from '../frame/staticLayer'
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

/** What the canvas shows of a chart. */
export class Picture {
  private readonly layer = new StaticLayer()
  private shown?: {
    /** Everything that was drawn away from the newest point. It is worth reading only while nothing else changes. */
    state?: string
    /** Which points. */
    view: string
    hasOnlyTitles: boolean
  }

  constructor(private readonly chart: Container) {}

  /** Draws the chart anew, or of it only what its newest point changed. */
  draw(level: 'light' | 'full'): void {
    const { chart, layer, shown: before } = this
    if (chart.ChartSplashPaint.IsEnableSplash) return this.drawSplash()

    const view = [chart.viewport.offset, chart.viewport.count, chart.mainLength].join()
    const state = level === 'light' ? view + stateOf(chart) : undefined
    const now = { view, state, hasOnlyTitles: hasOnlyTitles(chart) }
    const isLight = state !== undefined && before?.state === state && canDrawNewest(chart)
    if (now.hasOnlyTitles) {
      // Without the pointer the picture goes straight to the screen; the layer is made when it comes.
      layer.isDrawn = false
      if (isLight && before.hasOnlyTitles) drawNewest(chart, chart.Canvas)
      else {
        chart.Canvas.clearRect(0, 0, chart.canvasSize.width, chart.canvasSize.height)
        drawWhole(chart, chart.Canvas)
      }
    } else {
      if (isLight && layer.isDrawn) drawNewest(chart, layer.pen)
      else this.drawLayer()
      layer.copyTo(chart.Canvas)
    }
    this.shown = now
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
  drawPointer(): void {
    const { chart, layer, shown } = this
    if (!shown || chart.ChartSplashPaint.IsEnableSplash) return
    if (!layer.isDrawn) this.drawLayer()
    layer.copyTo(chart.Canvas)
    shown.hasOnlyTitles = hasOnlyTitles(chart)
    drawDynamicPicture(chart, 'DrawDynamicInfo')
  }

  private drawLayer() {
    const { width, height } = this.chart.canvasSize
    this.layer.clear(width, height)
    drawWhole(this.chart, this.layer.pen)
  }

  /** The waiting screen: the pointer is ignored behind it, and the picture before it is gone. */
  private drawSplash() {
    const { chart } = this
    chart.Canvas.clearRect(0, 0, chart.canvasSize.width, chart.canvasSize.height)
    drawEmptyWindows(chart, chart.Canvas)
    chart.ChartSplashPaint.Draw(chart.Canvas, chart)
    this.layer.isDrawn = false
    this.shown = undefined
  }

  dispose(): void {
    this.layer.dispose()
  }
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

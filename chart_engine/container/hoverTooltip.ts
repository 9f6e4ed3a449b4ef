import { KLineTooltipFormat } from '../cursor/klineTooltip'
import { ChartStyleResource as style } from '../style/resource'
import type { TooltipData } from '../types'
import { createFloatingBox, showFloatingBox } from './floatingBox'
import type { REDarorContainer } from './redarorContainer'

/** The pointer rests on a bar this long before its data appear, in ms. */
const DELAY = 200
/** Distance of the box from the pointer, in CSS pixels. */
const DISTANCE = 12

type Chart = Pick<REDarorContainer, 'UIElement' | 'ChartPaint' | 'OverlayChartPaint' | 'subject'>

/** The floating box with the data of the bar under the pointer. */
export class HoverTooltip {
  readonly element: HTMLElement
  private timer: ReturnType<typeof setTimeout> | null = null
  private isPaused = false
  private isShown = false

  constructor(private readonly chart: Chart) {
    this.element = createFloatingBox(chart.UIElement, 'redaror-tooltip redaror-tooltip-skin')
    this.element.style.pointerEvents = 'none'
    this.element.style.opacity = String(style.TooltipAlpha)
  }

  /** Shows what lies at a point in canvas pixels, after the delay; hides the box where nothing does. */
  point(x: number, y: number, elementX: number, elementY: number): void {
    const record: TooltipData = {}
    const { ChartPaint, OverlayChartPaint } = this.chart
    const isFound = [...ChartPaint, ...OverlayChartPaint].some((paint) =>
      paint.GetTooltipData?.(x, y, record),
    )
    this.hide()
    if (isFound && !this.isPaused)
      this.timer = setTimeout(() => this.show(elementX, elementY, record), DELAY)
  }

  private show(x: number, y: number, record: TooltipData) {
    const { subject, UIElement } = this.chart
    const format = new KLineTooltipFormat()
    format.Value = record
    format.Symbol = subject.Symbol
    format.StockCodeKey = subject.StockCodeKey
    format.LanguageID = subject.LanguageID
    if (!format.Operator()) return
    const { Width, Height, Text } = format
    const hasRoom = x + DISTANCE + Width <= UIElement.clientWidth
    const left = hasRoom ? x + DISTANCE : x - DISTANCE - Width
    const top = Math.max(0, Math.min(y + DISTANCE, UIElement.clientHeight - Height))
    this.element.innerHTML = Text
    Object.assign(this.element.style, { width: `${Width}px`, height: `${Height}px` })
    showFloatingBox(this.element, left, top)
    this.isShown = true
  }

  /** Nothing appears beside an open menu. */
  pause(isPaused: boolean): void {
    this.isPaused = isPaused
    if (isPaused) this.hide()
  }

  hide(): void {
    if (this.timer !== null) clearTimeout(this.timer)
    this.timer = null
    if (!this.isShown) return
    this.isShown = false
    this.element.style.display = 'none'
  }

  dispose(): void {
    this.hide()
    this.element.remove()
  }
}

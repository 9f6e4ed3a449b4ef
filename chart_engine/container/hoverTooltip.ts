import { KLineTooltipFormat } from '../cursor/klineTooltip'
import { ChartStyleResource as style } from '../style/resource'
import type { TooltipData } from '../types'
import type { REDarorContainer } from './redarorContainer'

/** The pointer rests on a bar this long before its data appear, in ms. */
const DELAY = 200
/** Distance of the box from the pointer, in CSS pixels. */
const DISTANCE = 12

/** The floating box with the data of the bar under the pointer. */
export class HoverTooltip {
  readonly element = document.createElement('div')
  private timer: ReturnType<typeof setTimeout> | null = null

  constructor(private readonly chart: REDarorContainer) {
    this.element.className = 'redaror-tooltip redaror-tooltip-skin'
    Object.assign(this.element.style, {
      position: 'absolute',
      display: 'none',
      pointerEvents: 'none',
      opacity: String(style.TooltipAlpha),
    })
    chart.UIElement.parentElement?.append(this.element)
  }

  /** Shows what lies at a point in canvas pixels, after the delay; hides the box where nothing does. */
  point(x: number, y: number, elementX: number, elementY: number): void {
    const record: TooltipData = {}
    const { ChartPaint, OverlayChartPaint } = this.chart
    const isFound = [...ChartPaint, ...OverlayChartPaint].some((paint) =>
      paint.GetTooltipData?.(x, y, record),
    )
    this.hide()
    if (isFound) this.timer = setTimeout(() => this.show(elementX, elementY, record), DELAY)
  }

  private show(x: number, y: number, record: TooltipData) {
    const { Symbol, StockCodeKey, LanguageID, UIElement } = this.chart
    const format = new KLineTooltipFormat()
    Object.assign(format, { Value: record, Symbol, StockCodeKey, LanguageID })
    if (!format.Operator()) return
    const left = x + DISTANCE + format.Width > UIElement.clientWidth ? x - format.Width : x
    this.element.innerHTML = format.Text
    Object.assign(this.element.style, {
      display: 'block',
      left: `${left + (left === x ? DISTANCE : -DISTANCE)}px`,
      top: `${Math.max(0, Math.min(y + DISTANCE, UIElement.clientHeight - format.Height))}px`,
      width: `${format.Width}px`,
      height: `${format.Height}px`,
      backgroundColor: style.TooltipBGColor,
    })
  }

  hide(): void {
    if (this.timer !== null) clearTimeout(this.timer)
    this.timer = null
    this.element.style.display = 'none'
  }

  dispose(): void {
    this.hide()
    this.element.remove()
  }
}

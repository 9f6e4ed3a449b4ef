import { GetDevicePixelRatio } from '../pixel'
import { REDAROR_EVENT_ID as EVENT, type TooltipData } from '../types'
import { createFloatingBox, showFloatingBox } from './floatingBox'
import type { PointerPosition } from './pointerTool'
import type { REDarorContainer } from './redarorContainer'

/** Room that the menu needs, and how far it is moved back from an edge, in CSS pixels. */
const ROOM = { width: 100, height: 60 }
const SETBACK = 60

/** The menu of an overlaid security: it takes the security off the chart. */
export class OverlayMenu {
  private element: HTMLElement | null = null
  private symbol = ''

  constructor(
    private readonly chart: REDarorContainer,
    private readonly end: AbortSignal,
  ) {
    end.addEventListener('abort', () => this.element?.remove())
  }

  /** Opens over the overlay under the pointer, and closes where there is none. */
  open({ x, y }: PointerPosition, event: MouseEvent): void {
    const record: TooltipData = {}
    const paint = this.chart.OverlayChartPaint.find((overlay) =>
      overlay.GetTooltipData?.(x, y, record),
    )
    if (!paint || !('Symbol' in paint)) return this.hide()
    event.stopPropagation()
    this.chart.tooltip.pause(true)
    this.symbol = String(paint.Symbol)
    this.element ??= this.create()

    const border = this.chart.Frame.main.ChartBorder
    const ratio = GetDevicePixelRatio()
    const width = border.GetWidth() / ratio
    const height = border.GetHeight() / ratio
    const left = event.offsetX + ROOM.width > width ? width - SETBACK : event.offsetX
    const top = event.offsetY + ROOM.height > height ? height - SETBACK : event.offsetY
    showFloatingBox(this.element, left, top)
  }

  private create(): HTMLElement {
    const menu = createFloatingBox(this.chart.UIElement, 'DelOverlayRightMenus')
    menu.style.cursor = 'pointer'
    menu.innerHTML =
      '<div class="context-menu"><div class="context-menu-item-box">' +
      '<div class="context-menu-item rightMenus-del-overlay">删除</div></div></div>'
    menu.querySelector('.rightMenus-del-overlay')!.addEventListener('click', () => {
      this.chart.mapEvent.fire(EVENT.ON_OVERLAY_DEL, this.symbol)
    })
    document.addEventListener('click', () => this.hide(), { signal: this.end })
    return menu
  }

  private hide() {
    this.chart.tooltip.pause(false)
    if (this.element) this.element.style.display = 'none'
  }
}

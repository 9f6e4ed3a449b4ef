/*
 * Finds the overlay under the pointer and opens a menu with one entry for it; the click only fires
 * an event with the symbol, and the removal is left to its listener.
 */
import { REDAROR_EVENT_ID as EVENT } from '../types'
import type { PointerPosition, PointerTool } from './pointerTool'
import { PopupMenu, type MenuHost } from './popupMenu'
import type { REDarorContainer } from './redarorContainer'

type Chart = MenuHost & Pick<REDarorContainer, 'OverlayChartPaint' | 'mapEvent'>

/** The menu of an overlaid security: it takes the security off the chart. */
export class OverlayMenu implements PointerTool {
  private readonly menu: PopupMenu

  constructor(private readonly chart: Chart) {
    this.menu = new PopupMenu(chart, 'DelOverlayRightMenus')
  }

  openMenu(at: PointerPosition): boolean {
    const { OverlayChartPaint, mapEvent } = this.chart
    // The first overlay in list order that answers for this point wins; one without GetTooltipData
    // is passed over.
    const paint = OverlayChartPaint.find((overlay) => overlay.GetTooltipData?.(at.x, at.y, {}))
    if (!paint || !('Symbol' in paint)) return false
    const click = () => mapEvent.fire(EVENT.ON_OVERLAY_DEL, String(paint.Symbol))
    this.menu.open(at, [{ text: '删除', className: 'rightMenus-del-overlay', click }])
    return true
  }

  dispose(): void {
    // Hiding also ends the document listeners of an open menu.
    this.menu.Hide()
  }
}

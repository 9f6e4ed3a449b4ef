/*
 * Offers the commands for an interval that was just selected: zooming to it, where the chart can,
 * and its statistics. An entry acts on the chart's selection and then tells the page which command
 * was used. Statistics turn the selection into the movable band before the page hears where to
 * open its window.
 */
import { PopupMenu, type MenuEntry } from '../container/popupMenu'
import type { REDarorContainer } from '../container/redarorContainer'
import { GetDevicePixelRatio } from '../pixel'
import { REDAROR_EVENT_ID as EVENT } from '../types'
import { isPinned } from '../viewport'
import { selectData, type Interval } from './selectData'

interface At {
  x: number
  y: number
}

/** What can be done with a selected interval. Only bars can be zoomed to, and not those of a locked range. */
export class IntervalMenu {
  private readonly menu: PopupMenu

  constructor(private readonly chart: REDarorContainer) {
    this.menu = new PopupMenu(chart, 'SelectRectRightMenus', { width: 130, setback: 130 })
  }

  /** Opens at a place in canvas pixels. */
  DoModal(at: At): void {
    const { chart } = this
    const entry = (text: string, usage: string, act: (interval: Interval) => void): MenuEntry => ({
      text,
      // The interval is read at the click, not when the menu opens, because the indexes of the
      // selected bars shift when older data is put in front. The command is reported even if the
      // selection is gone by then.
      click() {
        const { interval } = chart.SelectRect
        if (interval) act(interval)
        chart.mapEvent.fire(EVENT.ON_SELECT_RECT_COMMAND, usage)
      },
    })
    const zoom = entry('区间放大', '框选放大', (bars) =>
      chart.ShowSelectData!(selectData(chart, bars)),
    )
    const measure = entry('区间统计', '框选统计', (bars) => this.openStatistics(bars, at))
    // `ShowSelectData` is missing on some charts; this check is what permits the `!` in the zoom
    // entry.
    const canZoom =
      chart.ShowSelectData && !isPinned(chart.viewport, chart.ranges.ToolbarRangeState.Locked)
    this.menu.open(at, canZoom ? [zoom, measure] : [measure], () => chart.SelectRect.Hide())
  }

  openStatistics(interval: Interval, { x, y }: At): void {
    // The page gets CSS pixels: at a ratio of 2, a place of 600, 300 is told as 300, 150.
    const ratio = GetDevicePixelRatio()
    this.Hide()
    this.chart.SelectRect.ShowResizeableModal(interval)
    this.chart.mapEvent.fire(EVENT.ON_SELECT_RECT_STATICTISC_MENU, { x: x / ratio, y: y / ratio })
  }

  Hide(): void {
    this.menu.Hide()
  }
}

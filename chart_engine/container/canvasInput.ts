/*
 * Routes the canvas's DOM events to the objects that act on them. Each listener made by `on` works
 * out the position with positionOf and hands it to hover, press, clicks, touch or the chart
 * itself. They all hang on one abort signal, which also disposes of the touch input. The tools put
 * into chart.tools are shared: the context menu asks them here, and HoverInput asks them for
 * markers and mouse shapes.
 */
import { OUTSIDE } from '../cursor/cursor'
import { DrawingInput } from '../drawings/drawingInput'
import { SelectionDrag } from '../selection/selectionDrag'
import { HoverInput } from './hoverInput'
import { KeyInput } from './keyInput'
import { OverlayMenu } from './overlayMenu'
import { positionOf, type PointerPosition } from './pointerTool'
import { PressInput } from './pressInput'
import type { REDarorContainer } from './redarorContainer'
import { TimeAxisDrag } from './timeAxisDrag'
import { TouchInput } from './touchInput'
import { WindowClicks } from './windowClicks'

/** Everything that the mouse, the fingers and the keys do on a chart. One signal ends all of it. */
export class CanvasInput {
  readonly hover: HoverInput
  readonly keys: KeyInput
  private readonly end = new AbortController()

  constructor(chart: REDarorContainer) {
    const canvas = chart.UIElement
    const signal = this.end.signal
    const hover = (this.hover = new HoverInput(chart))
    this.keys = new KeyInput(chart)
    const clicks = new WindowClicks(chart)
    const press = new PressInput(chart, signal)
    const touch = new TouchInput(chart)
    signal.addEventListener('abort', () => touch.dispose())
    // The order is a priority: HoverInput takes the first tool that answers, and
    // drawDynamicPicture draws later tools above earlier ones.
    chart.tools.push(
      chart.SelectRect,
      new DrawingInput(chart),
      new OverlayMenu(chart),
      new TimeAxisDrag(chart),
      new SelectionDrag(chart),
    )

    // The cast to MouseEvent also covers touch and key events, which have no clientX of their own,
    // so their handlers must leave `at` alone.
    const on = <K extends keyof HTMLElementEventMap>(
      type: K,
      handle: (event: HTMLElementEventMap[K], at: PointerPosition) => void,
    ) =>
      canvas.addEventListener(
        type,
        (event) => handle(event, positionOf(canvas, event as MouseEvent)),
        { signal },
      )

    on('mousemove', (event, at) => hover.move(at, event))
    on('mouseover', () => hover.setInside(true))
    on('mouseout', (event, at) => {
      // Comes before the move, so that the move already runs with DrawXYText off.
      hover.setInside(false)
      // The data window has come up under the pointer: the cross stays where the keys have it.
      if (chart.cursor.isHeld && chart.IsMouseOnChart(at.x, at.y)) return
      hover.move({ ...at, x: OUTSIDE }, event)
    })
    on('mousedown', (event, at) => press.down(at, event))
    on('click', (_event, at) => clicks.select(at))
    // The early return ends only this listener: the next one calls OnDoubleClick even when
    // clicks.open has taken the event.
    on('dblclick', (event, at) => {
      if (clicks.open(at)) return
      chart.ChartCorssCursor?.ToggleIsShowCorss()
      hover.move(at, event)
    })
    on('dblclick', (event, at) => chart.OnDoubleClick(at.x, at.y, event))
    on('contextmenu', (event, at) => {
      event.preventDefault()
      // The chart's own menu, which its screen opens, is for everywhere else.
      if (chart.tools.some((tool) => tool.openMenu?.(at))) event.stopPropagation()
      chart.OnRightMenu?.(at.x, at.y, event)
    })
    // Without a handler the event stays untouched, and the page can scroll.
    on('wheel', (event) => {
      if (!chart.EnableWheel || !chart.OnWheel) return
      event.preventDefault()
      chart.OnWheel(event)
    })
    on('touchstart', (event) => touch.OnTouchStart(event))
    on('touchmove', (event) => touch.OnTouchMove(event))
    on('touchend', () => touch.OnTouchEnd())
    on('touchcancel', () => touch.OnTouchEnd())
    on('keydown', (event) => chart.OnKeyDown(event))
  }

  dispose(): void {
    this.end.abort()
  }
}

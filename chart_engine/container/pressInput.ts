/*
 * Carries a mouse press to at most one tool: down picks it, drag passes moves on as chart
 * positions, and up lets it go and redraws. The document listeners live only from down to up, or
 * until the owner's signal aborts.
 */
import { DragMode } from '../constants/states'
import { positionOf, type PointerPosition, type PointerTool } from './pointerTool'
import type { REDarorContainer } from './redarorContainer'

/** Presses on the chart: the first tool that takes one gets its moves until the release. */
export class PressInput {
  private tool: PointerTool | null = null
  /** Ends the listeners of the press in progress. */
  private release: AbortController | null = null

  constructor(
    private readonly chart: REDarorContainer,
    private readonly end: AbortSignal,
  ) {
    end.addEventListener('abort', () => this.release?.abort())
  }

  down(at: PointerPosition, event: MouseEvent): void {
    const { chart } = this
    if (chart.DragMode === DragMode.None) return
    this.tool = chart.tools.find((tool) => tool.press?.(at, event)) ?? null
    // A right press is offered to the tools as well, but starts no drag.
    if (!this.tool || event.button === 2 || this.end.aborted) return

    chart.IsOnTouch = true
    // An earlier press whose mouseup did not arrive would otherwise keep its listeners, and moves
    // would be handled twice.
    this.release?.abort()
    this.release = new AbortController()
    const { signal } = this.release
    // Listening on the document lets the drag go on outside the canvas.
    document.addEventListener('mousemove', (move) => this.drag(move), { signal })
    document.addEventListener('mouseup', () => this.up(), { signal })
  }

  private drag(event: MouseEvent) {
    if (this.chart.ChartSplashPaint.IsEnableSplash) return
    this.tool?.drag?.(positionOf(this.chart.UIElement, event))
  }

  private up() {
    this.release?.abort()
    this.release = null
    this.tool?.release?.()
    this.tool = null
    this.chart.IsOnTouch = false
    this.chart.UIElement.style.cursor = 'default'
    this.chart.Draw()
  }
}

import { OverlayStatus, type OverlayStatusId } from '../constants/states'
import type { ChartPainter } from '../types'
import type { IndicatorContainer } from './indicatorContainer'
import type { OverlayOption } from './overlayColors'

export interface Overlay extends ChartPainter {
  Symbol: string
  Color: string
  Status: OverlayStatusId
  /** A packet that comes late is not for this overlay any more. */
  IsDelete: boolean
  Place: number
}

/** The securities that lie over a chart's own one. */
export abstract class Overlays<O extends Overlay = Overlay, Packet = unknown> {
  /** The name of the chart in warnings. */
  protected abstract readonly owner: string

  constructor(protected readonly chart: IndicatorContainer) {}

  get list(): O[] {
    return this.chart.OverlayChartPaint as O[]
  }

  protected find(symbol: string | undefined): O | undefined {
    return this.list.find((overlay) => overlay.Symbol === symbol)
  }

  protected abstract create(symbol: string, option: OverlayOption, packet?: Packet): O
  /** Gives a packet to the overlay of its security. */
  abstract receive(packet?: Packet): unknown

  /** Adds an overlay at its place, in whichever order they come. False when the security is there already. */
  add(symbol: string, option: OverlayOption = {}, packet?: Packet): boolean {
    if (this.find(symbol)) {
      console.warn(`[${this.owner}::OverlaySymbol] overlay symbol=${symbol} exist.`)
      return false
    }
    const overlay = this.create(symbol, option, packet)
    overlay.Symbol = symbol
    overlay.Place = option.Place ?? 0
    this.chart.OverlayChartPaint = [...this.list, overlay].toSorted((a, b) => a.Place - b.Place)
    this.receive(packet)
    return true
  }

  /** Removes the overlay of a security; without a symbol, all of them. */
  remove(symbol?: string): boolean {
    const removed = this.list.filter((overlay) => symbol === undefined || overlay.Symbol === symbol)
    for (const overlay of removed) overlay.IsDelete = true
    this.chart.OverlayChartPaint = this.list.filter(({ IsDelete }) => !IsDelete)
    return removed.length > 0
  }

  /** Lets all overlays wait for new data. */
  reset(): void {
    for (const overlay of this.list) overlay.Status = OverlayStatus.Idle
  }

  /** The colours of the chart's own lines. */
  protected get ownColors(): readonly string[] {
    return []
  }

  /** A colour that no line in the window has. */
  freeColor(symbol?: string, place?: number): string | undefined {
    const taken = this.list.map(({ Color }) => Color)
    return this.chart.overlayColors.free({ own: this.ownColors, taken }, symbol, place)
  }
}

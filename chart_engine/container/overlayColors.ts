import { ChartStyleResource as style } from '../style/resource'

/** The skin's colours for overlays, as a chart last saw them. */
export class OverlayColors {
  private known = [...style.OverlaySymbol.Color]

  /** Each overlay keeps its place among the colours of a new skin. A colour of the caller's stays. */
  renew(overlays: readonly object[]): void {
    const colors = style.OverlaySymbol.Color
    for (const overlay of overlays as { Color?: string }[])
      overlay.Color = colors[this.known.indexOf(overlay.Color ?? '')] ?? overlay.Color
    this.known = [...colors]
  }
}

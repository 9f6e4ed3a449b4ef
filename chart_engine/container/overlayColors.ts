import { ChartStyleResource as style } from '../style/resource'

/** The skin's colours for overlays, as a chart last saw them. */
export class OverlayColors {
  private known = [...style.OverlaySymbol.Color]
  /** Where among them each security had its own. */
  private readonly indexes = new Map<string, number>()

  /** The one that a security had before, else the first that is not taken; none when all are. */
  free(taken: readonly string[], symbol?: string): string | undefined {
    const colors = style.OverlaySymbol.Color
    const isFree = (color: string) => !taken.includes(color)
    const before = this.indexes.get(symbol ?? '') ?? -1
    const index = before in colors && isFree(colors[before]!) ? before : colors.findIndex(isFree)
    if (symbol) this.indexes.set(symbol, index)
    return colors[index]
  }

  /** Each overlay keeps its index among the colours of a new skin. A colour of the caller's stays. */
  renew(overlays: readonly object[]): void {
    const colors = style.OverlaySymbol.Color
    for (const overlay of overlays as { Color?: string }[])
      overlay.Color = colors[this.known.indexOf(overlay.Color ?? '')] ?? overlay.Color
    this.known = [...colors]
  }
}

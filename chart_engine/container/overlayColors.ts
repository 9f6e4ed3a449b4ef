import { ChartStyleResource as style } from '../style/resource'

/** How a chart shows an overlay. */
export interface OverlayOption {
  Color?: string
  /** The place among the overlays: in whichever order they come, each gets the same colour as on the last visit. */
  Place?: number
}

/** The skin's colours for overlays, as a chart last saw them. */
export class OverlayColors {
  private known = [...style.OverlaySymbol.Color]
  /** The index of the colour that each security had. */
  private readonly indexes = new Map<string, number>()

  /**
   * The colour that a security had before, else that of its place, else the first that is not taken; none when all are.
   * No overlay gets a colour of the chart's own lines.
   */
  free(
    { own = [], taken }: { own?: readonly string[]; taken: readonly string[] },
    symbol?: string,
    place = 0,
  ): string | undefined {
    const colors = style.OverlaySymbol.Color
    const offered = colors.filter((color) => !own.includes(color))
    const free = offered.filter((color) => !taken.includes(color))
    const before = colors[this.indexes.get(symbol ?? '') ?? -1]
    const color = [before, offered[place]].find((wanted) => free.includes(wanted!)) ?? free[0]
    if (symbol && color) this.indexes.set(symbol, colors.indexOf(color))
    return color
  }

  /** Each overlay keeps its index among the colours of a new skin. A colour of the caller's stays. */
  renew(overlays: readonly object[]): void {
    const colors = style.OverlaySymbol.Color
    for (const overlay of overlays as { Color?: string }[])
      overlay.Color = colors[this.known.indexOf(overlay.Color ?? '')] ?? overlay.Color
    this.known = [...colors]
  }
}

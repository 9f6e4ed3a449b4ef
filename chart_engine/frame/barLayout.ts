import type { ZoomLevel } from '../constants/zoom'

/** How the bars of a window lie beside one another, in canvas pixels. */
export interface BarLayout {
  /** The distance from one bar to the next. */
  slot: number
  /** The width of the bar itself; the rest of the slot is gap. */
  width: number
}

export const barsThatFit = (available: number, [width, gap]: ZoomLevel): number =>
  Math.max(1, Math.floor(available / (width + gap)))

/**
 * Spreads `count` bars over the available width. Bars are as wide as the level that fits them says,
 * and what is left over goes into the gaps.
 */
export function barLayout(
  available: number,
  count: number,
  levels: readonly ZoomLevel[],
): BarLayout {
  const slot = available / Math.max(1, count)
  const level = levels.find(([width, gap]) => width + gap <= slot)
  if (!level) return { slot, width: slot }

  const [width, gap] = level
  const natural = width + gap
  // Narrow bars keep an even rhythm: spread out, every few of them would be a pixel apart.
  return { slot: slot - natural < natural / 40 ? natural : slot, width }
}

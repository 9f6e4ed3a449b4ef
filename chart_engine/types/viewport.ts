/**
 * What of the main series is on screen. Everything else, positions, widths, value ranges, is
 * computed from this one record; nobody keeps a copy.
 */
export interface Viewport {
  /** Index of the first visible point. */
  offset: number
  /** Slots on screen, the empty ones on the right included. */
  count: number
  /** Empty slots kept right of the newest point. */
  rightGap: number
}

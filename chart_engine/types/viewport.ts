export interface HeldCount {
  count: number
  /** The points are those of a range of dates: a new one joins them. */
  isRange: boolean
}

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
  /** Points before this one are never on screen: they only let the indicators begin. */
  first?: number
  /** So many points fill the width, whatever the zoom, the size and the data. */
  held?: HeldCount
}

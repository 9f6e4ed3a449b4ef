export type ZoomLevel = readonly [width: number, gap: number]

/** Width of a bar and of the gap beside it, in CSS pixels. Level 0 shows the fewest bars. */
export const KLineZoomTable: readonly ZoomLevel[] = [
  [150, 121],
  [120, 91],
  [92, 71],
  [68, 51],
  [48, 37],
  [34, 27],
  [24, 19],
  [18, 13],
  [14, 9],
  [10, 7],
  [8, 5],
  [6, 3],
  [4, 1],
  [2, 1],
  [1, 1],
  [0.5, 0.5],
  [0.25, 0.25],
  [0.125, 0.125],
  [0.0625, 0.0625],
  [0.03125, 0.03125],
]

export const LAST_ZOOM_LEVEL = KLineZoomTable.length - 1

/** The table in canvas pixels. */
export const zoomTableAt = (ratio: number): ZoomLevel[] =>
  KLineZoomTable.map(([width, gap]) => [width * ratio, gap * ratio])

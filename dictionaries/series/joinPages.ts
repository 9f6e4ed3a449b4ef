/**
 * Pages of bars as one list, the oldest bar first. A dated page holds its own date in both directions, so neighbours
 * overlap: of two bars of one time, that of the later page stays.
 */
export function joinPages<Bar>(
  pages: readonly (readonly Bar[])[],
  timeOf: (bar: Bar) => number,
): Bar[] {
  const byTime = new Map(pages.flat().map((bar) => [timeOf(bar), bar]))
  return [...byTime].sort(([a], [b]) => a - b).map(([, bar]) => bar)
}

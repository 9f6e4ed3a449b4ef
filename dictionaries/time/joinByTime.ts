/** What several series have at one moment, in the order of the series. */
export interface JoinedMoment<Item> {
  time: number
  items: (Item | undefined)[]
}

/**
 * Series side by side, the oldest moment first: a gap in one leaves its place empty and shifts nothing. Items of the
 * same time stay apart, and pair in their order.
 */
export function joinByTime<Item>(
  series: readonly (readonly Item[])[],
  timeOf: (item: Item) => number,
): JoinedMoment<Item>[] {
  const moments = new Map<number, JoinedMoment<Item>[]>()
  for (const [index, items] of series.entries()) {
    for (const item of items) {
      const time = timeOf(item)
      const rows = moments.get(time) ?? []
      moments.set(time, rows)
      const row = rows.find((each) => each.items[index] === undefined)
      if (row) row.items[index] = item
      else rows.push({ time, items: series.map((_, i) => (i === index ? item : undefined)) })
    }
  }
  return [...moments].sort(([a], [b]) => a - b).flatMap(([, rows]) => rows)
}

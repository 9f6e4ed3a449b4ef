/** A price at a time. Times are whole ones, such as YYYYMMDDHHMM: they must ascend across midnight. */
export type TimedPrice = readonly [time: number, price: number]

export type PricePair = [time: number, first: number, second: number]

/** The times of either series, or only those of both. Screens store the number. */
export const Timeline = { Union: 0, Intersection: 1 } as const

/**
 * Two series, oldest first, on one line of times. Where only one has a price, the other stands at its latest, or at
 * its first while it has yet to begin. Beside a series without prices there are no pairs.
 */
export function alignSeries(
  first: readonly TimedPrice[],
  second: readonly TimedPrice[],
  timeline: number,
): PricePair[] {
  if (!first.length || !second.length) return []
  const pairs: PricePair[] = []
  let [a, b] = [first[0]![1], second[0]![1]]
  for (let i = 0, k = 0; i < first.length || k < second.length;) {
    const [timeA, timeB] = [first[i]?.[0] ?? Infinity, second[k]?.[0] ?? Infinity]
    if (timeA <= timeB) a = first[i++]![1]
    if (timeB <= timeA) b = second[k++]![1]
    if (timeA === timeB || timeline === Timeline.Union) pairs.push([Math.min(timeA, timeB), a, b])
  }
  return pairs
}

/** As `alignSeries`, for days: there is no pair before both are listed. */
export function alignDays(
  first: readonly TimedPrice[],
  second: readonly TimedPrice[],
  timeline: number,
): PricePair[] {
  const start = Math.max(first[0]?.[0] ?? 0, second[0]?.[0] ?? 0)
  return alignSeries(first, second, timeline).filter(([date]) => date >= start)
}

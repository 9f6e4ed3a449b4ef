/** A list with some fresh ranks in their places. The others keep the order in which they were. */
export function withRanks<T>(
  list: readonly T[],
  start: number,
  ranked: readonly T[],
  keyOf: (item: T) => unknown,
) {
  const fresh = new Set(ranked.map(keyOf))
  const others = list.filter((item) => !fresh.has(keyOf(item)))
  return [...others.slice(0, start), ...ranked, ...others.slice(start)]
}

/** Where the rows of a day meet: two pages of history, or history and what quotes tell. */

/** A history may end so many seconds before a quote: its server is always some moments behind. */
export const USUAL_LAG = 60

export interface Ordered<Row> {
  /** Orders rows by their time on the trading day. */
  orderOf(row: Row): number
  /**
   * Gets the rows of history's last second, and tells of each live row of that second whether it is among them. Without
   * it they all are.
   */
  overlap?(held: readonly Row[]): (row: Row) => boolean
}

/** Tells of live rows, in their order, whether a history lacks them: a quote may come later than the history that it is in. */
export function newerThan<Row>(history: readonly Row[], { orderOf, overlap }: Ordered<Row>) {
  if (!history.length) return () => true
  const end = orderOf(history.at(-1)!)
  const isHeld = overlap?.(history.filter((row) => orderOf(row) === end)) ?? (() => true)
  return (row: Row) => orderOf(row) > end || (orderOf(row) === end && !isHeld(row))
}

/** A list in front of which another one stands. Its first second may be cut, and is taken from the other one. */
export function withOlder<Row>(
  older: readonly Row[],
  held: readonly Row[],
  orderOf: (row: Row) => number,
): Row[] {
  const border = held.length ? orderOf(held[0]!) : -1
  const before = older.filter((row) => orderOf(row) <= border)
  const hasBorder = before.length > 0 && orderOf(before.at(-1)!) === border
  return [...before, ...held.filter((row) => !hasBorder || orderOf(row) > border)]
}

/**
 * The page before some rows. Positions count from the newest tick and so move with every trade, and a quote may stand
 * for several ticks or for none: the page is widened until it reaches over their first second on both sides.
 */
export async function pageBefore<Row>(
  held: readonly Row[],
  wanted: number,
  page: (newer: number, size: number) => Promise<Row[]>,
  orderOf: (row: Row) => number,
): Promise<{ rows: Row[]; isLast: boolean }> {
  const border = orderOf(held[0]!)
  let newer = held.filter((row) => orderOf(row) > border).length - 1
  let end = held.length + wanted
  for (let step = wanted; ; step *= 2) {
    newer = Math.max(0, newer)
    const rows = await page(newer, end - newer)
    const isLast = rows.length < end - newer
    if (newer && !(rows.length && orderOf(rows.at(-1)!) > border)) newer -= step
    else if (!isLast && orderOf(rows[0]!) >= border) end += step
    else return { rows, isLast }
  }
}

/** A selection is a list of rows whose first entry is the current row. */

export const sameRows = (a: readonly number[], b: readonly number[]) =>
  a.length === b.length && a.every((row, index) => row === b[index])

export const ascending = (rows: readonly number[]) => [...rows].sort((a, b) => a - b)

export const toggleRow = (rows: readonly number[], row: number) =>
  rows.includes(row) ? rows.filter((other) => other !== row) : [row, ...rows]

/** Every row from the current one, which stays current, to another. */
export function selectRange([anchor = 0]: readonly number[], row: number) {
  if (anchor === row) return [anchor]
  const lowest = Math.min(anchor, row) + 1
  const between = Array.from({ length: Math.abs(anchor - row) - 1 }, (_, index) => lowest + index)
  return [anchor, row, ...between]
}

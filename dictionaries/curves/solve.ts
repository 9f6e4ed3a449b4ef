/** Solves a small system of linear equations by elimination; both arguments are used up. */
export function solve(rows: number[][], right: number[]): number[] {
  const count = rows.length
  for (let column = 0; column < count; column++) {
    // Taking the largest entry as pivot avoids dividing by a zero that another row could replace,
    // and keeps the factors at most 1 in size.
    let pivot = column
    for (let row = column + 1; row < count; row++) {
      if (Math.abs(rows[row]![column]!) > Math.abs(rows[pivot]![column]!)) pivot = row
    }
    ;[rows[column], rows[pivot]] = [rows[pivot]!, rows[column]!]
    ;[right[column], right[pivot]] = [right[pivot]!, right[column]!]
    for (let row = column + 1; row < count; row++) {
      // The factor is read before the loop below, whose first step clears that very entry.
      const factor = rows[row]![column]! / rows[column]![column]!
      for (let i = column; i < count; i++) rows[row]![i]! -= factor * rows[column]![i]!
      right[row]! -= factor * right[column]!
    }
  }
  const solution = Array<number>(count).fill(0)
  // Backwards, because each row needs the unknowns after it; the last row has none.
  for (let row = count - 1; row >= 0; row--) {
    const known = solution.reduce(
      (sum, value, i) => (i > row ? sum + value * rows[row]![i]! : sum),
      0,
    )
    solution[row] = (right[row]! - known) / rows[row]![row]!
  }
  return solution
}

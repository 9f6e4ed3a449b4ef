import { effectOf, type ExRight } from './exRights'

/** How history is made comparable across ex-rights days: not at all, to today's prices, to the first. */
export type Adjustment = 'none' | 'forward' | 'backward'

/** price × factor + addend */
interface Line {
  factor: number
  addend: number
}

const same: Line = { factor: 1, addend: 0 }

/** The adjustment of each time between ex-rights days: line i is behind the first i of them. */
function adjustmentLines(rights: ExRight[], adjustment: Adjustment): Line[] {
  const lines: Line[] = [same]
  if (adjustment === 'backward') {
    for (const { shares, paid } of rights.map(effectOf)) {
      const { factor, addend } = lines.at(-1)!
      lines.push({ factor: factor * shares, addend: factor * paid + addend })
    }
    return lines
  }
  if (adjustment === 'none') return rights.reduce((all) => [...all, same], lines)
  for (const { shares, paid } of rights.map(effectOf).reverse()) {
    const { factor, addend } = lines[0]!
    lines.unshift({ factor: factor / shares, addend: addend - (factor * paid) / shares })
  }
  return lines
}

/** Finds the adjustment of the prices of a day, given all rights until the day on which they are read, the oldest first. */
export function adjustmentOf(rights: ExRight[], adjustment: Adjustment) {
  const lines = adjustmentLines(rights, adjustment)
  return (dayIndex: number): Line =>
    lines[rights.findLastIndex((right) => right.dayIndex <= dayIndex) + 1]!
}

/** Adjusts a price that is counted in its smallest change, of which `unit` make 1. */
export const adjusted = (price: number, { factor, addend }: Line, unit: number) =>
  Math.round(price * factor + addend * unit)

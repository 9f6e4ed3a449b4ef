import { effectOf, type ExRight } from './exRights'

/** How history is made comparable across ex-rights days: not at all, to today's prices, to the first. */
export type Adjustment = 'none' | 'forward' | 'backward'

/** price × factor + addend */
export interface Line {
  factor: number
  addend: number
}

const same: Line = { factor: 1, addend: 0 }

/** The adjustment of each time between ex-rights days: line i is behind the first i of them. */
export function adjustmentLines(rights: ExRight[], adjustment: Adjustment): Line[] {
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

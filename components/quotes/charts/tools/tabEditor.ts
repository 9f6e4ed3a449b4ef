import type { IndexControlItem } from '../indicators/indicatorLists'

export type Side = 'offered' | 'selected'

/** Two lists, between and within which highlighted rows are moved. */
export class TabEditor {
  selected: IndexControlItem[] = []
  side: Side | undefined
  /** Indexes in the list of that side, in the order in which they were highlighted. */
  indexes: number[] = []

  constructor(private readonly all: readonly IndexControlItem[]) {}

  get offered(): IndexControlItem[] {
    return this.all.filter((item) => !this.selected.some((tab) => tab.indexType === item.indexType))
  }

  reset(tabs: readonly IndexControlItem[]): void {
    this.selected = tabs.map((tab) => ({ ...tab }))
    this.side = undefined
    this.indexes = []
  }

  isHighlighted(side: Side, index: number): boolean {
    return side === this.side && this.indexes.includes(index)
  }

  click(side: Side, index: number, { adds = false, extend = false } = {}): void {
    if (adds && extend) return
    const first = side === this.side ? this.indexes[0] : undefined
    this.side = side
    if (first === undefined || !(adds || extend)) this.indexes = [index]
    else if (adds) this.indexes = [...new Set([...this.indexes, index])]
    else this.indexes = run(Math.min(first, index), Math.abs(index - first) + 1)
  }

  /** Moves the highlighted rows of a side to the other one, and highlights the row that follows them. */
  moveFrom(side: Side): void {
    if (side !== this.side || !this.indexes.length) return
    this.selected = side === 'offered' ? [...this.selected, ...this.highlighted()] : this.others()
    const next = Math.min(...this.indexes, this[side].length - 1)
    this.indexes = next < 0 ? [] : [next]
  }

  /** The highlighted tabs become one block, a row above the first of them or below the last. */
  shift(step: -1 | 1): void {
    if (this.side !== 'selected' || !this.indexes.length) return
    this.indexes.sort((a, b) => a - b)
    const [block, others] = [this.highlighted(), this.others()]
    const wanted = step < 0 ? this.indexes[0]! - 1 : this.indexes.at(-1)! + 2 - block.length
    const start = Math.min(Math.max(0, wanted), others.length)
    this.selected = others.toSpliced(start, 0, ...block)
    this.indexes = run(start, block.length)
  }

  private highlighted() {
    const rows = this[this.side!]
    return this.indexes.map((index) => rows[index]!)
  }
  private others() {
    return this.selected.filter((_, index) => !this.indexes.includes(index))
  }
}

const run = (start: number, length: number) => Array.from({ length }, (_, i) => start + i)

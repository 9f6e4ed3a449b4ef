import type { IndexControlItem } from '../indicators/indicatorLists'

export type Side = 'offered' | 'selected'

/** Two lists, between and within which highlighted rows are moved. */
export class TabEditor {
  selected: IndexControlItem[] = []
  side: Side | undefined
  /** Places in the list of that side, in the order in which they were highlighted. */
  places: number[] = []

  constructor(private readonly all: readonly IndexControlItem[]) {}

  get offered(): IndexControlItem[] {
    return this.all.filter((item) => !this.selected.some((tab) => tab.indexType === item.indexType))
  }

  reset(tabs: readonly IndexControlItem[]): void {
    this.selected = tabs.map((tab) => ({ ...tab }))
    this.side = undefined
    this.places = []
  }

  isHighlighted(side: Side, place: number): boolean {
    return side === this.side && this.places.includes(place)
  }

  click(side: Side, place: number, { adds = false, extend = false } = {}): void {
    if (adds && extend) return
    const first = side === this.side ? this.places[0] : undefined
    this.side = side
    if (first === undefined || !(adds || extend)) this.places = [place]
    else if (adds) this.places = [...new Set([...this.places, place])]
    else this.places = run(Math.min(first, place), Math.abs(place - first) + 1)
  }

  /** Moves the highlighted rows of a side to the other one, and highlights the row that follows them. */
  moveFrom(side: Side): void {
    if (side !== this.side || !this.places.length) return
    this.selected = side === 'offered' ? [...this.selected, ...this.highlighted()] : this.others()
    const next = Math.min(...this.places, this[side].length - 1)
    this.places = next < 0 ? [] : [next]
  }

  /** The highlighted tabs become one block, a place above the first of them or below the last. */
  shift(step: -1 | 1): void {
    if (this.side !== 'selected' || !this.places.length) return
    this.places.sort((a, b) => a - b)
    const [block, others] = [this.highlighted(), this.others()]
    const wanted = step < 0 ? this.places[0]! - 1 : this.places.at(-1)! + 2 - block.length
    const start = Math.min(Math.max(0, wanted), others.length)
    this.selected = others.toSpliced(start, 0, ...block)
    this.places = run(start, block.length)
  }

  private highlighted() {
    const rows = this[this.side!]
    return this.places.map((place) => rows[place]!)
  }
  private others() {
    return this.selected.filter((_, place) => !this.places.includes(place))
  }
}

const run = (start: number, length: number) => Array.from({ length }, (_, i) => start + i)

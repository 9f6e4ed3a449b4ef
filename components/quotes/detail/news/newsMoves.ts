import { holdFirst, type RowWindow } from '@/components/common/rows/rowWindow'

/** The rows in sight, and the selected one; -1 for none. */
export interface NewsWindow extends RowWindow {
  selected: number
}

type Move = (now: NewsWindow, isInSight: boolean) => [first: number, selected: number]

/** A selection that was scrolled out of sight is brought back. A page first goes to the edge. */
const moves: Partial<Record<string, Move>> = {
  PageUp({ first, count, selected }, isInSight) {
    const top = isInSight ? first - (selected === first ? count : 0) : selected - count + 1
    return [top, Math.max(0, top)]
  },
  PageDown({ first, count, selected }, isInSight) {
    if (selected < 0) return [first, first]
    const top = isInSight ? first + (selected === first + count - 1 ? count : 0) : selected
    return [top, top + count - 1]
  },
  ArrowUp({ first, selected }, isInSight) {
    if (selected <= 0) return [selected ? 0 : first, selected]
    return [isInSight ? Math.min(first, selected - 1) : selected - 1, selected - 1]
  },
  ArrowDown({ first, count, total, selected }, isInSight) {
    if (selected === total - 1) return [first, selected]
    return [isInSight ? Math.max(first, selected + 2 - count) : selected, selected + 1]
  },
}

/** Where a key leads; nothing for a key that is not the list's. */
export function windowAfter(key: string, now: NewsWindow) {
  const { first, count, total, selected } = now
  const moved = moves[key]?.(now, selected >= first && selected < first + count)
  return (
    moved && {
      first: holdFirst({ first: moved[0], count, total }),
      selected: Math.min(moved[1], total - 1),
    }
  )
}

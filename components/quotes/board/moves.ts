import { setIndex } from '@/app_shell/utils/lists'
import { type Direction, reveal, type RowWindow } from '@/components/common/rows/rowWindow'

/** The first row in sight after a page. A list that loops goes on from its other end. */
export function turnPage({ first, count, total }: RowWindow, direction: Direction, loops: boolean) {
  const last = Math.max(0, total - count)
  if (loops && direction === 'up' && first === 0) return last
  if (loops && direction === 'down' && first === last) return 0
  return setIndex(first, direction, count, last)
}

/** The next row, and the window that shows it. A list that fits into its window always loops. */
export function step(rows: RowWindow, from: number, direction: Direction, loops: boolean) {
  const last = rows.total - 1
  const [beyondStart, beyondEnd] = loops || rows.total <= rows.count ? [last, 0] : [0, last]
  const wanted = from + (direction === 'up' ? -1 : 1)
  const selected = wanted < 0 ? beyondStart : wanted > last ? beyondEnd : wanted
  return { selected, first: reveal(rows, selected) }
}

import type { Ref } from 'vue'
import { type Answers, answerTo } from '@/app_shell/keys/commands'
import { type Direction, firstAt, type RowWindow, stepOf } from '@/components/common/rows/rowWindow'
import { step, turnPage } from './moves'

export interface BoardMoveOptions {
  rowWindow: () => RowWindow
  /** The first row in sight. */
  first: Ref<number>
  /** The line of the selected row in the window. */
  line: Ref<number>
  /** Pages and arrows go on from the other end of the list. */
  loops: () => boolean
  /** Other rows are in sight. */
  moved: () => void
  /** A key that moves nothing acts on the selected row, here or in the host. */
  acting: () => void
  /** What else the keys do. The host hears of these, too. */
  answers: Answers<(event: KeyboardEvent) => void>
}

/** Wheel events that follow one another faster belong to one turn of the wheel. */
const WHEEL_PAUSE = 50

/** Moves through a board by keys, wheel and scrollbar. */
export function useBoardMoves(options: BoardMoveOptions) {
  const { rowWindow, first, line, loops, moved } = options
  const fits = () => rowWindow().total <= rowWindow().count

  function page(direction: Direction) {
    first.value = turnPage(rowWindow(), direction, loops())
    moved()
  }

  function selectNext(direction: Direction) {
    const rows = rowWindow()
    if (!rows.total) return
    const from = line.value < 0 ? -1 : rows.first + line.value
    const next = step(rows, from, direction, loops())
    if (next.first !== rows.first) moved()
    first.value = next.first
    line.value = next.selected - next.first
  }

  function onKeydown(event: KeyboardEvent) {
    const where = stepOf(event)
    if (!where) {
      options.acting()
      return answerTo(event, options.answers)?.(event)
    }
    const { direction, isPage } = where
    if (isPage && fits()) return
    event.stopPropagation()
    event.preventDefault()
    // Who leaves a header by an arrow opens a row with Enter, and sorts no more.
    if (event.currentTarget instanceof HTMLElement)
      event.currentTarget.focus({ preventScroll: true })
    if (isPage) page(direction)
    else selectNext(direction)
  }

  let wheeled = -Infinity

  /** A turn sideways is left to the page. */
  function onWheel(event: WheelEvent) {
    event.stopPropagation()
    if (!event.deltaY || event.deltaX) return
    event.preventDefault()
    const isSameTurn = event.timeStamp - wheeled < WHEEL_PAUSE
    wheeled = event.timeStamp
    if (!isSameTurn && !fits()) page(event.deltaY > 0 ? 'down' : 'up')
  }

  function onScrollbar({ curRatio }: { curRatio: number }) {
    first.value = firstAt(curRatio, rowWindow())
    moved()
  }

  return { onKeydown, onWheel, onScrollbar }
}

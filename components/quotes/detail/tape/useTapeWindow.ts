import { computed, ref, watch } from 'vue'
import {
  fitRows,
  moveCurrent,
  stepOf,
  wholeRows,
  type Direction,
} from '@/components/common/rows/rowWindow'
import { useHeldWindow } from '@/components/common/rows/useHeldWindow'
import { wheelSteps } from '@/components/common/rows/wheelSteps'
import type { Tape } from './useTape'

const usualHeight = 20
/** A wheel turns faster than anyone can follow. */
const WHEEL_PAUSE = 50

/** A tape that runs on from one block into the next, as a newspaper's columns do. */
export interface Blocks {
  count: number
  /** The approximate height of a row, in px. */
  rowHeight: number
}

/** The rows of a tape in view: whole ones, at the newest unless the user has gone back. */
export function useTapeWindow(
  { rows, loadOlder, key }: Tape<unknown>,
  height: () => number,
  blocks: () => Blocks | undefined = () => undefined,
) {
  const total = () => rows.value.length
  const block = computed(() => {
    const wanted = blocks()?.rowHeight
    return wanted ? fitRows(height(), wanted) : wholeRows(height(), usualHeight)
  })
  const count = computed(() => block.value.count * (blocks()?.count ?? 1))
  const rowHeight = computed(() => block.value.rowHeight)

  const { held, first, moveTo } = useHeldWindow(total, () => count.value)

  /** The selection stays with its row, and in the window when that moves on. */
  const chosen = ref<number>()
  const selected = computed(() => {
    if (chosen.value === undefined || !total()) return -1
    const last = Math.min(first.value + count.value, total()) - 1
    return Math.max(first.value, Math.min(chosen.value, last))
  })

  // The selection keeps its place on the screen among blocks: it would leap from one to the other.
  watch(total, (now, before) => {
    if (!blocks() || held.value !== undefined || chosen.value === undefined) return
    chosen.value += Math.max(0, now - Math.max(before, count.value))
  })

  async function goBack() {
    const added = await loadOlder()
    if (!added) return
    chosen.value = added - 1
    moveTo(added - 1)
  }

  async function move(direction: Direction, size: number) {
    if (selected.value < 0) return
    if (direction === 'up' && selected.value === 0) return goBack()
    const shown = { first: first.value, count: count.value, total: total() }
    const next = moveCurrent(shown, selected.value, direction, size)
    chosen.value = next.current
    moveTo(next.first)
  }

  function press(event: KeyboardEvent) {
    const step = stepOf(event)
    if (!step) return
    event.preventDefault()
    event.stopPropagation()
    void move(step.direction, step.isPage ? count.value : 1)
  }

  function turn(direction: Direction) {
    if (total() <= count.value) return
    if (selected.value < 0) chosen.value = first.value
    else void move(direction, 1)
  }

  watch(key, () => {
    held.value = undefined
    chosen.value = undefined
  })

  return {
    first,
    count,
    rowHeight,
    selected,
    choose: (row: number) => (chosen.value = row),
    endAt(row: number, isHeld: boolean) {
      held.value = isHeld || row < total() - 1 ? Math.max(0, row - count.value + 1) : undefined
    },
    press,
    turn: wheelSteps(turn, { pause: WHEEL_PAUSE }),
  }
}

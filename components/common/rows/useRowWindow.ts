import { computed, ref } from 'vue'
import { holdFirst, moveCurrent, scroll, type Direction } from './rowWindow'

/**
 * A short list over many rows: a search's results, a monitor's entries. The wheel moves the
 * window, the keys the active row.
 */
export function useRowWindow<Row>(rows: () => Row[], count: number) {
  const wanted = ref(0)
  const active = ref(-1)
  const first = computed(() => holdFirst({ first: wanted.value, count, total: rows().length }))
  const visible = computed(() => rows().slice(first.value, first.value + count))
  const state = () => ({ first: first.value, count, total: rows().length })

  function moveTo(row: number) {
    wanted.value = row
  }

  function moveActive(direction: Direction) {
    if (!rows().length) return
    const next = moveCurrent(state(), active.value, direction, 1)
    active.value = next.current
    wanted.value = next.first
  }

  function onWheel({ deltaY }: WheelEvent) {
    if (deltaY) wanted.value = scroll(state(), deltaY > 0 ? 'down' : 'up', 1)
  }

  function restart() {
    wanted.value = 0
    active.value = rows().length ? 0 : -1
  }

  return { first, visible, active, moveTo, moveActive, onWheel, restart }
}

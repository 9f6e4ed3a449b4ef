import { computed, ref } from 'vue'
import { followPointer } from '../followPointer'

export type DragPhase = 'start' | 'update' | 'end'

const shortestBar = 32
const hold = (ratio: number) => Math.max(0, Math.min(ratio, 1))

/** The bar in a scrollbar's track: as long as the shown part of the whole, draggable. */
export function useScrollBar(options: {
  /** Height of the track in px. */
  track: () => number
  /** Shown part of the content, from 0 to 1. */
  share: () => number
  /** Position, from 0 at the top to 1 at the end. */
  ratio: () => number
  moved: (ratio: number, phase: DragPhase) => void
}) {
  /** While dragged, the bar follows the pointer, not the rows at which it snaps. */
  const dragged = ref<number>()
  const height = computed(() => Math.max(options.track() * options.share(), shortestBar))
  const room = computed(() => Math.max(options.track() - height.value, 1))
  const ratio = computed(() => dragged.value ?? hold(options.ratio()))
  const style = computed(() => ({
    height: `${height.value}px`,
    transform: `translateY(${ratio.value * room.value}px)`,
  }))

  function press(event: PointerEvent) {
    const grip = event.clientY - ratio.value * room.value
    dragged.value = ratio.value
    options.moved(ratio.value, 'start')
    followPointer(
      event,
      ({ clientY }) => {
        dragged.value = hold((clientY - grip) / room.value)
        options.moved(dragged.value, 'update')
      },
      () => {
        options.moved(ratio.value, 'end')
        dragged.value = undefined
      },
    )
  }

  return { style, press }
}

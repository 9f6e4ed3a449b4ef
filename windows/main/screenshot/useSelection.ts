import { ref, shallowRef } from 'vue'
import { followPointer } from '@/components/common/followPointer'
import { between, inside, isSamePoint, moved, resized, wholePage } from './geometry'
import type { Box, Handle, Point, Size } from './geometry'

/** The box on the page: drawn, moved and sized by the pointer. `settle` hears where it has come to rest. */
export function useSelection(page: Size, settle: (box: Box) => void) {
  const box = shallowRef<Box>()
  const isSelected = ref(false)
  const isChanging = ref(false)

  const pointOf = ({ clientX, clientY }: PointerEvent) =>
    inside({ x: Math.round(clientX), y: Math.round(clientY) }, page)

  /** `click`: what a press without a drag makes of the box; by default it stays, with its marks. */
  function drag(press: PointerEvent, boxAt: (from: Point, to: Point) => Box, click?: Box) {
    const from = pointOf(press)
    let to = from
    const move = (event: PointerEvent) => {
      to = pointOf(event)
      isChanging.value ||= !isSamePoint(from, to)
      if (isChanging.value) box.value = boxAt(from, to)
    }
    followPointer(press, move, () => {
      if (click && isSamePoint(from, to)) box.value = click
      if (box.value && (click || isChanging.value)) settle(box.value)
      isSelected.value = !!box.value
      isChanging.value = false
    })
  }

  return {
    box,
    isSelected,
    isChanging,
    select(press: PointerEvent) {
      if (!box.value) drag(press, between, wholePage(page))
    },
    move(press: PointerEvent) {
      const before = box.value!
      drag(press, (from, to) => moved(before, from, to, page))
    },
    resize(press: PointerEvent, handle: Handle) {
      const before = box.value!
      drag(press, (from, to) => resized(before, handle, from, to))
    },
    clear() {
      box.value = undefined
      isSelected.value = false
    },
  }
}

import { ref, shallowRef } from 'vue'
import { followPointer } from '@/components/common/followPointer'
import type { Drawing } from './createDrawing'
import { inside, isSamePoint, textBox, type Box } from './geometry'
import type { DrawingTool, Mark, Shape } from './marks'

/** The tool in the user's hand, and what a press in the box does with it. */
export function useMarking(drawing: () => Drawing) {
  const tool = ref<DrawingTool>()
  const colour = ref('#fb3838')
  const lineWidth = ref(10)
  /** Where a text is being typed. */
  const typing = shallowRef<Box>()

  const pointOf = ({ clientX, clientY }: PointerEvent, { left, top }: Box) => ({
    x: Math.round(clientX) - left,
    y: Math.round(clientY) - top,
  })

  function draw(press: PointerEvent, box: Box, shape: Shape) {
    const start = pointOf(press, box)
    const points = [start]
    const mark: Mark = { tool: shape, points, colour: colour.value, lineWidth: lineWidth.value }
    const isBrush = shape === 'drawLine'
    const move = (event: PointerEvent) => {
      if (isBrush) points.push(pointOf(event, box))
      else points[1] = inside(pointOf(event, box), box)
      drawing().preview(mark)
    }
    followPointer(press, move, () => {
      if (isBrush || !isSamePoint(start, points.at(-1)!)) drawing().add(mark)
      else drawing().preview()
    })
  }

  /** A press beside a text only ends it. The field opens at the release, or the press would take its focus. */
  function beginText(press: PointerEvent, box: Box) {
    if (typing.value) return
    const open = () => (typing.value = textBox(pointOf(press, box), box))
    followPointer(press, () => undefined, open)
  }

  return {
    tool,
    colour,
    lineWidth,
    typing,
    mark(press: PointerEvent, box: Box) {
      if (tool.value === 'text') beginText(press, box)
      else if (tool.value) draw(press, box, tool.value)
    },
    endText(text: string) {
      const box = typing.value
      typing.value = undefined
      if (box && text.trim()) drawing().add({ tool: 'text', text, box, colour: colour.value })
    },
    undo() {
      if (!drawing().undo()) tool.value = undefined
    },
    putAway() {
      tool.value = typing.value = undefined
    },
  }
}

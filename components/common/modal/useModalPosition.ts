import { computed, reactive, watch, type CSSProperties } from 'vue'
import { followPointer } from '../followPointer'

export interface ModalPosition {
  visible: boolean
  left?: number
  top?: number
  width?: number
  position?: string
  centerFixed?: boolean
  draggable?: boolean
  zIndex?: number
}

/** The dialog's head stays below the strip of tabs at the top of the main area. */
const stripHeight = 26

/** The width of a dialog that asks for none. */
const standardWidth = 200
const headHeight = 26

function hold(value: number, lowest: number, highest: number) {
  if (value < lowest) return lowest
  return value > highest ? highest : value
}

/** Where a floating modal stands: where its host asked for, or where the user dragged it. */
export function useModalPosition(
  props: ModalPosition,
  modal: () => HTMLElement | null,
  onMoved: (position: { left: number; top: number }) => void,
) {
  const position = reactive({ left: 0, top: 0, dragged: false })

  function request() {
    if (props.left) position.left = props.left
    if (props.top) position.top = props.top
  }
  request()
  watch(
    () => props.left,
    (left = 0) => (position.left = left),
  )
  watch(
    () => props.top,
    (top = 0) => (position.top = top),
  )
  // Every showing starts from the requested position.
  watch(
    () => props.visible,
    (visible) => {
      if (visible) request()
      else Object.assign(position, { left: 0, top: 0, dragged: false })
    },
  )

  const style = computed<CSSProperties>(() => {
    const width = props.width ? `${props.width}px` : undefined
    const zIndex = props.zIndex
    if ((position.left && position.top) || position.dragged) {
      // A window that becomes smaller leaves its head in sight, with the button that closes it.
      const left = `min(${position.left}px, 100% - ${props.width ?? standardWidth}px)`
      const top = `min(${position.top}px, 100% - ${headHeight}px)`
      return { left, top, width, zIndex }
    }
    if (props.position === 'rightbottom') return { right: 0, bottom: '24px', width, zIndex }
    const height = props.centerFixed ? 'fit-content' : undefined
    return { inset: 0, margin: 'auto', width, height, zIndex }
  })

  function drag(press: PointerEvent) {
    const element = modal()
    if (!props.draggable || !element) return press.preventDefault()
    const { left, top, width, height } = element.getBoundingClientRect()
    const root = document.querySelector('#app') ?? document.body
    const area = (document.querySelector('.main-area') ?? root).getBoundingClientRect()
    const grip = { x: press.clientX - left, y: press.clientY - top }
    const furthest = { left: root.clientWidth - width, top: area.bottom - height }

    Object.assign(position, { left, top, dragged: true })
    const move = (event: PointerEvent) => {
      position.left = hold(event.clientX - grip.x, area.left, furthest.left)
      position.top = hold(event.clientY - grip.y, area.top + stripHeight, furthest.top)
    }
    followPointer(press, move, () => onMoved({ left: position.left, top: position.top }))
  }

  return { style, drag }
}

/**
 * Follows the pointer from a press to its release, wherever it goes: over embedded pages and out
 * of the window too.
 */
export function followPointer(
  press: PointerEvent,
  move: (event: PointerEvent) => void,
  release?: () => void,
) {
  const element = press.currentTarget as HTMLElement
  press.preventDefault()
  element.setPointerCapture(press.pointerId)
  element.addEventListener('pointermove', move)
  element.addEventListener(
    'lostpointercapture',
    () => {
      element.removeEventListener('pointermove', move)
      release?.()
    },
    { once: true },
  )
}

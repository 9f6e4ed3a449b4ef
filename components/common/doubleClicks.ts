/** What lies over a page until it is used: menus, lists, dialogs. */
const LAYER = '.floating, .el-popper, [popover], .context-menu'
/** How soon, in ms, and how near, in px, the second press of a double-click follows. */
const [SOON, NEAR] = [500, 5]

/**
 * A double-click is one gesture. Where its first click closes the menu or the list that it fell on, the second one must
 * not reach what lies beneath: a table would open the security that happens to stand there.
 */
export function keepDoubleClicksWhole() {
  let first: PointerEvent | undefined
  let layer: Element | null = null
  let isStray = false

  const follows = (press: PointerEvent) =>
    !!first &&
    press.timeStamp - first.timeStamp < SOON &&
    Math.hypot(press.clientX - first.clientX, press.clientY - first.clientY) < NEAR

  function onPress(press: PointerEvent) {
    isStray = !!layer && !layer.checkVisibility() && follows(press)
    if (isStray) return press.stopPropagation()
    first = press
    layer = (press.target as Element).closest(LAYER)
  }

  function onClick(event: MouseEvent) {
    if (!isStray || event.detail < 2) return
    event.preventDefault()
    event.stopPropagation()
  }

  addEventListener('pointerdown', onPress, true)
  for (const type of ['mousedown', 'mouseup', 'click', 'dblclick'] as const)
    addEventListener(type, onClick, true)
}

/** What lies over a page until it is used: menus, lists, dialogs. */
const LAYER = '.floating, .el-popper, [popover], .context-menu'
const TAB = '[role=tab]'
/** How soon, in ms, and how near, in px, the second press of a double-click follows. */
const [SOON, NEAR] = [500, 5]

/**
 * A double-click is one gesture. Where its first click closes the menu or the list that it fell on, the second one must
 * not reach what lies beneath: a table would open the security that happens to stand there. Where it deletes a row, the
 * second one must not delete the next.
 */
export function keepDoubleClicksWhole() {
  let first: PointerEvent | undefined
  let pressed: (Element | null)[] = []
  let isStray = false

  /** Whether an element is gone. One that fades is, too: a press goes through it. */
  const isGone = (each: Element) =>
    !each.checkVisibility() || getComputedStyle(each).pointerEvents === 'none'

  const follows = (press: PointerEvent) =>
    press.button === first?.button &&
    press.timeStamp - first.timeStamp < SOON &&
    Math.hypot(press.clientX - first.clientX, press.clientY - first.clientY) < NEAR

  function onPress(press: PointerEvent) {
    isStray = follows(press) && pressed.some((each) => each && isGone(each))
    if (isStray) return press.stopPropagation()
    const target = press.target as Element
    first = press
    // A button may take itself away, with its row or its window of a chart. Tabs are closed by quick clicks in a row.
    pressed = [target.closest(LAYER), target.closest(TAB) ? null : target.closest('button')]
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

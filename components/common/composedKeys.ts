/**
 * While an input method composes, Enter, Escape, the arrows and digits are its own: they confirm, end and pick. Some systems
 * tell the page of them all the same, which must not close a dialog or choose a row for them.
 */
export function leaveComposedKeys() {
  const leave = (event: KeyboardEvent) => event.isComposing && event.stopImmediatePropagation()
  addEventListener('keydown', leave, true)
}

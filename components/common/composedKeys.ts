let lastKey = ''

/**
 * While an input method composes, Enter, Escape, the arrows and digits are its own: they confirm, end and pick. Some systems
 * tell the page of them all the same, which must not close a dialog or choose a row for them.
 */
export function leaveComposedKeys() {
  function leave(event: KeyboardEvent) {
    if (!event.isComposing) return
    lastKey = event.code
    event.stopImmediatePropagation()
  }
  addEventListener('keydown', leave, true)
}

/** Whether Enter has ended a composition with the letters as they were typed, such as a security's initials. */
export const isSpelled = ({ data }: CompositionEvent) =>
  /^[\x21-\x7e]+$/.test(data) && lastKey.endsWith('Enter')

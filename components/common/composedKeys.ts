let lastKey = ''
let field: EventTarget | null = null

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
  addEventListener('compositionstart', ({ target }) => (field = target), true)
  addEventListener('compositionend', () => (field = null), true)
}

/** Whether an input method is writing a word, of which its field knows nothing yet. */
export const isComposing = () => !!field && field === document.activeElement

/** For what moves the keyboard: a word would end half-written. */
export function onceComposed(act: () => void) {
  if (isComposing())
    field!.addEventListener('compositionend', () => setTimeout(act), { once: true })
  else act()
}

/** Whether Enter has ended a composition with the letters as they were typed, such as a security's initials. */
export const isSpelled = ({ data }: CompositionEvent) =>
  /^[\x21-\x7e]+$/.test(data) && lastKey.endsWith('Enter')

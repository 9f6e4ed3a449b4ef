/**
 * A held Enter answers only what it was pressed on. When that is a dialog, the keyboard goes back to a button of the page,
 * which the repeated key would press as well: the next dialog would be answered, too, before anybody has read it.
 */
export function keepHeldEnterInPlace() {
  let pressedOn: EventTarget | null = null

  function onKey(event: KeyboardEvent) {
    if (!event.repeat) pressedOn = event.target
    if (event.key !== 'Enter' || event.target === pressedOn) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  addEventListener('keydown', onKey, true)
}

/** Keys for the window or its dialog: the page must hear them, if only to keep F5 from reloading it. */
const isCommand = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  ctrlKey || metaKey || altKey || /^(F\d+|Escape|Tab)$/.test(key)

function keep(event: KeyboardEvent) {
  if (!isCommand(event)) event.stopPropagation()
}

/** Listeners for a form: what is typed into it does not reach the page's key handlers. */
export const keepTypedKeys = { keydown: keep, keypress: keep, keyup: keep }

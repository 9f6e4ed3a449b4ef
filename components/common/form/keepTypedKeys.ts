import { isCombination } from '@/app_shell/keys/typing'

/** Keys for the window or its dialog: the page must hear them, if only to keep F5 from reloading it. */
const isCommand = (event: KeyboardEvent) =>
  isCombination(event) || /^(F\d+|Escape|Tab)$/.test(event.key)

function keep(event: KeyboardEvent) {
  if (!isCommand(event)) event.stopPropagation()
}

/** Listeners for a form: what is typed into it does not reach the page's key handlers. */
export const keepTypedKeys = { keydown: keep, keypress: keep, keyup: keep }

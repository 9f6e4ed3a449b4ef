import { nextTick } from 'vue'

/** What must hear that it is left: a field tells its value then, an embedded page has keys of its own. */
const LEFT = 'input, textarea, [contenteditable], iframe'

const dialogOf = (element: Element) => element.closest('[role="dialog"]')

let pressed: HTMLElement | undefined

/** A table that the pressed tab has replaced leaves the keys to the tab, and with it to the view around both. */
async function passOn({ target }: FocusEvent) {
  await nextTick()
  const isGone = !(target as Element).checkVisibility()
  if (isGone && document.activeElement === document.body) pressed?.focus({ preventScroll: true })
}

/**
 * Who presses a tab wants to see what it names, and goes on with the keys of the table or chart that had them. A dialog
 * gets the keys with any press in it.
 */
export function keepKeyboard(event: MouseEvent) {
  const tab = (event.target as Element).closest<HTMLElement>('[role="tab"]')
  const owner = document.activeElement as HTMLElement | null
  if (!tab || !owner || owner.matches(LEFT) || dialogOf(owner) !== dialogOf(tab)) return
  event.preventDefault()
  pressed = tab
  owner.addEventListener('focusout', passOn, { once: true })
}

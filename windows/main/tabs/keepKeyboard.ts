import { nextTick } from 'vue'
import { returnKeyboard } from '../header/lentKeyboard'

/** What must hear that it is left: a field tells its value then, an embedded page has keys of its own. */
const LEFT = 'input, textarea, iframe'

/** Tabs, the buttons that stand in a row with them, and what is below the view: the marquee and the status bar. */
const PRESSED =
  '[role="tab"], [role="tablist"] > button, [role="tablist"] + button, .main-area ~ :is(aside, footer) button'

/** The rows above and below the view. */
const ROWS = '.main > header, .main-area ~ :is(aside, footer)'
const CONTROLS = 'button, input, a, [tabindex]'

const isBetweenControls = (part: Element) => !part.closest(CONTROLS) && !!part.closest(ROWS)

const dialogOf = (element: Element) => element.closest('[role="dialog"]')

let pressed: HTMLElement | undefined

/** A table that the pressed tab has replaced leaves the keys to the view around both, which hands them on to the next. */
async function passOn({ target }: FocusEvent) {
  await nextTick()
  const isGone = !(target as Element).checkVisibility()
  if (!isGone || document.activeElement !== document.body) return
  const view = pressed?.closest<HTMLElement>('[tabindex="-1"]') ?? pressed
  view?.focus({ preventScroll: true })
}

/**
 * Who presses a tab or a button wants to see what it names, and goes on with the keys of the table or chart that had
 * them. A dialog gets the keys with any press in it.
 */
export function keepKeyboard(event: MouseEvent) {
  const part = event.target as Element
  const owner = document.activeElement as HTMLElement | null
  if (!owner || owner.matches(LEFT) || dialogOf(owner) !== dialogOf(part)) return
  if (isBetweenControls(part)) {
    event.preventDefault()
    // The press may close a menu, whose title has the keys.
    if (owner.closest(ROWS)) returnKeyboard()
    return
  }
  const button = part.closest<HTMLElement>(PRESSED)
  // A tab that has got the keys leaves them to the next one: its frame would stay around it.
  if (!button || owner.matches(PRESSED)) return
  event.preventDefault()
  pressed = button
  owner.addEventListener('focusout', passOn, { once: true })
}

/** A panel that goes with the security before leaves the keys to the view around it. */
export async function leaveToView(event: FocusEvent) {
  const [left, ...around] = event.composedPath() as HTMLElement[]
  await nextTick()
  if (left!.checkVisibility() || document.activeElement !== document.body) return
  const takesKeys = (each: EventTarget) =>
    each instanceof HTMLElement && each.matches('[tabindex]') && each.checkVisibility()
  around.find(takesKeys)?.focus({ preventScroll: true })
}

// Put into every page of the terminal's own origin that a tab shows, once it has loaded.
import { passOnKeys } from '../bootstrap/innerKeys'
import { stayInTab, takeOverNewWindows } from '../bootstrap/links'
import type { GuestReport } from '../runtime/bridge/guestProtocol'
import { FRAME_NEWS } from './frameNews'

const report = (detail: GuestReport) =>
  void frameElement?.dispatchEvent(new CustomEvent(FRAME_NEWS, { detail }))

/** Function keys are the terminal's; F11 stays the browser's. */
const FUNCTION_KEYS = /^F([1-9]|10|12)$/

function pressKey(event: KeyboardEvent) {
  const { keyCode, altKey, metaKey, ctrlKey, shiftKey, key } = event
  if (FUNCTION_KEYS.test(key)) event.preventDefault()
  const target = event.composedPath()[0] as HTMLElement
  if (target.isContentEditable || /^(INPUT|TEXTAREA)$/.test(target.tagName)) return
  // A field inside an element that hides it has the focus.
  if (!ctrlKey && !metaKey && target.matches(':focus:not(:focus-visible)')) return
  report({ type: 'key', eventKeyboard: { keyCode, altKey, metaKey, ctrlKey, shiftKey, key } })
}

addEventListener('keydown', pressKey, true)
// The first frame inside, unless it is of another origin: that one may post its keys.
document.querySelector('iframe')?.contentDocument?.addEventListener('keydown', pressKey, true)
passOnKeys(report)
takeOverNewWindows((url) => report({ type: 'new-window', url }))
stayInTab()

// Runs in every frame of a guest, in a script world that its pages cannot reach: what it reports, the user did.
import { replaceMenu } from './menu'
import { report } from './report'

/** Only the user's own click tells an editor that a page has made of a plain element from a part that can be scrolled. */
let editor: Element | undefined

function followEditor({ isTrusted }: Event) {
  const { activeElement } = document
  const isEditor = activeElement?.matches('[tabindex]:not([tabindex^="-"], a, button, [role])')
  if (isTrusted) editor = isEditor ? activeElement! : undefined
}

function keyPressed(event: KeyboardEvent) {
  if (!event.isTrusted) return
  report('gesture')
  const target = event.composedPath()[0] as HTMLElement
  const { keyCode, altKey, metaKey, ctrlKey, shiftKey, key } = event
  if (target.isContentEditable || /^(INPUT|TEXTAREA)$/.test(target.tagName)) return
  // Whatever is typed into shows its focus. Where it does not, a field that its element hides from everybody has it.
  const isHidden = target.matches(':focus:not(:focus-visible)')
  if (!ctrlKey && !metaKey && (isHidden || target === editor)) return
  const time = performance.timeOrigin + event.timeStamp
  report('key', { keyCode, altKey, metaKey, ctrlKey, shiftKey, key, time })
}

replaceMenu()
addEventListener('pointerdown', (event) => event.isTrusted && report('gesture'), true)
addEventListener('pointerup', followEditor, true)
addEventListener('keydown', keyPressed, true)

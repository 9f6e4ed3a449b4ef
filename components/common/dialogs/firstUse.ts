import { type Component, defineAsyncComponent } from 'vue'
import { isCombination, isTextField, isTyped } from '@/app_shell/keys/typing'

let loading = 0
let held: KeyboardEvent[] = []

function hold(event: KeyboardEvent) {
  // Who writes in a field goes on there, unless it is the dialog's and earlier keys still wait for it.
  if (isCombination(event) || (!held.length && isTextField(event.target))) return
  event.preventDefault()
  event.stopImmediatePropagation()
  if (!event.repeat) held.push(event)
}

/** A key that a script sends reaches all listeners, but types nothing by itself. */
function press(event: KeyboardEvent) {
  const target = document.activeElement ?? document.body
  const isLeft = target.dispatchEvent(new KeyboardEvent('keydown', event))
  if (isLeft && isTyped(event) && isTextField(target))
    document.execCommand('insertText', false, event.key)
}

function release() {
  if (--loading) return
  removeEventListener('keydown', hold, true)
  const keys = held
  held = []
  keys.forEach(press)
}

/** Keys that are pressed while a dialog's code loads wait for it, and would else go to the page behind. */
export async function keepKeysFor<Code>(code: Promise<Code>) {
  if (!loading++) addEventListener('keydown', hold, true)
  try {
    return await code
  } finally {
    // By then the dialog is shown, and has taken the keyboard if it wants it.
    setTimeout(release)
  }
}

/** A dialog whose code is loaded when it is shown for the first time. */
export const dialogOnFirstUse = <Dialog extends Component>(
  load: () => Promise<{ default: Dialog }>,
) => defineAsyncComponent(() => keepKeysFor(load()))

import { type Component, defineAsyncComponent } from 'vue'
import { isCombination, isTextField, isTyped, pressedAgain } from '@/app_shell/keys/typing'
import { pause } from '@/app_shell/utils/timing'

type Field = (target: EventTarget | null) => boolean

/** Of each code that is loading, where its user goes on writing meanwhile. */
const loading: Field[] = []
const held: KeyboardEvent[] = []
let pressed: KeyboardEvent | undefined

function hold(event: KeyboardEvent) {
  if (event === pressed) return
  // The field may be the dialog's, and earlier keys still wait for it.
  const isElsewhere = !held.length && loading.every((isLeft) => isLeft(event.target))
  if (isCombination(event) || isElsewhere) return
  event.preventDefault()
  event.stopImmediatePropagation()
  if (!event.repeat) held.push(event)
}

/** A key that a script sends reaches all listeners, but types nothing by itself. */
function press(event: KeyboardEvent) {
  const target = document.activeElement ?? document.body
  pressed = pressedAgain(event)
  const isLeft = target.dispatchEvent(pressed)
  if (isLeft && isTyped(event) && isTextField(target))
    document.execCommand('insertText', false, event.key)
}

async function release(isLeft: Field) {
  loading.splice(loading.indexOf(isLeft), 1)
  while (!loading.length && held.length) {
    press(held.shift()!)
    // The next one is for what this one has shown.
    await pause()
  }
  if (!loading.length) removeEventListener('keydown', hold, true)
}

/**
 * Keys that are pressed while a dialog's code loads wait for it, and would else go to the page behind. Those in a field
 * that `isLeft` are not meant for it.
 */
export async function keepKeysFor<Code>(code: Promise<Code>, isLeft: Field = isTextField) {
  if (loading.push(isLeft) === 1) addEventListener('keydown', hold, true)
  try {
    return await code
  } finally {
    // By then the dialog is shown, and has taken the keyboard if it wants it.
    setTimeout(release, 0, isLeft)
  }
}

/** Drops the keys that wait, where what they were meant for has not come. */
export const forgetKeys = () => void held.splice(0)

/** A dialog whose code is loaded when it is shown for the first time. */
export const dialogOnFirstUse = <Dialog extends Component>(
  load: () => Promise<{ default: Dialog }>,
) => defineAsyncComponent(() => keepKeysFor(load()))

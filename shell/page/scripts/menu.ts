import { answerKey } from './engineKeys'
import { report, type Command } from './report'

const commands: Record<string, Command> = {
  w: 'close',
  f4: 'close',
  '=': 'zoomIn',
  '+': 'zoomIn',
  '-': 'zoomOut',
  0: 'resetZoom',
}

function menuKeyPressed(event: KeyboardEvent) {
  const { key, ctrlKey, metaKey, altKey, shiftKey, isTrusted } = event
  if ((ctrlKey || metaKey) && !altKey) {
    const command = shiftKey && /^[a-z]$/i.test(key) ? undefined : commands[key.toLowerCase()]
    if (command && isTrusted) report('command', command)
    if (command || /^[qw]$/i.test(key)) event.preventDefault()
  }
  // Behind whatever the page has added meanwhile.
  removeEventListener('keydown', answerKey)
  addEventListener('keydown', answerKey)
}

/** With Ctrl the wheel zooms the window, whatever it does elsewhere. */
function wheelTurned(event: WheelEvent) {
  if (!event.ctrlKey || !event.isTrusted) return
  event.preventDefault()
  event.stopImmediatePropagation()
  report('command', 'turnWheel', (event as WheelEvent & { wheelDeltaY: number }).wheelDeltaY)
}

/** The engine opens a file that is dropped on a page in a window of its own. Fields take what they can hold. */
function refuseDrop(event: DragEvent) {
  const { target, defaultPrevented } = event
  const dataTransfer = event.dataTransfer!
  const fields = dataTransfer.types.includes('Files')
    ? 'input[type=file]'
    : 'input, textarea, [contenteditable]'
  if (defaultPrevented || (target as Element).closest?.(fields)) return
  event.preventDefault()
  dataTransfer.dropEffect = 'none'
}

/** Puts the application's menu, its keys and the mouse in the place of the engine's. */
export function replaceMenu() {
  addEventListener('contextmenu', (event) => event.preventDefault())
  addEventListener('keydown', menuKeyPressed, true)
  addEventListener('wheel', wheelTurned, { capture: true, passive: false })
  // The side buttons of a mouse would travel through a history that all frames of the window share.
  const buttonReleased = (event: MouseEvent) => {
    if (event.button > 2) event.preventDefault()
    if (event.button === 3 && event.isTrusted) report('back')
  }
  addEventListener('mouseup', buttonReleased, true)
  for (const type of ['dragenter', 'dragover', 'drop'] as const) addEventListener(type, refuseDrop)
  // A maximised window may fill the screen already, and then no size changes.
  addEventListener('keyup', ({ key }) => key === 'F11' && report('command', 'fullScreen'), true)
}

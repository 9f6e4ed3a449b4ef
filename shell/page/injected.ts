// Texts that run inside pages. They are kept as texts because a compiled function would bring helpers
// of the compiler along that no page has.

/** The name under which a page tells the shell what happens: as JSON, a name and what belongs to it. */
export const REPORT = '__shellReport'

/** The name under which the shell tells a window's page what frame it has. */
export const SET_FRAME = '__shellSetFrame'

const reporter = `
const report = (...news) => globalThis.${REPORT}?.(JSON.stringify(news))`

/**
 * The browser engine has a menu and keys of its own for tabs, history, downloads and the like, which a
 * terminal must not answer. Editing, reloading, full screen and Ctrl+Shift+I for the developer tools stay; zooming,
 * minimising and closing are the shell's. Of the keys that are left the page is heard first, and keeps those that it
 * takes.
 */
const answerKey = `
// Each kind without Shift and with it.
const engineKeys = {
  ctrl: [/^([bdefghjklmnopstu]|F5)$/i, /^([abdefghjklmnopstu]|Delete|F5)$/i],
  alt: [/^(Arrow(Left|Right)|Home|[def])$/i, /^(Arrow(Left|Right)|Home|[a-z])$/i],
  plain: [/^F([1-9]|1[02])$/, /^(F([1-9]|12)|Escape)$/],
}
const answerKey = (event) => {
  const { key, ctrlKey, metaKey, altKey, shiftKey, isTrusted, defaultPrevented } = event
  const held = ctrlKey || metaKey ? 'ctrl' : altKey ? 'alt' : 'plain'
  const isFree = isTrusted && !defaultPrevented
  const minimises = held === 'ctrl' && !altKey && !shiftKey && /^m$/i.test(key)
  if (minimises && isFree) report('command', 'minimize')
  // From a guest, the engine would load the whole window anew, and all its tabs would be gone.
  const reloads = window !== top && held === 'ctrl' && /^(r|F5)$/i.test(key)
  if (reloads && isFree) report('reload')
  if (reloads || engineKeys[held][Number(shiftKey)].test(key)) event.preventDefault()
}`

/** A page that keeps a key from whatever stands around it must not leave it to the engine. */
const stoppedKeys = `
addEventListener('keydown', (event) => {
  for (const name of ['stopPropagation', 'stopImmediatePropagation'])
    event[name] = () => {
      Event.prototype[name].call(event)
      queueMicrotask(() => answerKey(event))
    }
}, true)`

const menuKeys = `${answerKey}
addEventListener('contextmenu', (event) => event.preventDefault())
const commands = { w: 'close', f4: 'close', '=': 'zoomIn', '+': 'zoomIn', '-': 'zoomOut', 0: 'resetZoom' }
addEventListener('keydown', (event) => {
  const { key, ctrlKey, metaKey, altKey, shiftKey, isTrusted } = event
  if ((ctrlKey || metaKey) && !altKey) {
    const command = !(shiftKey && /^[a-z]$/i.test(key)) && commands[key.toLowerCase()]
    if (command && isTrusted) report('command', command)
    if (command || /^[qw]$/i.test(key)) event.preventDefault()
  }
  removeEventListener('keydown', answerKey)
  addEventListener('keydown', answerKey)
}, true)
// With Ctrl the wheel zooms the window, whatever it does elsewhere.
addEventListener('wheel', (event) => {
  if (!event.ctrlKey || !event.isTrusted) return
  event.preventDefault()
  event.stopImmediatePropagation()
  report('command', 'turnWheel', event.wheelDeltaY)
}, { capture: true, passive: false })
// The side buttons of a mouse would travel through a history that all frames of the window share.
addEventListener('mouseup', (event) => {
  if (event.button > 2) event.preventDefault()
  if (event.button === 3 && event.isTrusted) report('back')
}, true)
// The engine opens a file that is dropped on a page in a window of its own. Fields take what they can hold.
const refuseDrop = (event) => {
  const { target, dataTransfer, defaultPrevented } = event
  const fields = dataTransfer.types.includes('Files')
    ? 'input[type=file]'
    : 'input, textarea, [contenteditable]'
  if (defaultPrevented || target.closest?.(fields)) return
  event.preventDefault()
  dataTransfer.dropEffect = 'none'
}
for (const type of ['dragenter', 'dragover', 'drop']) addEventListener(type, refuseDrop)
// A maximised window may fill the screen already, and then no size changes.
addEventListener('keyup', ({ key }) => key === 'F11' && report('command', 'fullScreen'), true)`

const windowEvents = `
for (const type of ['focus', 'blur', 'resize']) addEventListener(type, () => report(type))
// Which element takes the keyboard from the page is known only after the event.
const tellKeyboard = () => report('keyboard', document.activeElement?.localName === 'iframe')
for (const type of ['focus', 'blur']) addEventListener(type, () => setTimeout(tellKeyboard))
document.addEventListener('fullscreenchange', () => report('resize'))
document.addEventListener('visibilitychange', () => report('visibilitychange'))
// Every close is put to the shell, which may refuse it.
addEventListener('beforeunload', (event) => event.preventDefault())`

/** What a frame would do: a window moves by what its styles call "app-region: drag", and sizes at its edges. */
const grips = `
const press = (grip, { button, screenX, screenY, clientX, clientY }) =>
  button === 0 &&
  report('press', { grip, x: screenX, y: screenY, across: clientX / innerWidth, down: clientY })
const isTitle = (element) => {
  if (!element || element.matches('button, input, a')) return false
  const region = getComputedStyle(element).getPropertyValue('app-region')
  return region === 'drag' || (region !== 'no-drag' && isTitle(element.parentElement))
}
// Elements of their own: a guest would keep the pointer's events to itself.
const edges = document.createElement('div')
const shadow = edges.attachShadow({ mode: 'closed' })
const sides = { n: 'top', s: 'bottom', w: 'left', e: 'right' }
for (const grip of ['n', 's', 'w', 'e', 'nw', 'ne', 'sw', 'se']) {
  const edge = shadow.appendChild(document.createElement('div'))
  const size = grip.length * 4 + 'px'
  Object.assign(edge.style, { position: 'fixed', zIndex: 2 ** 31 - 1, cursor: grip + '-resize' })
  edge.style.width = /[we]/.test(grip) ? size : '100%'
  edge.style.height = /[ns]/.test(grip) ? size : '100%'
  edge.style[sides[/s/.test(grip) ? 's' : 'n']] = edge.style[sides[/e/.test(grip) ? 'e' : 'w']] = 0
  edge.addEventListener('mousedown', (event) => (event.preventDefault(), press(grip, event)))
}
addEventListener('mousedown', (event) => {
  if (!isTitle(event.target)) return
  // As on the title of a frame, what has the keyboard keeps it.
  event.preventDefault()
  press('title', event)
}, true)
addEventListener('mouseup', () => report('release'), true)
globalThis.${SET_FRAME} = (hasSystemFrame, hasEdges) => {
  const root = document.documentElement
  root?.toggleAttribute('data-system-frame', hasSystemFrame)
  if (!hasEdges) edges.remove()
  else if (!edges.isConnected) root?.append(edges)
}`

export const windowSource = (script: string) =>
  `if (window === top) {{${reporter}${menuKeys}${stoppedKeys}${windowEvents}${grips}\n}\n${script}\n}`

/** Runs in every frame of a guest, among the page's own scripts: only there is it known what they stop. */
export const guestKeysSource = `{${reporter}${answerKey}${stoppedKeys}\n}`

/** Runs in every frame of a guest, in a script world that its pages cannot reach: what it reports, the user did. */
export const guestInputSource = `{${reporter}${menuKeys}
addEventListener('pointerdown', (event) => event.isTrusted && report('gesture'), true)
// Only the user's own click tells an editor that a page has made of a plain element from a part that can be scrolled.
let editor
addEventListener('pointerup', ({ isTrusted }) => {
  const { activeElement } = document
  const isEditor = activeElement?.matches('[tabindex]:not([tabindex^="-"], a, button, [role])')
  if (isTrusted) editor = isEditor ? activeElement : undefined
}, true)
addEventListener('keydown', (event) => {
  if (!event.isTrusted) return
  report('gesture')
  const [target] = event.composedPath()
  const { keyCode, altKey, metaKey, ctrlKey, shiftKey, key } = event
  if (target.isContentEditable || /^(INPUT|TEXTAREA)$/.test(target.tagName)) return
  // Whatever is typed into shows its focus. Where it does not, a field that its element hides from everybody has it.
  const isHidden = target.matches(':focus:not(:focus-visible)')
  if (!ctrlKey && !metaKey && (isHidden || target === editor)) return
  const time = performance.timeOrigin + event.timeStamp
  report('key', { keyCode, altKey, metaKey, ctrlKey, shiftKey, key, time })
}, true)
}`

import { report } from './report'

/** The engine's keys by what is held with them, each without Shift and with it. */
const engineKeys = {
  ctrl: [/^([bdefghjklmnopstu]|F5)$/i, /^([abdefghjklmnopstu]|Delete|F5)$/i],
  alt: [/^(Arrow(Left|Right)|Home|[def])$/i, /^(Arrow(Left|Right)|Home|[a-z])$/i],
  plain: [/^F([1-9]|1[02])$/, /^(F([1-9]|12)|Escape)$/],
} as const

/**
 * The browser engine has a menu and keys of its own for tabs, history, downloads and the like, which a
 * terminal must not answer. Editing, reloading, full screen and Ctrl+Shift+I for the developer tools stay; zooming,
 * minimising and closing are the shell's. Of the keys that are left the page is heard first, and keeps those that it
 * takes.
 */
export function answerKey(event: KeyboardEvent) {
  const { key, ctrlKey, metaKey, altKey, shiftKey, isTrusted, defaultPrevented } = event
  const held = ctrlKey || metaKey ? 'ctrl' : altKey ? 'alt' : 'plain'
  const isFree = isTrusted && !defaultPrevented
  const minimises = held === 'ctrl' && !altKey && !shiftKey && /^m$/i.test(key)
  if (minimises && isFree) report('command', 'minimize')
  // From a guest, the engine would load the whole window anew, and all its tabs would be gone.
  const reloads = window !== top && held === 'ctrl' && /^(r|F5)$/i.test(key)
  if (reloads && isFree) report('reload')
  if (reloads || engineKeys[held][shiftKey ? 1 : 0].test(key)) event.preventDefault()
}

/** A page that keeps a key from whatever stands around it must not leave it to the engine. */
export function followStoppedKeys() {
  const follow = (event: KeyboardEvent) => {
    for (const name of ['stopPropagation', 'stopImmediatePropagation'] as const)
      event[name] = () => {
        Event.prototype[name].call(event)
        queueMicrotask(() => answerKey(event))
      }
  }
  addEventListener('keydown', follow, true)
}

/*
 * Gives pages an object through which they drive a window and hear of its events. Their handlers
 * collect in one list for all windows, from which `emit` picks those of one window and event.
 * `handleOf` connects the shell's events to `emit` when it first makes a handle, and the handlers
 * of a page are dropped once it is gone.
 */
import type { Live } from '@/contract/kinds'
import type { WindowHandle, WindowHandleEvent } from '@/contract/services/platform'
import { middleOf } from '@/shell/page/screens'
import type { ShellWindow } from '@/shell/types'
import { live } from '../bridge/members'
import { onPageGone } from '../bridge/pages'

interface Listener {
  window: ShellWindow
  event: WindowHandleEvent
  handler: () => unknown
}

/**
 * `close` is not among these, because the code that creates windows emits it itself: it decides
 * whether the window may close, and for the main window waits for the answers.
 */
const passedOn = [
  'focus',
  'blur',
  'resize',
  'closed',
  'enter-full-screen',
  'leave-full-screen',
] as const

let listeners: Listener[] = []
/**
 * The keys are weak, so this map alone does not keep a window object alive.
 */
const handles = new WeakMap<ShellWindow, Live<WindowHandle>>()

// The predicate tells which handlers belong to the page that has gone; without this `emit` would
// go on calling them.
onPageGone((isTheirs) => {
  listeners = listeners.filter(({ handler }) => !isTheirs(handler))
})

/** Calls the handlers of an event and answers what they answer. */
export const emit = (window: ShellWindow, event: WindowHandleEvent) =>
  listeners
    .filter((listener) => listener.window === window && listener.event === event)
    .map(({ handler }) => Promise.resolve(handler()).catch(() => undefined))

/** What pages get of a window: always the same object for the same window. */
export function handleOf(window: ShellWindow): Live<WindowHandle> {
  const known = handles.get(window)
  // Has to return before the events are connected again, or each handler would run twice for one
  // event.
  if (known) return known
  for (const event of passedOn) window.on(event, () => void emit(window, event))
  const handle = live(createHandle(window))
  handles.set(window, handle)
  return handle
}

const createHandle = (window: ShellWindow): WindowHandle => ({
  id: window.id,
  show: () => window.show(),
  hide: async () => window.hide(),
  close: async () => window.close(),
  destroy: async () => window.destroy(),
  focus: async () => window.focus(),
  moveTop: (options) => window.moveTop(options),
  isVisible: async () => window.isVisible(),
  maximize: async () => window.maximize(),
  unmaximize: async () => window.unmaximize(),
  isMaximized: async () => window.isMaximized(),
  minimize: async () => window.minimize(),
  restore: async () => window.restore(),
  isMinimized: async () => window.isMinimized(),
  getBounds: async () => window.getBounds(),
  getWorkArea: () => window.workArea(),
  setBounds: async (bounds) => window.setBounds(bounds),
  setPosition: async (x, y) => window.setBounds({ x, y }),
  setSize: async (width, height) => window.setBounds({ width, height }),
  // The bounds are read only after the work area has arrived, so a change of size during that wait
  // still counts.
  center: async () => window.setBounds(middleOf(await window.workArea(), window.getBounds())),
  setMinimumSize: async (width, height) => window.setMinimumSize(width, height),
  setResizable: async (flag) => window.setResizable(flag),
  setAlwaysOnTop: async (flag) => window.setAlwaysOnTop(flag),
  setTitle: async (title) => window.setTitle(title),
  // The answer is bare base64 text of a PNG, without the `data:` prefix that an image address
  // needs.
  capturePage: async () => Buffer.from(await window.capture('png')).toString('base64'),
  // The window manager decides about maximising and the place of buttons.
  setMaximizable: async () => undefined,
  setTrafficLightPosition: async () => undefined,
  // A handler stays until its page is gone, as the handle offers no way to take it back. One that
  // is registered twice is called twice.
  on: async (event, handler) => void listeners.push({ window, event, handler }),
})

import { setTimeout as wait } from 'node:timers/promises'
import type { Protocol } from 'devtools-protocol'
import type { Bounds, WindowOptions } from '@/contract/window'
import type { Send } from '../engine/connection'

type State = Protocol.Browser.WindowState
type Limits = Pick<WindowOptions, 'minWidth' | 'minHeight' | 'maxWidth' | 'maxHeight'>

/** The longest that a window manager may take to bring a window back. */
const PATIENCE = 3_000

const clamp = (value: number, low = 0, high = Infinity) => Math.min(Math.max(value, low), high)

/**
 * At a scale of 1.25 or 1.5 the engine tells the whole pixels around a window, on each side up to one more. Taken at
 * its word, the window would grow whenever it is moved.
 */
const isSame = (a: Bounds, b: Bounds) =>
  Math.max(Math.abs(a.x - b.x), Math.abs(a.y - b.y)) <= 1 &&
  Math.max(Math.abs(a.width - b.width), Math.abs(a.height - b.height)) <= 2

export type Frame = ReturnType<typeof createFrame>

/**
 * Position, size and state of a window, as the application wants them and as the user leaves them. The engine knows no
 * hidden windows: where the desktop cannot take one away, it is minimised.
 */
export function createFrame(send: Send, targetId: string, bounds: Bounds, options: WindowOptions) {
  let limits: Limits = options
  /** A smaller screen has to hold all of the window. */
  let room: Pick<Bounds, 'width' | 'height'> = { width: Infinity, height: Infinity }
  let resizable = options.resizable !== false
  /** What the window has, or will have as soon as it is shown. */
  let wanted: State = options.fullscreen ? 'fullscreen' : 'normal'
  let current: State = 'normal'
  let hidden = options.show === false
  /** A window that the application has never shown is nothing that the user could bring back. */
  let wasShown = !hidden
  /** Counts what the application changes: an older answer of the engine is worth nothing. */
  let changes = 0
  /** The application has placed the window while it was hidden. Otherwise it comes back where the user left it. */
  let hasNewBounds = false
  let learning: Promise<void> | undefined
  const windowId = send('Browser.getWindowForTarget', { targetId }).then(
    (answer) => answer.windowId,
  )
  windowId.catch(() => undefined)

  const set = (next: Protocol.Browser.Bounds) => {
    changes += 1
    return windowId
      .then((id) => send('Browser.setWindowBounds', { windowId: id, bounds: next }))
      .catch(() => undefined) // A window manager may refuse, and a closed window needs no bounds.
  }
  const applyBounds = () =>
    void set({ left: bounds.x, top: bounds.y, width: bounds.width, height: bounds.height })

  const ask = async () =>
    (await send('Browser.getWindowBounds', { windowId: await windowId })).bounds

  /**
   * Nothing tells of a window that was moved by the desktop's own means: it would come back where it was before. A busy
   * engine answers when the window is hidden already, which it takes for minimised.
   */
  async function learnPlace() {
    const before = changes
    const { windowState, left: x = 0, top: y = 0 } = await ask()
    const isPlace = windowState === 'normal' || windowState === 'minimized'
    if (!isPlace || changes !== before || hasNewBounds) return
    const found = { ...bounds, x, y }
    if (!isSame(found, bounds)) bounds = found
  }

  function change(next: State) {
    if (next === current) return
    // From the task bar a window comes back maximised only if it was minimised so. Between other special states the
    // engine goes by way of the normal one.
    const isDirect = current === 'maximized' && next === 'minimized'
    if (current !== 'normal' && next !== 'normal' && !isDirect) void set({ windowState: 'normal' })
    void set({ windowState: next })
    current = next
  }

  const become = (state: State) => {
    wanted = state
    if (!hidden) change(state)
  }

  const fit = ({ width, height, ...position }: Bounds): Bounds => ({
    ...position,
    width: clamp(width, Math.min(limits.minWidth ?? 0, room.width), limits.maxWidth),
    height: clamp(height, Math.min(limits.minHeight ?? 0, room.height), limits.maxHeight),
  })

  const frame = {
    isVisible: () => !hidden,
    isMaximized: () => wanted === 'maximized',
    isMinimized: () => wanted === 'minimized',
    isFullScreen: () => wanted === 'fullscreen',
    wasShown: () => wasShown,
    hasNewBounds: () => hasNewBounds,
    /** Whether the user may size the window now. */
    hasEdges: () => resizable && wanted === 'normal',
    fit,
    applyBounds,
    getBounds: () => ({ ...bounds }),
    show() {
      hasNewBounds = false
      hidden = false
      wasShown = true
      // The user had minimised the window, before the application hid it or now shows something new in it.
      if (wanted === 'minimized') wanted = 'normal'
      // By way of the normal state it would shrink for a moment.
      if (current === 'maximized' && wanted === current) return void set({ windowState: current })
      change('normal')
      applyBounds()
      change(wanted)
    },
    hide() {
      hidden = true
      change('minimized')
    },
    /** The desktop has taken the window away, and with it whatever state it had. */
    taken() {
      changes += 1
      if (!hidden) learning = learnPlace().catch(() => undefined)
      hidden = true
      current = 'normal'
    },
    /** Before a window that was taken away is shown again, its place must be known. */
    learned: () => learning,
    /** The desktop has put the window back. The engine hears of it a moment later, and refuses whatever it is told before. */
    async putBack() {
      const before = changes
      for (const end = Date.now() + PATIENCE; Date.now() < end; await wait(10)) {
        // A window that has closed needs no state.
        const state = (await ask().catch(() => undefined))?.windowState ?? 'normal'
        if (changes !== before) return
        if (state !== 'minimized') return void (current = state)
      }
    },
    maximize: () => become('maximized'),
    unmaximize() {
      if (wanted !== 'maximized') return
      become('normal')
      frame.setBounds({})
    },
    minimize: () => become('minimized'),
    restore: () => void (wanted === 'minimized' && become('normal')),
    setBounds(next: Partial<Bounds>) {
      bounds = fit({ ...bounds, ...next })
      hasNewBounds = hidden
      if (hidden || wanted !== 'normal') return
      applyBounds()
    },
    setMinimumSize(minWidth: number, minHeight: number) {
      limits = { ...limits, minWidth, minHeight }
      frame.setBounds({})
    },
    setRoom: (next: typeof room) => void (room = next),
    setResizable: (flag: boolean) => void (resizable = flag),
    /** The user or the window manager may have changed the window: learns how it stands now. */
    async refresh() {
      const before = changes
      const now = await ask()
      if (changes !== before) return
      const { windowState = 'normal', left = 0, top = 0, width = 0, height = 0 } = now
      // The window is still hidden, or is the first one, which waits for its page without being minimised.
      if (hidden && (windowState === 'minimized' || current !== 'minimized')) return
      current = windowState
      // A busy window manager may activate a window at its opening, after it was hidden.
      if (!wasShown) return frame.hide()
      wanted = windowState
      hidden = false
      if (windowState !== 'normal') return
      const found = { x: left, y: top, width, height }
      if (isSame(found, bounds)) return
      const allowed = resizable
        ? fit(found)
        : { ...found, width: bounds.width, height: bounds.height }
      bounds = allowed
      if (allowed.width !== width || allowed.height !== height) applyBounds()
    },
  }
  return frame
}

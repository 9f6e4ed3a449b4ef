import { EventEmitter } from 'node:events'
import { setTimeout as wait } from 'node:timers/promises'
import type { Bounds } from '@/contract/window'
import type { NativeWindow } from '../desktop/types'
import type { Connection, Session } from '../engine/connection'
import { toEngineAddress } from '../requests/address'
import { interceptWindow } from '../requests/intercept'
import type { SchemeAnswer, ShellOptions, ShellWindow, WindowEvent } from '../types'
import { followClosing } from './closing'
import { putOnDesktop, type DesktopSetup } from './desktopWindow'
import { createFrame } from './frame'
import { createGuest, type Guest } from './guest'
import { attachToFrames } from './guestFrames'
import { followGuests, frameName } from './guests'
import { consoleLine, createPage, type Page } from './page'
import { followNewWindows, hear, type Reports } from './reports'
import { REPORT, type Command } from './scripts/report'
import ownScript from './scripts/window?script'
import { createZoom } from './zoom'

/** A page that takes longer than this holds nothing up. */
const PAINT_TIME = 2_000

/** The longest that the engine takes to enter or leave the full screen. */
const FULL_SCREEN_TIME = 1_000

/** Windows open empty, before they are sent to a page. */
const isBlank = (address: string) => /^(data:|about:|$)/.test(address)

/** The origin as the engine names it. */
const originOf = ({ protocol, origin }: URL) => (protocol === 'file:' ? 'file://' : origin)

export interface WindowSetup
  extends
    DesktopSetup,
    Pick<ShellOptions, 'windowScript' | 'guestScript' | 'guestUserAgent' | 'onConsole'> {
  id: number
  bounds: Bounds
  answerOwn(address: URL, body: string, window: ShellWindow): Promise<SchemeAnswer>
  onGuest(guest: Guest): void
}

export interface Window extends ShellWindow {
  readonly page: Page
  readonly targetId: string
  readonly native?: NativeWindow
  /** The guests by the id of their session. */
  readonly guests: ReadonlyMap<string, Guest>
  /** Whether a frame is the window's own, or one that its page has made. */
  holds(frameId: string): boolean
  /** What the window's page calls the element that shows a frame. */
  nameOf(frameId: string): Promise<string>
  /** Gives the window its bounds on the screen, shown or not. */
  applyBounds(): void
  /** False while the window is empty still. */
  showsPage(): boolean
  /** Resolves when the page that the window is loading can be seen, or takes too long. */
  painted(): Promise<unknown>
  /** Whether the application lets the window close. */
  mayClose(): boolean
  /** The engine has closed the window. */
  closed(): void
}

export function createWindow(connection: Connection, session: Session, setup: WindowSetup): Window {
  const { id, targetId, options, native } = setup
  const { send, on } = session
  const page = createPage(session, targetId)
  const frame = createFrame(connection.send, targetId, setup.bounds, options)
  const zoom = createZoom(page, () => setup.screens.pixelRatio(targetId))
  const desktop = putOnDesktop({ ...setup, page, frame, zoom, isDestroyed: () => destroyed })
  const frames = new Set([targetId])
  const events = new EventEmitter<Record<WindowEvent, []>>().setMaxListeners(0)
  const closeHandlers: (() => boolean)[] = []
  let destroyed = false
  let closingAgain: NodeJS.Timeout | undefined
  let isReady = false
  let isTypingInFrame = false
  const guests = followGuests(connection, session, prepareGuest, setup.onGuest)
  const pagePainted = new Promise<void>((resolve) =>
    on('Page.lifecycleEvent', ({ name }) => name === 'firstContentfulPaint' && resolve()),
  )
  let wasFullScreen = frame.isFullScreen()
  /** Where the window was sent; besides the application's own pages it may show nothing else. */
  let home: URL | undefined

  /** What the application calls the window last. It stands where the document has no title of its own. */
  let { title } = options
  const setTitle = (expression: string) =>
    void page.evaluate(`void (document.title = ${expression})`).catch(() => undefined)

  const window: Window = {
    ...page,
    page,
    targetId,
    native,
    guests,
    id,
    // Whatever else may come to stand in the window is not heard.
    expose: (name, handler) =>
      page.expose(name, (message, origin) => {
        if (home && origin === originOf(home)) handler(message, origin)
      }),
    async load(address) {
      home = new URL(toEngineAddress(address))
      try {
        await page.prepared()
        const { errorText } = await send('Page.navigate', { url: home.href })
        if (errorText && errorText !== 'net::ERR_ABORTED') throw new Error(errorText)
      } catch (error) {
        // A window that has closed needs no page any more.
        if (!destroyed) throw new Error(`${address} does not load`, { cause: error })
      }
    },
    async reload() {
      await send('Page.reload')
    },
    ...frame,
    ...desktop,
    setZoomFactor: zoom.set,
    setTitle(next) {
      title = next
      setTitle(JSON.stringify(next))
    },
    close: () => void (window.mayClose() && window.destroy()),
    destroy() {
      if (destroyed) return
      events.emit('closing')
      destroyed = true
      const close = () => connection.send('Target.closeTarget', { targetId }).catch(() => undefined)
      void close()
      // A refusal that is still on its way to the engine calls this closing off too.
      closingAgain = setInterval(close, 500).unref()
    },
    isDestroyed: () => destroyed,
    holds: (frameId) => frames.has(frameId),
    nameOf: (frameId) => frameName(session, frameId),
    onNewWindow: (handler) => followNewWindows(session, handler),
    showsPage: () => !isBlank(page.url()),
    painted: async () => home && !destroyed && Promise.race([pagePainted, wait(PAINT_TIME)]),
    mayClose: () => destroyed || closeHandlers.every((handler) => handler()),
    onClose: (handler) => void closeHandlers.push(handler),
    on: (event, handler) => void events.on(event, handler),
    closed() {
      destroyed = true
      clearInterval(closingAgain)
      for (const guest of guests.values()) guest.closed()
      guests.clear()
      events.emit('closed')
    },
  }

  /** The keys of the application's menu that the engine does not answer as a terminal should. */
  const commands: Record<Command, (distance: number) => unknown> = {
    minimize: () => options.minimizable !== false && frame.minimize(),
    // The first window is the application: a key that elsewhere closes one tab must not end it.
    close: () => id > 1 && window.close(),
    zoomIn: () => zoom.step(1),
    zoomOut: () => zoom.step(-1),
    resetZoom: zoom.reset,
    turnWheel: zoom.turn,
    fullScreen: fullScreenPressed,
  }
  const command = (name: Command, distance = 0) => commands[name](distance)

  async function resized() {
    await frame.refresh()
    desktop.tellPage()
    events.emit('resize')
    if (frame.isFullScreen() === wasFullScreen) return
    wasFullScreen = !wasFullScreen
    events.emit(wasFullScreen ? 'enter-full-screen' : 'leave-full-screen')
  }

  /** The engine answers the key a moment later, and a maximised window that filled the screen keeps its size. */
  async function fullScreenPressed() {
    const before = wasFullScreen
    const end = Date.now() + FULL_SCREEN_TIME
    for (; frame.isFullScreen() === before && Date.now() < end; await wait(20))
      await frame.refresh()
    await resized()
  }

  const reports: Reports = {
    focus: () => events.emit('focus'),
    blur: () => events.emit('blur'),
    resize: resized,
    visibilitychange: frame.refresh,
    press: desktop.press,
    release: desktop.release,
    keyboard: (isInFrame) => void (isTypingInFrame = isInFrame),
    command,
  }

  function prepare() {
    const answers = interceptWindow(session, {
      frameId: targetId,
      // Files have no origin: only the named one may show.
      mayShow: ({ origin, href }) =>
        href === home?.href || (origin !== 'null' && origin === home?.origin),
      answerOwn: (address, body) => setup.answerOwn(address, body, window),
      guestUserAgent: setup.guestUserAgent,
    })
    void page.prepare('Fetch.enable', answers)
    void page.prepare('Page.setLifecycleEventsEnabled', { enabled: true })
    void page.expose(REPORT, (text) => hear(reports, text))
    void page.prepare('Page.addScriptToEvaluateOnNewDocument', {
      source: `if (window === top) {\n${ownScript}\n${setup.windowScript}\n}`,
    })
    void page.prepare('Target.setAutoAttach', attachToFrames)
  }

  function followPage() {
    page.onDocument(() => events.emit('loading'))
    on('Page.domContentEventFired', () => {
      // The engine asks about closing only where the user has done something.
      page.evaluate('0', { userGesture: true }).catch(() => undefined)
      desktop.tellPage()
      if (!frame.isVisible()) void frame.refresh().catch(() => undefined)
      if (title) setTitle(`document.title || ${JSON.stringify(title)}`)
      if (isReady || !window.showsPage()) return
      isReady = true
      events.emit('ready-to-show')
    })
    on('Page.frameAttached', ({ frameId }) => frames.add(frameId))
    on('Page.loadEventFired', () => events.emit('loaded'))
    on('Inspector.targetCrashed', () => events.emit('crashed'))
  }

  function prepareGuest(guestSession: Session, guestId: string, name: string) {
    return createGuest(connection, guestSession, {
      id: guestId,
      window,
      frameName: name,
      script: setup.guestScript,
      userAgent: setup.guestUserAgent,
      onCommand: command,
    })
  }

  function followConsole(tell: NonNullable<WindowSetup['onConsole']>) {
    on('Runtime.consoleAPICalled', ({ type, args }) => tell(window, type, consoleLine(args)))
    on('Runtime.exceptionThrown', ({ exceptionDetails: { exception, text } }) =>
      tell(window, 'error', exception?.description ?? text),
    )
  }

  prepare()
  followPage()
  followClosing(session, targetId, {
    mayClose: window.mayClose,
    isTypingInFrame: () => isTypingInFrame,
  })
  if (setup.onConsole) followConsole(setup.onConsole)
  return window
}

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
import { attachToFrames, goOn } from './guestFrames'
import { REPORT, windowSource } from './injected'
import { consoleLine, createPage, type Page } from './page'
import { followNewWindows, hear, type Reports } from './reports'
import { middleOf, type Screens } from './screens'
import { createZoom } from './zoom'

/** A page that takes longer than this holds nothing up. */
const PAINT_TIME = 2_000

/** The longest that the engine takes to enter or leave the full screen. */
const FULL_SCREEN_TIME = 1_000

/** Windows open empty, before they are sent to a page. */
const isBlank = (address: string) => /^(data:|about:|$)/.test(address)

/** As the engine names it. */
const originOf = ({ protocol, origin }: URL) => (protocol === 'file:' ? 'file://' : origin)

export interface WindowSetup
  extends
    DesktopSetup,
    Pick<ShellOptions, 'windowScript' | 'guestScript' | 'guestUserAgent' | 'onConsole'> {
  id: number
  targetId: string
  bounds: Bounds
  screens: Screens
  /** The window beside which this one comes up, by its target; the first one's is its own. */
  host: string
  answerOwn(address: URL, body: string, window: ShellWindow): Promise<SchemeAnswer>
  onGuest(guest: Guest): void
}

export interface Window extends ShellWindow {
  readonly page: Page
  readonly targetId: string
  readonly native?: NativeWindow
  /** By the id of their session. */
  readonly guests: ReadonlyMap<string, Guest>
  /** Whether a frame is the window's own, or one that its page has made. */
  holds(frameId: string): boolean
  /** What its page calls the element that shows the frame. */
  nameOf(frameId: string): Promise<string>
  /** Gives it its bounds on the screen, shown or not. */
  applyBounds(): void
  /** False while the window is empty still. */
  showsPage(): boolean
  /** Resolves when the page that the window is loading can be seen, or takes too long. */
  painted(): Promise<unknown>
  /** Whether the application lets the window close. */
  mayClose(): boolean
  /** The engine has closed it. */
  closed(): void
}

export function createWindow(connection: Connection, session: Session, setup: WindowSetup): Window {
  const { id, targetId, options, native, owner, screens, host } = setup
  const { send, on } = session
  const page = createPage(session, targetId)
  const frame = createFrame(connection.send, targetId, setup.bounds, options)
  const pixelRatio = () => screens.pixelRatio(targetId)
  const zoom = createZoom(page, pixelRatio)
  const desktop = putOnDesktop(page, frame, { ...setup, zoom, pixelRatio })
  const frames = new Set([targetId])
  const handlers: [WindowEvent, () => void][] = []
  const closeHandlers: (() => boolean)[] = []
  const guests = new Map<string, Guest>()
  let destroyed = false
  let closingAgain: NodeJS.Timeout | undefined
  let isReady = false
  let isTypingInFrame = false
  const pagePainted = new Promise<void>((resolve) =>
    on('Page.lifecycleEvent', ({ name }) => name === 'firstContentfulPaint' && resolve()),
  )
  let wasFullScreen = frame.isFullScreen()
  /** Counts what the application wants: a window may be hidden again before it has come up. */
  let turns = 0
  /** Where the window was sent; besides the application's own pages it may show nothing else. */
  let home: URL | undefined

  const emit = (event: WindowEvent) => {
    for (const [name, handler] of handlers) if (name === event) handler()
  }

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
    async show() {
      const turn = ++turns
      if (!frame.isVisible() && host !== targetId) {
        await findPlace()
        if (turn !== turns || destroyed) return
      }
      // Not before: a window manager minimises the owner with whatever belongs to it.
      if (owner) native?.belongTo(owner)
      else native?.setListed(true)
      frame.show()
      if (options.focusable !== false) window.focus()
    },
    hide() {
      turns += 1
      native?.setListed(false)
      frame.hide()
    },
    maximize() {
      native?.setListed(true)
      frame.maximize()
    },
    async unmaximize() {
      const room = await screens.around(targetId)
      if (!frame.isMaximized()) return
      frame.setRoom(room)
      const bounds = frame.getBounds()
      if (!(await screens.showButtons(bounds))) frame.setBounds(middleOf(room, bounds))
      frame.unmaximize()
    },
    workArea: () => screens.around(targetId),
    setResizable(flag) {
      frame.setResizable(flag)
      desktop.tellPage()
    },
    setZoomFactor: zoom.set,
    focus: () => void send('Page.bringToFront').catch(() => undefined),
    setAlwaysOnTop: (flag) => native?.setOnTop(flag),
    setTitle(next) {
      title = next
      setTitle(JSON.stringify(next))
    },
    close: () => void (window.mayClose() && window.destroy()),
    destroy() {
      if (destroyed) return
      emit('closing')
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
    on: (event, handler) => void handlers.push([event, handler]),
    closed() {
      destroyed = true
      clearInterval(closingAgain)
      for (const guest of guests.values()) guest.closed()
      guests.clear()
      emit('closed')
    },
  }

  async function findPlace() {
    const hasPlace =
      frame.newPlace() ?? (frame.wasShown() && (await screens.showButtons(frame.getBounds())))
    if (!hasPlace) frame.setBounds(middleOf(await screens.around(host), frame.getBounds()))
    await desktop.moveHidden()
  }

  /** The keys of the application's menu that the engine does not answer as a terminal should. */
  const commands: Reports = {
    minimize: () => options.minimizable !== false && frame.minimize(),
    // The first window is the application: a key that elsewhere closes one tab must not end it.
    close: () => id > 1 && window.close(),
    zoomIn: () => zoom.step(1),
    zoomOut: () => zoom.step(-1),
    resetZoom: zoom.reset,
    turnWheel: zoom.turn,
    fullScreen: fullScreenPressed,
  }
  const command = (name: string, ...values: never[]) => commands[name]?.(...values)

  async function resized() {
    await frame.refresh()
    desktop.tellPage()
    emit('resize')
    if (frame.isFullScreen() === wasFullScreen) return
    wasFullScreen = !wasFullScreen
    emit(wasFullScreen ? 'enter-full-screen' : 'leave-full-screen')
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
    focus: () => emit('focus'),
    blur: () => emit('blur'),
    resize: resized,
    visibilitychange: frame.refresh,
    press: desktop.press,
    release: desktop.release,
    keyboard: (isInFrame: boolean) => void (isTypingInFrame = isInFrame),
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
      source: windowSource(setup.windowScript),
    })
    void page.prepare('Target.setAutoAttach', attachToFrames)
  }

  function followPage() {
    page.onDocument(() => emit('loading'))
    on('Page.domContentEventFired', () => {
      // The engine asks about closing only where the user has done something.
      page.evaluate('0', { userGesture: true }).catch(() => undefined)
      desktop.tellPage()
      if (!frame.isVisible()) void frame.refresh().catch(() => undefined)
      if (title) setTitle(`document.title || ${JSON.stringify(title)}`)
      if (isReady || !window.showsPage()) return
      isReady = true
      emit('ready-to-show')
    })
    on('Page.frameAttached', ({ frameId }) => frames.add(frameId))
    on('Page.loadEventFired', () => emit('loaded'))
    on('Inspector.targetCrashed', () => emit('crashed'))
  }

  function followGuests() {
    const attached = new Set<string>()
    on('Target.attachedToTarget', async ({ sessionId, targetInfo }) => {
      const guestSession = connection.session(sessionId)
      if (targetInfo.type !== 'iframe') return goOn(guestSession)
      attached.add(sessionId)
      const guestId = targetInfo.targetId
      const name = await frameName(session, guestId)
      if (!attached.has(sessionId)) return
      const guest = createGuest(connection, guestSession, {
        id: guestId,
        window,
        frameName: name,
        script: setup.guestScript,
        userAgent: setup.guestUserAgent,
        onCommand: command,
      })
      guests.set(sessionId, guest)
      setup.onGuest(guest)
      goOn(guestSession)
    })
    on('Target.detachedFromTarget', ({ sessionId }) => {
      attached.delete(sessionId)
      connection.forget(sessionId)
      guests.get(sessionId)?.closed()
      guests.delete(sessionId)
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
  followGuests()
  if (setup.onConsole) followConsole(setup.onConsole)
  return window
}

async function frameName({ send }: Session, frameId: string) {
  try {
    const { backendNodeId } = await send('DOM.getFrameOwner', { frameId })
    const { node } = await send('DOM.describeNode', { backendNodeId })
    const attributes = node.attributes ?? []
    // Names and values take turns.
    const index = attributes.findIndex((text, at) => at % 2 === 0 && text === 'name')
    return (index >= 0 && attributes[index + 1]) || ''
  } catch {
    return ''
  }
}

import { setTimeout as wait } from 'node:timers/promises'
import type { Bounds, WindowOptions } from '@/contract/window'
import type { Connection, Session } from '../engine/connection'
import { toEngineAddress } from '../requests/address'
import { interceptWindow } from '../requests/intercept'
import type { SchemeAnswer, ShellOptions, ShellWindow, WindowEvent } from '../types'
import { createFrame } from './frame'
import { createGuest, type Guest } from './guest'
import { REPORT, windowSource } from './injected'
import { createPage, type Page } from './page'

/** A page that takes longer than this holds nothing up. */
const PAINT_TIME = 2_000

/** Windows open empty, before they are sent to a page. */
const isBlank = (address: string) => /^(data:|about:|$)/.test(address)

/** As the engine names it. */
const originOf = ({ protocol, origin }: URL) => (protocol === 'file:' ? 'file://' : origin)

/** How long after the start of a navigation the engine may still ask the old page whether it may go. */
const NAVIGATION_TIME = 500

export interface WindowSetup extends Pick<
  ShellOptions,
  'windowScript' | 'guestScript' | 'guestUserAgent' | 'onConsole'
> {
  id: number
  targetId: string
  bounds: Bounds
  options: WindowOptions
  answerOwn(address: URL, body: string, window: ShellWindow): Promise<SchemeAnswer>
  onGuest(guest: Guest): void
}

export interface Window extends ShellWindow {
  readonly page: Page
  /** By the id of their session. */
  readonly guests: ReadonlyMap<string, Guest>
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
  const { id, targetId, options } = setup
  const { send, on } = session
  const page = createPage(session, targetId)
  const frame = createFrame(connection.send, targetId, setup.bounds, options)
  const handlers: [WindowEvent, () => void][] = []
  const closeHandlers: (() => boolean)[] = []
  const guests = new Map<string, Guest>()
  let destroyed = false
  let isReady = false
  const pagePainted = new Promise<void>((resolve) =>
    on('Page.lifecycleEvent', ({ name }) => name === 'firstContentfulPaint' && resolve()),
  )
  let navigationStart = 0
  /** Where the window was sent; besides the application's own pages it may show nothing else. */
  let home: URL | undefined

  const emit = (event: WindowEvent) => {
    for (const [name, handler] of handlers) if (name === event) handler()
  }

  const setTitle = (expression: string) =>
    void page.evaluate(`void (document.title = ${expression})`).catch(() => undefined)

  const window: Window = {
    ...page,
    page,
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
    show() {
      frame.show()
      window.focus()
    },
    focus: () => void send('Page.bringToFront').catch(() => undefined),
    // The window manager decides about this.
    setAlwaysOnTop: () => undefined,
    setTitle: (title) => setTitle(JSON.stringify(title)),
    close: () => void (window.mayClose() && window.destroy()),
    destroy() {
      if (destroyed) return
      destroyed = true
      connection.send('Target.closeTarget', { targetId }).catch(() => undefined)
    },
    isDestroyed: () => destroyed,
    showsPage: () => !isBlank(page.url()),
    painted: async () => home && !destroyed && Promise.race([pagePainted, wait(PAINT_TIME)]),
    mayClose: () => destroyed || closeHandlers.every((handler) => handler()),
    onClose: (handler) => void closeHandlers.push(handler),
    on: (event, handler) => void handlers.push([event, handler]),
    closed() {
      destroyed = true
      for (const guest of guests.values()) guest.emit('closed')
      guests.clear()
      emit('closed')
    },
  }

  const reports: Record<string, () => void> = {
    focus: () => emit('focus'),
    blur: () => emit('blur'),
    resize: () =>
      void frame.refresh().then(
        () => emit('resize'),
        () => undefined,
      ),
    visibilitychange: () => void frame.refresh().catch(() => undefined),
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
    void page.expose(REPORT, (event) => reports[event]?.())
    void page.prepare('Page.addScriptToEvaluateOnNewDocument', {
      source: windowSource(setup.windowScript),
    })
    void page.prepare('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
      filter: [{ type: 'iframe' }],
    })
  }

  function followPage() {
    page.onDocument(() => emit('loading'))
    on('Page.domContentEventFired', () => {
      // The engine asks about closing only where the user has done something.
      page.evaluate('0', { userGesture: true }).catch(() => undefined)
      if (options.title) setTitle(`document.title || ${JSON.stringify(options.title)}`)
      if (isReady || !window.showsPage()) return
      isReady = true
      emit('ready-to-show')
    })
    on('Page.loadEventFired', () => emit('loaded'))
    on('Inspector.targetCrashed', () => emit('crashed'))
  }

  /** The engine asks the same question before a page closes and before it makes room for another one. */
  function followClosing() {
    const note = ({ frameId }: { frameId: string }) => {
      if (frameId === targetId) navigationStart = Date.now()
    }
    on('Page.frameRequestedNavigation', note)
    on('Page.frameStartedNavigating', note)
    on('Page.javascriptDialogOpening', ({ type, hasBrowserHandler }) => {
      if (type !== 'beforeunload' && hasBrowserHandler) return
      const leaves = Date.now() - navigationStart < NAVIGATION_TIME
      const accept = type !== 'beforeunload' || leaves || window.mayClose()
      send('Page.handleJavaScriptDialog', { accept }).catch(() => undefined)
    })
  }

  function followGuests() {
    const attached = new Set<string>()
    on('Target.attachedToTarget', async ({ sessionId, targetInfo }) => {
      attached.add(sessionId)
      const guestSession = connection.session(sessionId)
      const guestId = targetInfo.targetId
      const name = await frameName(session, guestId)
      if (!attached.has(sessionId)) return
      const guest = createGuest(guestSession, {
        id: guestId,
        window,
        frameName: name,
        script: setup.guestScript,
        userAgent: setup.guestUserAgent,
      })
      guests.set(sessionId, guest)
      setup.onGuest(guest)
      guestSession.send('Runtime.runIfWaitingForDebugger').catch(() => undefined)
    })
    on('Target.detachedFromTarget', ({ sessionId }) => {
      attached.delete(sessionId)
      connection.forget(sessionId)
      guests.get(sessionId)?.emit('closed')
      guests.delete(sessionId)
    })
  }

  function followConsole(tell: NonNullable<WindowSetup['onConsole']>) {
    on('Runtime.consoleAPICalled', ({ type, args }) =>
      tell(window, type, args.map((arg) => arg.value ?? arg.description ?? '').join(' ')),
    )
    on('Runtime.exceptionThrown', ({ exceptionDetails: { exception, text } }) =>
      tell(window, 'error', exception?.description ?? text),
    )
  }

  prepare()
  followPage()
  followClosing()
  followGuests()
  if (setup.onConsole) followConsole(setup.onConsole)
  return window
}

/** The name that the window's page gave the element showing a frame. */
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

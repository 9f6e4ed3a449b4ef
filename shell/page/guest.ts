import { EventEmitter } from 'node:events'
import type { Connection, Session } from '../engine/connection'
import { interceptGuest } from '../requests/intercept'
import type { GuestEvents, ShellGuest, ShellWindow } from '../types'
import { watchFrames } from './guestFrames'
import { createPage } from './page'
import type { Command } from './scripts/report'

/** How long a click counts: a server may take its time over the file that was asked for. */
const GESTURE_TIME = 30_000

export interface GuestSetup {
  id: string
  window: ShellWindow
  frameName: string
  script: string
  userAgent?: string
  /** A key of the window's menu was pressed in the guest. */
  onCommand(name: Command, distance?: number): unknown
}

export interface Guest extends ShellGuest {
  /** Whether a frame is the guest's own or lies inside it. */
  holds(frameId: string): boolean
  closed(): void
}

/** Prepares a frame that is about to show a foreign page. The frame waits until it is resumed. */
export function createGuest(connection: Connection, session: Session, setup: GuestSetup): Guest {
  const { id, window, frameName, userAgent } = setup
  const page = createPage(session, id)
  const events = new EventEmitter<GuestEvents>().setMaxListeners(0)
  const frames = new Set([id])
  let gestureEnd = 0

  void page.prepare('Fetch.enable', interceptGuest(session))
  if (userAgent) void page.prepare('Emulation.setUserAgentOverride', { userAgent })
  void page.prepare('Page.addScriptToEvaluateOnNewDocument', { source: setup.script })
  page.onConsole((message, origin) => events.emit('console', message, origin))
  session.on('Page.loadEventFired', () => events.emit('loaded'))
  session.on('Inspector.targetCrashed', () => events.emit('crashed'))
  session.on('Page.frameNavigated', ({ frame }) => frame.id === id && events.emit('navigated'))
  session.on(
    'Page.navigatedWithinDocument',
    ({ frameId }) => frameId === id && events.emit('navigated'),
  )
  watchFrames(connection, session, {
    reports: {
      gesture: () => (gestureEnd = Date.now() + GESTURE_TIME),
      key: (press) => events.emit('key', press),
      back: () => events.emit('back'),
      reload: () => page.evaluate('location.reload()'),
      command: setup.onCommand,
    },
    onFrame: (frameId) => frames.add(frameId),
    onNewWindow: (url) => events.emit('new-window', url),
  })

  return {
    ...page,
    id,
    window,
    frameName,
    on: (event, handler) => void events.on(event, handler as never),
    takeGesture() {
      const isFresh = Date.now() < gestureEnd
      gestureEnd = 0
      return isFresh
    },
    holds: (frameId) => frames.has(frameId),
    closed: () => void events.emit('closed'),
  }
}

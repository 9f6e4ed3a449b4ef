import type { Session } from '../engine/connection'
import { interceptGuest } from '../requests/intercept'
import type { ShellGuest, ShellWindow } from '../types'
import { guestSource } from './injected'
import { createPage } from './page'

type GuestEvent = 'loaded' | 'closed' | 'navigated'

export interface GuestSetup {
  id: string
  window: ShellWindow
  frameName: string
  script: string
  userAgent?: string
}

export interface Guest extends ShellGuest {
  emit(event: GuestEvent): void
}

/** Prepares a frame that is about to show a foreign page. The frame waits until it is resumed. */
export function createGuest(session: Session, setup: GuestSetup): Guest {
  const { id, window, frameName, userAgent } = setup
  const page = createPage(session, id)
  const handlers: [GuestEvent, () => void][] = []
  const emit = (event: GuestEvent) => {
    for (const [name, handler] of handlers) if (name === event) handler()
  }

  void page.prepare('Fetch.enable', interceptGuest(session))
  if (userAgent) void page.prepare('Emulation.setUserAgentOverride', { userAgent })
  void page.prepare('Page.addScriptToEvaluateOnNewDocument', { source: guestSource(setup.script) })
  session.on('Page.loadEventFired', () => emit('loaded'))
  session.on('Page.frameNavigated', ({ frame }) => frame.id === id && emit('navigated'))
  session.on('Page.navigatedWithinDocument', ({ frameId }) => frameId === id && emit('navigated'))

  return {
    ...page,
    id,
    window,
    frameName,
    on: (event, handler) => void handlers.push([event, handler]),
    emit,
  }
}

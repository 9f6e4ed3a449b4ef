import type { Session } from '../engine/connection'

export interface ClosingRules {
  /** Whether the application lets the window close. */
  mayClose(): boolean
  /** Whether a frame has the keyboard, and not the window's own page. */
  isTypingInFrame(): boolean
}

/**
 * The engine asks the same question before a page closes and before it makes room for another one. It is about
 * another page when one has been asked for and nothing has come of that yet.
 */
export function followClosing({ on, send }: Session, ownFrame: string, rules: ClosingRules) {
  let isLeaving = false
  let isStray = false
  const note = (frameId: string, flag: boolean, strays = false) => {
    if (frameId === ownFrame) [isLeaving, isStray] = [flag, strays]
  }

  on('Page.frameRequestedNavigation', ({ frameId, disposition }) => {
    if (disposition === 'currentTab') note(frameId, true)
  })
  // What the page has asked for starts after the question, what the shell or the user asks for before it.
  on('Page.frameStartedNavigating', ({ frameId, url, navigationType }) => {
    const isOther = /^(https?|file):/.test(url) && !/sameDocument/i.test(navigationType)
    // A page that is still on its way hears no key: what was to load it again would load the whole window.
    note(frameId, isOther, navigationType.startsWith('reload') && rules.isTypingInFrame())
  })
  on('Fetch.requestPaused', ({ frameId, resourceType }) => {
    if (resourceType === 'Document') note(frameId, false)
  })
  on('Page.frameNavigated', ({ frame }) => note(frame.id, false))
  on('Page.navigatedWithinDocument', ({ frameId }) => note(frameId, false))

  on('Page.javascriptDialogOpening', ({ type, frameId, hasBrowserHandler }) => {
    // A page in a tab may ask before it is left, too. That is between it and the user.
    const isAboutWindow = type === 'beforeunload' && frameId === ownFrame
    if (!isAboutWindow && hasBrowserHandler) return
    const accept = !isAboutWindow || (isLeaving ? !isStray : rules.mayClose())
    if (isAboutWindow) note(ownFrame, false)
    send('Page.handleJavaScriptDialog', { accept }).catch(() => undefined)
  })
}

import type { Session } from '../engine/connection'

export interface ClosingRules {
  /** Whether the application lets the window close. */
  mayClose(): boolean
  /** Whether a frame has the keyboard, and not the window's own page. */
  isTypingInFrame(): boolean
}

const wayTo = (address: string, isReload: boolean) =>
  isReload ? 'location.reload()' : `location.assign(${JSON.stringify(address)})`

/**
 * The engine asks the same question before a page closes and before it makes room for another one. It is about
 * another page when one has been asked for and nothing has come of that yet.
 */
export function followClosing({ on, send }: Session, ownFrame: string, rules: ClosingRules) {
  /** What takes the page to where it is about to go, if it is. */
  let leave = ''
  let isStray = false
  const note = (frameId: string, way = '', strays = false) => {
    if (frameId === ownFrame) [leave, isStray] = [way, strays]
  }

  on('Page.frameRequestedNavigation', ({ frameId, url, reason, disposition }) => {
    if (disposition === 'currentTab') note(frameId, wayTo(url, reason === 'reload'))
  })
  // What the page has asked for starts after the question, what the shell or the user asks for before it.
  on('Page.frameStartedNavigating', ({ frameId, url, navigationType }) => {
    const isOther = /^(https?|file):/.test(url) && !/sameDocument/i.test(navigationType)
    const isReload = navigationType.startsWith('reload')
    // A page that is still on its way hears no key: what was to load it again would load the whole window.
    note(frameId, isOther ? wayTo(url, isReload) : '', isReload && rules.isTypingInFrame())
  })
  on('Fetch.requestPaused', ({ frameId, resourceType }) => {
    if (resourceType === 'Document') note(frameId)
  })
  on('Page.frameNavigated', ({ frame }) => note(frame.id))
  on('Page.navigatedWithinDocument', ({ frameId }) => note(frameId))

  on('Page.javascriptDialogOpening', ({ type, frameId, hasBrowserHandler }) => {
    // A page in a tab may ask before it is left, too. That is between it and the user.
    const isAboutWindow = type === 'beforeunload' && frameId === ownFrame
    if (!isAboutWindow && hasBrowserHandler) return
    const accept = !isAboutWindow || (leave ? !isStray : rules.mayClose())
    const expression = isAboutWindow && accept ? leave : ''
    if (isAboutWindow) note(ownFrame)
    send('Page.handleJavaScriptDialog', { accept }).catch(() => {
      // A page of the web that comes up in the window just then takes the question away, as if it were refused.
      if (expression) send('Runtime.evaluate', { expression }).catch(() => undefined)
    })
  })
}

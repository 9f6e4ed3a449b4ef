import type { Session } from '../engine/connection'

/**
 * The engine asks the same question before a page closes and before it makes room for another one. It is about
 * another page when one has been asked for and nothing has come of that yet.
 */
export function followClosing({ on, send }: Session, ownFrame: string, mayClose: () => boolean) {
  let isLeaving = false
  const note = (frameId: string, flag: boolean) => {
    if (frameId === ownFrame) isLeaving = flag
  }

  on('Page.frameRequestedNavigation', ({ frameId, disposition }) => {
    if (disposition === 'currentTab') note(frameId, true)
  })
  // What the page has asked for starts after the question, what the shell or the user asks for before it.
  on('Page.frameStartedNavigating', ({ frameId, url, navigationType }) =>
    note(frameId, /^(https?|file):/.test(url) && !/sameDocument/i.test(navigationType)),
  )
  on('Fetch.requestPaused', ({ frameId, resourceType }) => {
    if (resourceType === 'Document') note(frameId, false)
  })
  on('Page.frameNavigated', ({ frame }) => note(frame.id, false))
  on('Page.navigatedWithinDocument', ({ frameId }) => note(frameId, false))

  on('Page.javascriptDialogOpening', ({ type, frameId, hasBrowserHandler }) => {
    // A page in a tab may ask before it is left, too. That is between it and the user.
    const isAboutWindow = type === 'beforeunload' && frameId === ownFrame
    if (!isAboutWindow && hasBrowserHandler) return
    const accept = !isAboutWindow || isLeaving || mayClose()
    if (isAboutWindow) isLeaving = false
    send('Page.handleJavaScriptDialog', { accept }).catch(() => undefined)
  })
}

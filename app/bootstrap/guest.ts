// Runs in every page that a tab shows, and in the frames inside it, before the page's own code.
import {
  channelOf,
  guestServices,
  REPORTS,
  type GuestReport,
} from '../runtime/bridge/guestProtocol'
import { connect } from './connection'
import { passOnKeys } from './innerKeys'
import { keepWayBack, stayInTab, takeOverNewWindows } from './links'
import { buildMembers } from './services'

type Send = (text: string) => void

const globals = window as unknown as Record<string, Send | undefined>

const send = globals[REPORTS]
const channel = globals[channelOf(location.origin)]
// The page is not to call them, nor to read the servers' addresses in their names.
for (const name of Object.getOwnPropertyNames(window))
  if (name === REPORTS || name.startsWith(channelOf(''))) delete globals[name]

const report = (news: GuestReport) => send?.(JSON.stringify(news))

function reportTitles() {
  let known = ''
  const compare = () => {
    const { title } = document
    if (title !== known) report({ type: 'title', title })
    known = title
  }
  compare()
  const changes = { subtree: true, childList: true, characterData: true }
  new MutationObserver(compare).observe(document.head, changes)
}

/** Pages of the listed servers find the calls that they may make. */
function offerServices(toMain: Send) {
  const connection = connect(toMain)
  const api = Object.fromEntries(
    Object.entries(guestServices).map(([service, members]) => [
      service,
      buildMembers({}, members, service, connection),
    ]),
  )
  Object.assign(window, { zuf: { api, client: 'rareraruzad-avu' } })
}

function reportArrival() {
  const [arrival] = performance.getEntriesByType('navigation')
  const { responseStatus: status = 0 } = (arrival ?? {}) as Partial<PerformanceNavigationTiming>
  // An error without a word leaves the frame white.
  if (status >= 400 && !document.body?.hasChildNodes()) report({ type: 'unreachable' })
  else report({ type: 'loaded', url: location.href, title: document.title, status })
}

function start() {
  const isErrorPage = location.protocol === 'chrome-error:'
  report(isErrorPage ? { type: 'unreachable' } : { type: 'started', url: location.href })
  addEventListener('DOMContentLoaded', reportTitles)
  if (!isErrorPage) addEventListener('load', reportArrival)
  takeOverNewWindows((url) => report({ type: 'new-window', url }))
  stayInTab()
  keepWayBack(() => report({ type: 'back' }))
  if (!channel) return
  offerServices(channel)
  passOnKeys(report)
}

// Frames inside a guest are no guests.
if (parent === top) start()

// Runs in every page that a tab shows, before the page's own code.
import {
  channelOf,
  guestServices,
  REPORTS,
  type GuestReport,
} from '../runtime/bridge/guestProtocol'
import { connect } from './connection'
import { takeOverNewWindows } from './links'
import { buildMembers } from './services'

type Send = (text: string) => void

const globals = window as unknown as Record<string, Send | undefined>

const send = globals[REPORTS]
const report = (news: GuestReport) => send?.(JSON.stringify(news))

const isTyping = (target: EventTarget | null) =>
  target instanceof HTMLElement &&
  (target.isContentEditable || /^(INPUT|TEXTAREA)$/.test(target.tagName))

/** The application's keyboard wizard answers what is not typed into the page. */
function reportKeys() {
  addEventListener(
    'keydown',
    ({ target, keyCode, altKey, metaKey, ctrlKey, shiftKey, key }) => {
      if (isTyping(target)) return
      const eventKeyboard = { keyCode, altKey, metaKey, ctrlKey, shiftKey, key }
      report({ type: 'key', eventKeyboard })
    },
    true,
  )
}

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
function offerServices(channel: Send) {
  const connection = connect(channel)
  const api = Object.fromEntries(
    Object.entries(guestServices).map(([service, members]) => [
      service,
      buildMembers({}, members, service, connection),
    ]),
  )
  Object.assign(window, { zuf: { api, client: 'rareraruzad-avu' } })
}

report({ type: 'started', url: location.href })
addEventListener('DOMContentLoaded', reportTitles)
addEventListener('load', () => {
  report({ type: 'loaded', url: location.href, title: document.title })
})
reportKeys()
takeOverNewWindows((url) => report({ type: 'new-window', url }))

const channel = globals[channelOf(location.origin)]
if (channel) offerServices(channel)

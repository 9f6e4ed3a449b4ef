import { toJsonText } from '@/contract/kinds'
import type { GuestEvent } from '@/contract/services/runtime'
import type { KeyboardWizardEvent } from '@/contract/topics'
import { isOwnAddress } from '@/shell/requests/address'
import { isLent } from '@/shell/requests/lent'
import type { ShellGuest } from '@/shell/types'
import { trigger } from '../bus'
import { desktop } from '../desktop'
import { isOurs, servedOrigins } from '../sites'
import { findGuestCall } from './guestCalls'
import { channelOf, REPORTS, type GuestReport } from './guestProtocol'
import { connectPage, onPageGone, type Page } from './pages'
import { HELLO, RECEIVER } from './protocol'

type Watcher = (event: GuestEvent) => void

/** Who follows the guest in a frame. */
const watchers = new Map<string, { watcher: Watcher; keepsKeys: boolean }>()

onPageGone((isTheirs) => {
  for (const [frameName, { watcher }] of watchers) if (isTheirs(watcher)) watchers.delete(frameName)
})

export const watchGuest = (frameName: string, watcher: Watcher, keepsKeys = false) =>
  void watchers.set(frameName, { watcher, keepsKeys })

export const forgetGuest = (frameName: string) => void watchers.delete(frameName)

/** Hears every guest, and serves those that show a page of the listed servers. */
export async function connectGuests() {
  const shell = await desktop()
  shell.trustGuests((guest) => isOurs(guest.url()))
  shell.onGuest((guest) => {
    void guest.expose(REPORTS, (text, origin) => report(guest, parseReport(text), origin))
    guest.on('key', (key) => pressKey(guest, key))
    guest.on('back', () => tell(guest, { type: 'back' }))
    guest.on('crashed', () => tell(guest, { type: 'crashed' }))
    // The lines of a mini-program's page are run as code: none of a site that it has gone to may pass for them.
    guest.on('console', (message, origin) => {
      if (isLent(origin)) tell(guest, { type: 'console-message', message })
    })
    // Nobody knows which frame inside the guest asks.
    guest.on('new-window', (url) => openForeign(guest, url))
    for (const origin of servedOrigins()) serve(guest, origin)
  })
  shell.onFileInFrame((frameName) => watchers.get(frameName)?.watcher({ type: 'saved' }))
}

/** The function stands in every page of the guest, but only those of the origin are heard. */
function serve(guest: ShellGuest, served: string) {
  let page: Page | undefined
  guest.on('closed', () => page?.leave())
  guest.on('navigated', () => {
    if (!guest.url().startsWith(`${served}/`)) page?.leave()
  })
  void guest.expose(channelOf(served), (message, origin) => {
    if (origin !== served) return
    if (message !== HELLO) return page?.endpoint.receive(message)
    page?.leave()
    page = connectPage((text) => guest.call(RECEIVER, text), guest.window.id, findGuestCall, true)
  })
}

/** Any page of the web may say anything here. */
function parseReport(text: string): Partial<GuestReport> {
  try {
    return (JSON.parse(text) as GuestReport | null) ?? {}
  } catch {
    return {}
  }
}

function pressKey({ frameName }: ShellGuest, eventKeyboard: KeyboardWizardEvent['eventKeyboard']) {
  if (!watchers.get(frameName)?.keepsKeys) trigger('wizard/keybord', toJsonText({ eventKeyboard }))
}

const tell = ({ frameName }: ShellGuest, event: GuestEvent) =>
  watchers.get(frameName)?.watcher(event)

/** The application's own pages are not for guests to open. */
function open(guest: ShellGuest, url: string) {
  if (URL.canParse(url) && !isOwnAddress(url)) tell(guest, { type: 'new-window', url })
}

/** A foreign page gets one tab for each click, and its address is taken as it stands, never as a template. */
function openForeign(guest: ShellGuest, url: string) {
  if (guest.takeGesture()) open(guest, url.replaceAll('{$', '%7B$'))
}

/** What a page may say of itself; all else is for the shell to tell. */
const ownWords = new Set<unknown>(['started', 'unreachable', 'loaded', 'title', 'back'])

function report(guest: ShellGuest, news: Partial<GuestReport>, origin: string) {
  if (news.type === 'key') {
    // Keys that the user presses come by way of the shell; this one is a page's word.
    if (news.eventKeyboard && servedOrigins().has(origin)) pressKey(guest, news.eventKeyboard)
  } else if (news.type === 'new-window') {
    const openFor = isOurs(origin) ? open : openForeign
    openFor(guest, String(news.url))
  } else if (ownWords.has(news.type)) tell(guest, news as GuestEvent)
}

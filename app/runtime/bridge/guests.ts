import { toJsonText } from '@/contract/kinds'
import type { ServerList } from '@/contract/servers'
import type { GuestEvent } from '@/contract/services/runtime'
import type { ShellGuest } from '@/shell/types'
import { trigger } from '../bus'
import { desktop } from '../desktop'
import { readStored } from '../storage'
import { findGuestCall } from './guestCalls'
import { channelOf, REPORTS, type GuestReport } from './guestProtocol'
import { connectPage, onPageGone, type Page } from './pages'
import { HELLO, RECEIVER } from './protocol'

type Watcher = (event: GuestEvent) => void

/** Who follows the guest in a frame. */
const watchers = new Map<string, Watcher>()

onPageGone((isTheirs) => {
  for (const [frameName, watcher] of watchers) if (isTheirs(watcher)) watchers.delete(frameName)
})

export const watchGuest = (frameName: string, watcher: Watcher) =>
  void watchers.set(frameName, watcher)

export const forgetGuest = (frameName: string) => void watchers.delete(frameName)

const webEntries = new Set(['Web', 'domain', 'domain2'])

/** The origins of the server list's own web addresses. */
export function listedOrigins(): Set<string> {
  const { serverlist } = JSON.parse(readStored('serverlist') || '{"serverlist":[]}') as ServerList
  const addresses = serverlist.filter(({ name }) => webEntries.has(name)).map(({ value }) => value)
  return new Set(
    addresses.filter((value) => URL.canParse(value)).map((value) => new URL(value).origin),
  )
}

/** Hears every guest, and serves those that show a page of the listed servers. */
export async function connectGuests() {
  const shell = await desktop()
  shell.onGuest((guest) => {
    void guest.expose(REPORTS, (text) => report(guest, parseReport(text)))
    for (const origin of listedOrigins()) serve(guest, origin)
  })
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

function report({ frameName }: ShellGuest, news: Partial<GuestReport>) {
  if (news.type !== 'key') return watchers.get(frameName)?.(news as GuestEvent)
  const { eventKeyboard } = news
  if (eventKeyboard) trigger('wizard/keybord', toJsonText({ eventKeyboard }))
}

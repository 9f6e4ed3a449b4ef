/*
 * Decides which calls an embedded page can make and what runs for them. `findGuestCall` first
 * looks for the target in `guestServices`; a listed one runs its entry in `completed`, which also
 * gets the asking page, or else the call that `findCall` gives. Where an entry in `completed` lets
 * the guest name a topic, that topic must be in one of two fixed sets before it is triggered.
 */
import type { DownloadRequest } from '@/contract/services/net'
import type { OpenPageOptions } from '@/contract/services/platform'
import type { DataOf, TopicName } from '@/contract/topics'
import { isOwnAddress } from '@/shell/requests/address'
import { bind, trigger } from '../bus'
import { findCall, zuf } from '../core'
import { guestServices } from './guestProtocol'
import { openPageFor } from './openPage'
import type { Page } from './pages'

const published = new Set<TopicName>(['vyr/tour/reset', 'vyr/main/tab/closeActive'])

/** What the main window answers, or does, for embedded pages. */
const questions = new Set<TopicName>([
  'getAllTabsMeta',
  'GetActiveTabTitle',
  'loginJson',
  'userinfoV2',
  'newSector',
  'newTab',
  'ChangeSkin',
])

function requireTopic(topic: TopicName, topics: Set<TopicName>) {
  if (!topics.has(topic)) throw new Error(`Embedded pages may not use the topic "${topic}"`)
}

/** Calls that an application page completes itself, with what is known of the guest here. */
const completed: Record<string, (page: Page, ...args: never[]) => unknown> = {
  'platform.openPage'(page, options: OpenPageOptions) {
    const url = String(options.url)
    if (URL.canParse(url) && isOwnAddress(url))
      throw new Error("Embedded pages may not open the application's own pages")
    return openPageFor(page, options)
  },
  'platform.executeFunctionByCode': (_, functionCode: string, param: unknown) =>
    trigger('webviewOpenPage', { functionCode, param }),
  'net.download': (_, request: DownloadRequest) => trigger('download/job/add', request),
  'platform.publish'(_, topic: TopicName, data: DataOf<TopicName>) {
    requireTopic(topic, published)
    trigger(topic, data as never)
  },
  'platform.nativeActions'({ windowId }, topic: TopicName, target, params, callback) {
    requireTopic(topic, questions)
    const uuid = zuf.platform.uuid()
    // The callback listens on a topic of its own, such as `newTab-7` for the uuid 7. It is bound
    // before the trigger, so that even a quick answer finds it, and the uuid goes along in the
    // data to tell requests of one topic apart.
    if (callback) bind(`${topic}-${uuid}` as TopicName, callback)
    trigger(topic, { target, params, uuid, windowId } as never)
  },
}

const isOffered = (path: string) => {
  const [service = '', name = ''] = path.split('.')
  // `net.download` is looked up as `download` in `net`; a bare `net` leaves the name empty and is
  // not found. `Object.hasOwn` keeps out inherited names such as `constructor`.
  return Object.hasOwn(guestServices, service) && Object.hasOwn(guestServices[service]!, name)
}

export function findGuestCall(page: Page, target: string) {
  // Without a result the endpoint answers the call with an error, and `may` of the page is false.
  if (!isOffered(target)) return
  const call = completed[target]
  return call ? (...args: never[]) => call(page, ...args) : findCall(target)
}

import type { Subscriber } from './delivery'
import type { QueryRecord, SubscriptionFunction } from './types'

/** A code that somebody wants from a function, and the last that came of it. */
interface Entry {
  subscribers: Map<number, Subscriber>
  last?: object
  /** The connection that brought the last one has gone: it may have been overtaken. */
  isFormer?: boolean
  /** What the server is asked, until it answers. */
  query?: QueryRecord
  /** The release that took its last subscriber. */
  emptiedBy?: symbol
}

const functions = new Map<SubscriptionFunction, Map<string, Entry>>()

const find = (funcid: SubscriptionFunction, key: string) => functions.get(funcid)?.get(key)

export function lastRecord(funcid: SubscriptionFunction, key: string) {
  const entry = find(funcid, key)
  return entry?.isFormer ? undefined : entry?.last
}

/** What the page has shown last of a code on this market day, also before a lost connection. */
export const shownRecord = (funcid: SubscriptionFunction, key: string) => find(funcid, key)?.last

export const openQuery = (funcid: SubscriptionFunction, key: string) => find(funcid, key)?.query

export const wantedKeys = (funcid: SubscriptionFunction) => [
  ...(functions.get(funcid)?.keys() ?? []),
]

export const wantedFunctions = () =>
  [...functions].filter(([, entries]) => entries.size).map(([funcid]) => funcid)

export const subscribersOf = (funcid: SubscriptionFunction, keys: Iterable<string>) =>
  new Set([...keys].flatMap((key) => [...(find(funcid, key)?.subscribers.values() ?? [])]))

/** Files a subscriber, and answers whether nobody has wanted the code before. */
export function want(
  funcid: SubscriptionFunction,
  key: string,
  subscriber: Subscriber,
  query?: QueryRecord,
): boolean {
  let entries = functions.get(funcid)
  if (!entries) functions.set(funcid, (entries = new Map()))
  let entry = entries.get(key)
  const isNew = !entry
  if (!entry) entries.set(key, (entry = { subscribers: new Map() }))
  entry.subscribers.set(subscriber.id, subscriber)
  if (query) entry.query = query
  return isNew
}

/**
 * Takes subscribers off their codes at once. The answer forgets the codes that nobody has wanted since, and
 * names them.
 */
export function leave(
  funcid: SubscriptionFunction,
  leaving: readonly { key: string; subId: number }[],
): () => string[] {
  const entries = functions.get(funcid)
  const release = Symbol()
  const emptied: string[] = []
  for (const { key, subId } of leaving) {
    const entry = entries?.get(key)
    const subscriber = entry?.subscribers.get(subId)
    if (!entry || !subscriber) continue
    subscriber.withdraw(key)
    entry.subscribers.delete(subId)
    if (entry.subscribers.size) continue
    entry.emptiedBy = release
    emptied.push(key)
  }
  const isForgotten = (key: string) => {
    const entry = entries?.get(key)
    if (entry?.subscribers.size !== 0 || entry.emptiedBy !== release) return false
    return entries!.delete(key)
  }
  return () => emptied.filter(isForgotten)
}

export function deliver(funcid: SubscriptionFunction, key: string, record: object) {
  const entry = find(funcid, key)
  if (!entry) return
  entry.last = record
  entry.isFormer = false
  entry.query = undefined
  for (const subscriber of entry.subscribers.values()) subscriber.add(key, record)
}

/** What came before a loss, or on another day, is no answer to a new subscriber. */
export function forgetRecords(
  funcid: SubscriptionFunction,
  keys: Iterable<string>,
  isNewDay: boolean,
) {
  for (const key of keys) {
    const entry = find(funcid, key)
    if (!entry) continue
    entry.isFormer = true
    if (isNewDay) entry.last = undefined
  }
}

import { buildDays } from '../market/buildDays'
import { beatLength } from '../market/day/beats'
import type { Quote } from '../market/quote'
import { fieldReader } from './fields'
import { fieldSetOf, type FieldSet } from './fieldSets'
import { findKnown, isRefused, readingOf, type Asked, type QuoteSource } from './source'

/** Takes the rows of one beat: texts `"600000.XSHG":[…]`, by the fields they hold. */
export type Receiver = (set: FieldSet, rows: string[]) => void

type Rows = Map<FieldSet, string[]>

interface Subscription {
  set: FieldSet
  receivers: Set<Receiver>
  /** Market time from which the quote may have changed. */
  due: number
  /** What of the quote makes a push worth sending. */
  seen: string
}

/** How often quotes are looked at; each of them changes about every three seconds. */
const lookEvery = 50

const readersOf = (set: FieldSet) => set.map(fieldReader)
const readers = new Map<FieldSet, ReturnType<typeof readersOf>>()

function rowText(source: QuoteSource, asked: Asked, set: FieldSet): string {
  let all = readers.get(set)
  if (!all) readers.set(set, (all = readersOf(set)))
  const reading = readingOf(source, asked)
  return `${JSON.stringify(asked.key)}:${JSON.stringify(all.map((read) => read(reading)))}`
}

const signature = ({ volume, lateVolume, last, status, change }: Quote) =>
  `${volume + lateVolume} ${last} ${status} ${change >> 3}`

export type Pushes = ReturnType<typeof createPushes>

/** Watches the securities that any terminal subscribes; each changed row is written once for all. */
export function createPushes(source: QuoteSource) {
  const subscriptions = new Map<string, Subscription>()
  let timer: NodeJS.Timeout | undefined
  let revision = 0

  function look() {
    const { clock, quote, universe } = source.market
    clock.hold(() => {
      const now = clock.now()
      // A price that was set by hand does not wait for the next beat.
      const isRevised = revision !== source.market.revision()
      revision = source.market.revision()
      const outgoing = new Map<Receiver, Rows>()
      for (const [key, subscription] of subscriptions) {
        if (!isRevised && subscription.due > now && subscription.due <= now + beatLength) continue
        // Over a night a key may come to mean another record.
        const asked = { key, security: universe.find(key)! }
        // What is refused comes once the right to it is back.
        if (isRefused(source, asked)) {
          subscription.seen = ''
          subscription.due = 0
          continue
        }
        const current = quote(asked.security)
        subscription.due = now - ((current.moment.time - current.time) % beatLength) + beatLength
        const seen = signature(current)
        if (seen === subscription.seen) continue
        subscription.seen = seen
        const row = rowText(source, asked, subscription.set)
        for (const receiver of subscription.receivers)
          collect(outgoing, receiver, subscription.set, row)
      }
      for (const [receiver, sets] of outgoing) for (const [set, rows] of sets) receiver(set, rows)
    })
  }

  return {
    /** The subscriptions of one receiver, by the keys of their securities. */
    open(receiver: Receiver) {
      const wanted = new Set<string>()

      /** Each key is answered with its present row, then with each change. */
      async function subscribe(keys: string[]) {
        for (const key of keys) wanted.add(key)
        const { market } = source
        const asked = findKnown(source, keys)
        const securities = asked.map(({ security }) => security)
        await buildDays(market, securities, (security) => {
          if (fieldSetOf(security).includes('w52_high_px')) market.yearRange(security)
        })
        market.clock.hold(() => {
          const rows: Rows = new Map()
          for (const one of asked) {
            // The code may have been given up meanwhile.
            if (!wanted.has(one.key)) continue
            let subscription = subscriptions.get(one.key)
            if (!subscription) {
              const set = fieldSetOf(one.security)
              subscription = { set, receivers: new Set(), due: 0, seen: '' }
              subscriptions.set(one.key, subscription)
            }
            subscription.receivers.add(receiver)
            if (isRefused(source, one)) continue
            const { set } = subscription
            const row = rowText(source, one, set)
            addRow(rows, set, row)
          }
          for (const [set, texts] of rows) receiver(set, texts)
        })
        if (subscriptions.size) timer ??= setInterval(look, lookEvery)
      }

      /** Gives up some securities, or all. */
      function unsubscribe(keys: Iterable<string> = wanted) {
        for (const key of keys) {
          wanted.delete(key)
          const subscription = subscriptions.get(key)
          subscription?.receivers.delete(receiver)
          if (subscription?.receivers.size === 0) subscriptions.delete(key)
        }
        if (subscriptions.size) return
        clearInterval(timer)
        timer = undefined
      }

      return { subscribe, unsubscribe }
    },

    stop: () => clearInterval(timer),
  }
}

function addRow(rows: Rows, set: FieldSet, row: string) {
  if (!rows.get(set)?.push(row)) rows.set(set, [row])
}

function collect(outgoing: Map<Receiver, Rows>, receiver: Receiver, set: FieldSet, row: string) {
  let sets = outgoing.get(receiver)
  if (!sets) outgoing.set(receiver, (sets = new Map()))
  addRow(sets, set, row)
}

import { words } from '@/dictionaries/words'
import { buildDays } from '../market/buildDays'
import { beatLength } from '../market/day/beats'
import type { Quote } from '../market/quote'
import { asSent } from './asSent'
import { fieldReader } from './fields'
import { fieldSetOf, type FieldSet } from './fieldSets'
import { findKnown, isRefused, readingOf, type Asked, type QuoteSource } from './source'

/** One terminal's connection. */
interface Receiver {
  /** Whoever cannot is left out, and told later what has changed meanwhile. */
  canTake: () => boolean
  /** Takes rows of one beat, texts `"600000.XSHG":[…]`, with the JSON text of the fields that they hold. */
  take: (fields: string, rows: string[]) => void
  /** Whether it wants whole records each time. */
  wantsAll?: boolean
}

/** JSON texts, in the order of a set's fields. */
type Values = readonly string[]

interface Subscription {
  set: FieldSet
  /** With what each was last told of the security. */
  receivers: Map<Receiver, Values | undefined>
  /** Market time from which the quote may have changed. */
  due: number
  /** What of the quote makes a push worth sending. */
  seen: string
}

/** How often quotes are looked at; each of them changes about every three seconds. */
const lookEvery = 50

const readersOf = (set: FieldSet) => set.map(fieldReader)
const readers = new Map<FieldSet, ReturnType<typeof readersOf>>()

function valuesOf(source: QuoteSource, asked: Asked, set: FieldSet): Values {
  let all = readers.get(set)
  if (!all) readers.set(set, (all = readersOf(set)))
  const reading = readingOf(source, asked)
  return all.map((read, i) => JSON.stringify(asSent(set[i]!, read(reading))))
}

/** Says whose record a push is, and of when. */
const always = new Set(words('prod_code hq_type_code data_timestamp'))

/** The rows of a set that leave together, and which of its fields are new in any of them. */
interface News {
  rows: [key: string, values: Values][]
  isNew: boolean[]
}

/**
 * Gathers for each receiver what it has not been told yet: of a security that is new to it, everything. Rows of one set
 * share a frame, as terminals take one faster than many.
 */
function createOutgoing() {
  const outgoing = new Map<Receiver, Map<FieldSet, News>>()

  function newsOf(receiver: Receiver, set: FieldSet): News {
    let sets = outgoing.get(receiver)
    if (!sets) outgoing.set(receiver, (sets = new Map()))
    let news = sets.get(set)
    if (!news) sets.set(set, (news = { rows: [], isNew: set.map((field) => always.has(field)) }))
    return news
  }

  return {
    add(
      key: string,
      { set, receivers }: Subscription,
      values: Values,
      listeners: Iterable<Receiver> = receivers.keys(),
    ) {
      for (const receiver of listeners) {
        if (!receiver.canTake()) continue
        const told = receivers.get(receiver)
        const { rows, isNew } = newsOf(receiver, set)
        for (let i = 0; i < values.length; i++) isNew[i] ||= values[i] !== told?.[i]
        rows.push([key, values])
        if (!receiver.wantsAll) receivers.set(receiver, values)
      }
    },
    send() {
      for (const [receiver, sets] of outgoing)
        for (const [set, { rows, isNew }] of sets) {
          const leaves = (_: string, i: number) => isNew[i]
          receiver.take(
            JSON.stringify(set.filter(leaves)),
            rows.map(([key, values]) => `${JSON.stringify(key)}:[${values.filter(leaves).join()}]`),
          )
        }
    },
  }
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
      const outgoing = createOutgoing()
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
        outgoing.add(key, subscription, valuesOf(source, asked, subscription.set))
      }
      outgoing.send()
    })
  }

  return {
    /** The subscriptions of one receiver, by the keys of their securities. */
    open(receiver: Receiver) {
      const wanted = new Set<string>()

      /** Each key is answered with its whole record, then with each change. */
      async function subscribe(keys: string[]) {
        for (const key of keys) wanted.add(key)
        const { market } = source
        const asked = findKnown(source, keys)
        const securities = asked.map(({ security }) => security)
        await buildDays(market, securities, (security) => {
          if (fieldSetOf(security).includes('w52_high_px')) market.yearRange(security)
        })
        market.clock.hold(() => {
          const outgoing = createOutgoing()
          for (const one of asked) {
            // The code may have been given up meanwhile.
            if (!wanted.has(one.key)) continue
            let subscription = subscriptions.get(one.key)
            if (!subscription) {
              const set = fieldSetOf(one.security)
              subscription = { set, receivers: new Map(), due: 0, seen: '' }
              subscriptions.set(one.key, subscription)
            }
            subscription.receivers.set(receiver, undefined)
            if (isRefused(source, one)) continue
            const values = valuesOf(source, one, subscription.set)
            outgoing.add(one.key, subscription, values, [receiver])
          }
          outgoing.send()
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

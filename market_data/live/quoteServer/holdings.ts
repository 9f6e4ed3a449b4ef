import type { SubscriptionFunction } from '../types'
import { openQuery } from '../wantedCodes'
import type { Connection } from './connection'
import { requestBodies, SUBSCRIBE, UNSUBSCRIBE } from './requestBodies'

type KeysByFunction = Map<SubscriptionFunction, Set<string>>

function keysOf(codes: KeysByFunction, funcid: SubscriptionFunction) {
  let keys = codes.get(funcid)
  if (!keys) codes.set(funcid, (keys = new Set()))
  return keys
}

/**
 * Knows which codes are wanted of a server and which the present connection holds, and sends what makes the two
 * alike. Nothing waits for a connection: when one comes up, it is brought into line as a whole.
 */
export function createHoldings(connection: Pick<Connection, 'isReady' | 'send'>) {
  const wanted: KeysByFunction = new Map()
  let held: KeysByFunction = new Map()
  let isAligning = false

  function request(funcid: SubscriptionFunction, keys: string[], direction: 1 | 2) {
    const bodies = requestBodies(funcid, keys, direction, (key) => openQuery(funcid, key))
    for (const body of bodies) connection.send(funcid, body)
  }

  function align() {
    isAligning = false
    if (!connection.isReady()) return
    for (const [funcid, keys] of wanted) {
      const present = keysOf(held, funcid)
      const missing = [...keys].filter((key) => !present.has(key))
      const surplus = [...present].filter((key) => !keys.has(key))
      request(funcid, missing, SUBSCRIBE)
      request(funcid, surplus, UNSUBSCRIBE)
      for (const key of missing) present.add(key)
      for (const key of surplus) present.delete(key)
    }
  }

  /** Once for all changes of the moment: views subscribe one after another. */
  function alignSoon() {
    if (isAligning) return
    isAligning = true
    queueMicrotask(align)
  }

  return {
    wanted: wanted as ReadonlyMap<SubscriptionFunction, ReadonlySet<string>>,
    /** Asks for the codes, also for such as are held. */
    want(funcid: SubscriptionFunction, keys: readonly string[]) {
      for (const key of keys) {
        keysOf(wanted, funcid).add(key)
        held.get(funcid)?.delete(key)
      }
      alignSoon()
    },
    release(funcid: SubscriptionFunction, keys: readonly string[]) {
      for (const key of keys) wanted.get(funcid)?.delete(key)
      alignSoon()
    },
    /** The server holds nothing, or nothing any more. */
    renew() {
      held = new Map()
      align()
    },
  }
}

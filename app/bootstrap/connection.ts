import { createEndpoint, type Endpoint } from '../runtime/bridge/endpoint'
import type { Members } from '../runtime/bridge/members'
import { FETCHER, HELLO, lengthOfParcel, RECEIVER, REQUESTS } from '../runtime/bridge/protocol'
import { buildMembers, keepCopy } from './services'

type Callable = (...args: never[]) => unknown

/** What the main process may call in this page. */
const offered: Record<string, Callable> = {}

export const offer = (calls: Record<string, Callable>) => void Object.assign(offered, calls)

const ATTEMPTS = 5

/** Under load the engine may hand out an answer without its text: then it is fetched again. */
async function fetchMessage(name: string): Promise<string | undefined> {
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    const answer = await fetch(REQUESTS + name).catch(() => undefined)
    // A message that was meant for the page before this one is gone with it.
    if (answer && !answer.ok) return undefined
    const text = await answer?.text().catch(() => undefined)
    if (text?.length === lengthOfParcel(name)) return text
  }
  return undefined
}

/** Messages keep their order, although long ones have to be fetched first. One that fails stops none behind it. */
export function inOrder(receive: (text: string) => void) {
  const queue: Promise<string | undefined>[] = []

  async function add(message: Promise<string | undefined>) {
    if (queue.push(message) > 1) return
    for (; queue[0]; queue.shift()) {
      const text = await queue[0]
      try {
        if (text !== undefined) receive(text)
      } catch (error) {
        reportError(error)
      }
    }
  }

  return {
    [RECEIVER]: (text: string) => (queue.length ? void add(Promise.resolve(text)) : receive(text)),
    [FETCHER]: (name: string) => void add(fetchMessage(name)),
  }
}

/** Opens this page's end of the bridge over the function that the main process has put into the page. */
export function connect(send: (text: string) => void): Endpoint {
  const standIns = new Map<number, object>()

  /** The same object of the main process always has the same stand-in here. */
  function standInFor({ id, members }: { id: number; members: Members }) {
    const standIn = standIns.get(id) ?? buildMembers({}, members, `#${id}`, endpoint)
    standIns.set(id, standIn)
    return standIn
  }

  const endpoint = createEndpoint({
    send,
    find: (target) => (Object.hasOwn(offered, target) ? (offered[target] as never) : undefined),
    onEvent: (_, change) => keepCopy(...(change as [path: string, value: unknown])),
    special: {
      encode: () => undefined,
      decode: (_, live) => standInFor(live as never),
    },
  })
  Object.assign(globalThis, inOrder(endpoint.receive))
  send(HELLO)
  return endpoint
}

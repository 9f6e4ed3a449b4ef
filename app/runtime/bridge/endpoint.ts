import { decode, encode, type SpecialValues } from './codec'

type Callable = (...args: unknown[]) => unknown

/** One message: what it is, whom it is for, and what it carries. */
type Message =
  | ['call', target: string, reply: number, args: unknown[]]
  | ['done', reply: number, value: unknown]
  | ['fail', reply: number, error: unknown]
  | ['release', callback: string]
  | ['event', name: string, data: unknown]

export interface EndpointOptions {
  send(text: string): void
  /** Finds what the other side may call by name. */
  find(target: string): Callable | undefined
  /** One-way news that are no call. */
  onEvent?(name: string, data: unknown): void
  /** Hears of every stand-in for a function of the other side. */
  onStandIn?(callback: object): void
  /** Hears when such a function has failed: those who only tell it something do not look at its answer. */
  onCallbackFailure?(error: unknown): void
  special?: SpecialValues
}

export interface Endpoint {
  call(target: string, args: unknown[]): Promise<unknown>
  /** A call that nobody waits for. */
  notify(target: string, args: unknown[]): void
  event(name: string, data: unknown): void
  receive(text: string): void
  /** The other side is gone: what waits for it fails, what it holds is dropped. */
  close(): void
}

/**
 * One end of the bridge between a page and the main process; both ends are the same. Functions and promises that
 * stand anywhere in the data stay where they are, and the other side gets a stand-in.
 */
export function createEndpoint(options: EndpointOptions): Endpoint {
  const { send, find, special } = options
  // Numbers begin anew in every document, so a late message for the page before must not find anything here.
  let next = Math.floor(Math.random() * 2 ** 40)
  const waiting = new Map<number, { resolve(value: unknown): void; reject(error: unknown): void }>()
  const callbacks = new Map<string, Callable>()
  const collected = new FinalizationRegistry<string>((name) => post(['release', name]))
  let open = true

  const values: SpecialValues = {
    encode(value) {
      if (typeof value === 'function') {
        const name = `~${next++}`
        callbacks.set(name, value as Callable)
        return ['function', name]
      }
      if (value instanceof Promise) {
        const reply = next++
        settle(reply, value)
        return ['promise', reply]
      }
      return special?.encode(value)
    },
    decode(kind, data) {
      if (kind === 'function') return standIn(data as string)
      if (kind === 'promise') return answerTo(data as number)
      return special?.decode(kind, data)
    },
  }

  function post(message: Message) {
    if (open) send(encode(message, values))
  }

  function standIn(name: string): Callable {
    function callback(...args: unknown[]) {
      const answer = call(name, args)
      if (options.onCallbackFailure) answer.catch(options.onCallbackFailure)
      return answer
    }
    collected.register(callback, name)
    options.onStandIn?.(callback)
    return callback
  }

  function answerTo(reply: number) {
    return new Promise((resolve, reject) => waiting.set(reply, { resolve, reject }))
  }

  function call(target: string, args: unknown[]) {
    if (!open) return Promise.resolve()
    const reply = next++
    const answer = answerTo(reply)
    post(['call', target, reply, args])
    return answer
  }

  function settle(reply: number, answer: Promise<unknown>) {
    answer
      .then((value) => post(['done', reply, value]))
      // An answer that cannot be sent is a failure, too.
      .catch((error: unknown) => post(['fail', reply, error]))
  }

  async function run(target: string, args: unknown[]) {
    const callable = callbacks.get(target) ?? find(target)
    if (callable) return callable(...args)
    // A callback that has just been released is no mistake; a service that does not exist is one.
    if (!target.startsWith('~')) throw new Error(`No such call: ${target}`)
  }

  const receivers: { [K in Message[0]]: (message: Extract<Message, [K, ...unknown[]]>) => void } = {
    call([, target, reply, args]) {
      const answer = run(target, args)
      if (reply) settle(reply, answer)
      else answer.catch((error: unknown) => console.error(target, error))
    },
    done([, reply, value]) {
      waiting.get(reply)?.resolve(value)
      waiting.delete(reply)
    },
    fail([, reply, error]) {
      waiting.get(reply)?.reject(error)
      waiting.delete(reply)
    },
    release([, name]) {
      callbacks.delete(name)
    },
    event([, name, data]) {
      options.onEvent?.(name, data)
    },
  }

  return {
    call,
    notify: (target, args) => post(['call', target, 0, args]),
    event: (name, data) => post(['event', name, data]),
    receive(text) {
      const message = decode(text, values) as Message
      receivers[message[0]]?.(message as never)
    },
    close() {
      open = false
      callbacks.clear()
      for (const { resolve } of waiting.values()) resolve(undefined)
      waiting.clear()
    },
  }
}

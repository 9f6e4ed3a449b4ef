/*
 * Turns a pair of pipes into typed commands and events. A command gets a number, waits in `calls`
 * and is settled by the answer with the same number; a message without a number is an event and
 * goes to the listeners of its session. Sessions share the pipes, the numbering and `calls`, and
 * differ in their id and listeners. When a stream closes or fails, waiting calls are rejected
 * first, then the close listeners run; later commands are rejected at once.
 */
import type { Readable, Writable } from 'node:stream'
import type { ProtocolMapping } from 'devtools-protocol/types/protocol-mapping'

type Commands = ProtocolMapping.Commands
type Events = ProtocolMapping.Events
type EventData<Name extends keyof Events> = Events[Name][0]
type Listener = (data: never) => void

export type Send = <Name extends keyof Commands>(
  method: Name,
  params?: Commands[Name]['paramsType'][0],
) => Promise<Commands[Name]['returnType']>

/** One page, frame or worker of the engine, or the engine itself. */
export interface Session {
  send: Send
  on<Name extends keyof Events>(event: Name, listener: (data: EventData<Name>) => void): void
}

interface Message {
  id?: number
  sessionId?: string
  method?: string
  params?: unknown
  result?: unknown
  error?: { message: string }
}

interface Call {
  method: string
  resolve(result: never): void
  reject(error: Error): void
}

export interface Connection extends Session {
  session(id: string): Session
  forget(sessionId: string): void
  onClose(listener: () => void): void
}

/** A listener that fails is reported, and stops neither the others nor the messages behind. */
function tell(listener: Listener, data: unknown) {
  try {
    listener(data as never)
  } catch (error) {
    setImmediate(() => {
      throw error
    })
  }
}

/** Speaks the engine's debugging protocol over its pipe: JSON texts that end with a zero. */
export function connect(input: Writable, output: Readable): Connection {
  const calls = new Map<number, Call>()
  const sessions = new Map<string, Map<string, Listener[]>>()
  const closeListeners: (() => void)[] = []
  let lastId = 0
  let open = true

  function createSession(id: string): Session {
    const listeners = new Map<string, Listener[]>()
    sessions.set(id, listeners)
    return {
      send: (method, params) =>
        new Promise((resolve, reject) => {
          if (!open) return reject(new Error(`${method}: the browser engine has ended`))
          calls.set(++lastId, { method, resolve, reject })
          const message = { id: lastId, method, params, sessionId: id || undefined }
          input.write(`${JSON.stringify(message)}\0`)
        }),
      on(event, listener) {
        const known = listeners.get(event)
        if (known) known.push(listener)
        else listeners.set(event, [listener])
      },
    }
  }

  function receive(message: Message) {
    if (message.id === undefined) {
      const listeners = sessions.get(message.sessionId ?? '')?.get(message.method ?? '')
      listeners?.forEach((listener) => tell(listener, message.params))
      return
    }
    // An answer to an unknown number is dropped: `call` is undefined then, and `?.` skips the
    // arguments too, `call.method` among them.
    const call = calls.get(message.id)
    calls.delete(message.id)
    if (message.error) call?.reject(new Error(`${call.method}: ${message.error.message}`))
    else call?.resolve(message.result as never)
  }

  // A message may come in many pieces; they are joined once, when its end is there.
  let pieces: string[] = []
  // The decoder keeps back the bytes of a character that is cut between two chunks, until the rest
  // has come.
  output.setEncoding('utf8')
  output.on('data', (chunk: string) => {
    let start = 0
    // With chunks `{"id":1` and `}\0{"id":2}\0{"i`, the second completes message 1, brings message
    // 2 whole and leaves `{"i` in `pieces` for the next chunk.
    for (let end = chunk.indexOf('\0'); end >= 0; end = chunk.indexOf('\0', start)) {
      pieces.push(chunk.slice(start, end))
      const text = pieces.join('')
      pieces = []
      start = end + 1
      receive(JSON.parse(text) as Message)
    }
    if (start < chunk.length) pieces.push(chunk.slice(start))
  })

  function close() {
    // Both streams can report an end, and one may do so by error and by close; only the first
    // report counts.
    if (!open) return
    open = false
    for (const { method, reject } of calls.values())
      reject(new Error(`${method}: the browser engine has ended`))
    calls.clear()
    closeListeners.forEach((listener) => listener())
  }
  output.on('close', close)
  for (const stream of [input, output]) stream.on('error', close)

  return {
    ...createSession(''),
    session: createSession,
    // Only the listeners go. Calls that the session still waits for stay in `calls` and are
    // settled as usual.
    forget: (id) => void sessions.delete(id),
    onClose: (listener) => void closeListeners.push(listener),
  }
}

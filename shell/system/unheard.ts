import { readFile } from 'node:fs/promises'
import type { Socket } from 'node:net'
import { cut, UNHEARD } from './connections'

const BETWEEN_LOOKS = 5_000

/** A connection that sends something again for want of an answer: its local port, and how often it has done so. */
const RESENDING = /^ *\d+: \w+:(\w{4}) \S+ \S+ \S+ 01:\w+ (?!0{8})/gm

const readList = (name: string) => readFile(`/proc/net/${name}`, 'latin1').catch(() => '')

async function resendingPorts() {
  const lists = await Promise.all(['tcp', 'tcp6'].map(readList))
  return new Set(Array.from(lists.join('').matchAll(RESENDING), ([, port]) => parseInt(port!, 16)))
}

/**
 * Ends connections whose other end has not even acknowledged what was sent, for a while. Nobody asks then whether it is
 * still there, and Linux would send the same again for a quarter of an hour. Node.js has no option for that, but
 * the system lists such connections. Other systems give up sooner, and have no list.
 */
export function cutUnheard(connections: ReadonlySet<Socket>) {
  let unheard = new Map<Socket, number>()
  setInterval(async () => {
    const ports = await resendingPorts()
    const now = Date.now()
    const found = [...connections].filter(({ localPort }) => ports.has(localPort!))
    unheard = new Map(found.map((connection) => [connection, unheard.get(connection) ?? now]))
    for (const [connection, since] of unheard) if (now - since >= UNHEARD) cut(connection)
  }, BETWEEN_LOOKS).unref()
}

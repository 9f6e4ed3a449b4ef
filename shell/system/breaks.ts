import type { Socket } from 'node:net'
import { networkInterfaces } from 'node:os'
import { cut, KEEP_ALIVE, onConnection, UNHEARD } from './connections'
import { cutUnheard } from './unheard'

const BEAT = 2_000
/** A busy process misses some beats, too. What has not slept for longer still has its connections. */
const SHORTEST_SLEEP = 20_000

const ownAddresses = () =>
  Object.values(networkInterfaces()).flatMap((addresses = []) =>
    addresses.map(({ address }) => address),
  )

function followConnections() {
  const connections = new Set<Socket>()
  onConnection((socket) => {
    // What waits for it would be sent whenever the way is open again.
    const late = setTimeout(cut, UNHEARD, socket).unref()
    socket.once('connect', () => {
      clearTimeout(late)
      socket.setKeepAlive(true, KEEP_ALIVE)
      connections.add(socket)
    })
    socket.once('close', () => {
      clearTimeout(late)
      connections.delete(socket)
    })
  })
  return connections
}

/**
 * Notices what nobody tells: that connections have died. After a sleep of the computer, when timers stand still but not the
 * time of day, this calls back. When it has left a network, such as by a cable that was pulled, this ends the connections
 * that began at its address there, and no others: containers and private networks come and go beside them. A connection
 * whose other end has gone, and is not just slow to answer, ends within some 70 seconds, or 20 where something is sent.
 */
export function watchBreaks(onSleep: () => void) {
  const connections = followConnections()
  cutUnheard(connections)
  let last = Date.now()
  let known = ownAddresses()
  setInterval(() => {
    const [now, present] = [Date.now(), ownAddresses()]
    if (now - last > SHORTEST_SLEEP) onSleep()
    const left = known.filter((address) => !present.includes(address))
    for (const connection of connections)
      if (left.includes(connection.localAddress!)) cut(connection)
    last = now
    known = present
  }, BEAT).unref()
}

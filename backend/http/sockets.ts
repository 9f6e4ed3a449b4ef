import type { WebSocket } from 'ws'

/** Hands on what a terminal sends as JSON text. A frame that cannot be served is passed over. */
export function onFrame<T>(socket: WebSocket, serve: (frame: T) => void) {
  socket.on('message', (data) => {
    try {
      serve(JSON.parse(String(data)) as T)
    } catch (error) {
      console.error(`frame not served: ${error instanceof Error ? error.message : String(error)}`)
    }
  })
}

/** Ends connections, and answers how many there were. */
export function dropAll(sockets: Iterable<WebSocket>): number {
  const all = [...sockets]
  for (const socket of all) socket.terminate()
  return all.length
}

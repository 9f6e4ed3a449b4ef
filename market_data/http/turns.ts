/** The engine speaks with a server over so many connections; further requests wait until one is free. */
const CONNECTIONS = 6

/** The requests to each server, in the order in which the engine sends them. */
const queues = new Map<string, (() => void)[]>()

/** Calls back once a request can be on its way to its server. Answers what its end has to call. */
export function awaitTurn(server: string, begin: () => void) {
  const queue = queues.get(server) ?? []
  queues.set(server, queue)
  if (queue.push(begin) <= CONNECTIONS) begin()
  return () => {
    const turn = queue.indexOf(begin)
    queue.splice(turn, 1)
    // Requests behind this one move up.
    if (turn < CONNECTIONS) queue[CONNECTIONS - 1]?.()
  }
}

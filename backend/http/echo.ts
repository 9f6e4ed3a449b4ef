import type { Route } from './routes'
import type { SocketRoute } from './server'

/** Tells a caller what it has sent. The sample mini-program tries its requests on it. */
export const echoRoute: Route = {
  path: '/echo',
  answer: ({ method, params }) => ({ method, params }),
}

export const echoSocket: SocketRoute = {
  path: '/echo',
  accept: () => true,
  open: (socket) => socket.on('message', (data, binary) => socket.send(data, { binary })),
}

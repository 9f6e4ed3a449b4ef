import type { Call } from './call'

/** An answer that is not JSON. */
export class Content {
  constructor(
    readonly type: string,
    readonly body: string | Buffer,
  ) {}
}

/** An answer with a status of its own, whose body comes piece by piece. A body that fails breaks the connection. */
export class Streamed {
  constructor(
    readonly status: number,
    readonly headers: Record<string, string | number> = {},
    readonly body: AsyncIterable<Buffer> | Buffer[] = [],
  ) {}
}

export const html = (body: string) => new Content('text/html; charset=utf-8', body)

/** What a caller must prove before a route answers; the reply to one who cannot, or nothing. */
export type Guard = (call: Call) => object | undefined

export interface Route {
  /** A path that ends in "/" takes everything below it. */
  path: string
  guard?: Guard
  answer: (call: Call) => unknown
}

/** Finds the route of a path: an exact one first, then the longest folder above it. */
export function createRouteTable(routes: Route[]): (path: string) => Route | undefined {
  const exact = new Map(routes.map((route) => [route.path, route]))
  const folders = routes
    .filter((route) => route.path.endsWith('/'))
    .sort((a, b) => b.path.length - a.path.length)
  return (path) => exact.get(path) ?? folders.find((route) => path.startsWith(route.path))
}

export const guarded = (guard: Guard, routes: Route[]): Route[] =>
  routes.map((route) => ({ guard, ...route }))

/** Routes whose code is only loaded once the server listens: a start need not wait for them. */
export function lateRoutes(folders: string[], load: () => Promise<Route[]>) {
  let loading: Promise<(path: string) => Route | undefined> | undefined
  const find = () => (loading ??= load().then(createRouteTable))
  const answer = async (call: Call) => {
    const route = (await find())(call.path)
    if (!route) throw new Error(`no such address: ${call.path}`)
    return route.guard?.(call) ?? route.answer(call)
  }
  return { routes: folders.map((path): Route => ({ path, answer })), load: find }
}

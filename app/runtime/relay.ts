import { openPages, type Page } from './bridge/pages'

/** A call from one page to an object of another one; the values are already plain. */
export interface RelayCall {
  originalNamespace: string
  namespace: string
  method: string
  args: unknown
  /** Milliseconds. */
  timeout?: number
}

/** A call on its way to the host page. */
export interface HostRequest {
  originalNamespace: string
  /** The host's own namespace, which may be shorter than the one asked for. */
  namespace: string
  method: string
  args: unknown[]
  /** The page that asked. */
  originId: number
}

export interface CallbackCall {
  targetId: number
  callbackId: string
  args: unknown
}

const TIMEOUT = 10_000

/** Which page hosts a namespace. The last registration wins. */
const hostMap = new Map<string, number>()

const asList = (args: unknown): unknown[] => (Array.isArray(args) ? args : [])

const findPage = (id: number) =>
  [...openPages()].find((page) => page.windowId === id && !page.isGuest)

/** The longest registered beginning of the namespace. */
function findHost(namespace: string) {
  const parts = namespace.split('.')
  for (let length = parts.length; length > 0; length--) {
    const prefix = parts.slice(0, length).join('.')
    const id = hostMap.get(prefix)
    if (id !== undefined) return { prefix, id }
  }
}

async function relay(caller: Page, call: RelayCall) {
  const { originalNamespace, namespace, method, args, timeout = TIMEOUT } = call
  const host = findHost(namespace)
  if (!host) throw new Error(`[zuf] 未找到该命名空间的宿主: ${namespace}`)
  const page = findPage(host.id)
  const isGone = () => new Error(`[zuf] 宿主页面已关闭: ${namespace}`)
  if (!page) throw isGone()

  const request: HostRequest = {
    originalNamespace,
    namespace: host.prefix,
    method,
    args: asList(args),
    originId: caller.windowId,
  }
  let timer: NodeJS.Timeout | undefined
  const late = new Promise((_, reject) => {
    const error = new Error(`[zuf] 调用超时: ${namespace}.${method}`)
    timer = setTimeout(() => reject(error), timeout)
  })
  try {
    const result = await Promise.race([page.endpoint.call('relay.host', [request]), late])
    // A page that goes leaves its calls without a result.
    if (result === undefined && !openPages().has(page)) throw isGone()
    return result
  } finally {
    clearTimeout(timer)
  }
}

function forwardCallback(_: Page, { targetId, callbackId, args }: CallbackCall) {
  const page = findPage(targetId)
  if (page) page.endpoint.notify('relay.callback', [callbackId, asList(args)])
  else console.error(`[zuf] callback for a page that is gone: ${targetId}`)
}

export const relayCalls = {
  'relay.register': (page: Page, namespace: string) => void hostMap.set(namespace, page.windowId),
  'relay.unregister': (_: Page, namespace: string) => void hostMap.delete(namespace),
  'relay.call': relay,
  'relay.callback': forwardCallback,
}

import type { PageRelay } from '@/contract/services'
import type { CallbackCall, HostRequest, RelayCall } from '../runtime/relay'
import { callbackRecord, revive, serialise } from './relayValues'
import type { Caller } from './services'

type Method = (...args: unknown[]) => unknown
type Owner = Record<string, unknown>

/** As many records are searched for a method that does not stand where it was called. */
const SEARCHED = 5_000

const isOwner = (value: unknown): value is Owner =>
  value !== null && (typeof value === 'object' || typeof value === 'function')

const at = (root: unknown, path: string) =>
  path.split('.').reduce<unknown>((owner, name) => (isOwner(owner) ? owner[name] : undefined), root)

/** Depth first, the last member of a record before the others. */
function search(start: unknown, method: string) {
  const stack = [start]
  const seen = new Set<unknown>()
  while (stack.length && seen.size < SEARCHED) {
    const owner = stack.pop()
    if (!isOwner(owner) || seen.has(owner)) continue
    seen.add(owner)
    if (Object.hasOwn(owner, method) && typeof owner[method] === 'function') return owner
    stack.push(...Object.values(owner))
  }
}

/** Lets this page offer an object of its own to the others, and call theirs. `root` is where the dotted paths begin. */
export function createRelay(root: object, caller: Caller) {
  const callbacks = new Map<string, Method>()
  let nextCallback = 1

  function sendBack(targetId: number, callbackId: string, args: unknown[]) {
    const call: CallbackCall = { targetId, callbackId, args: args.map((arg) => serialise(arg)) }
    caller.notify('relay.callback', [call])
  }

  async function answer({ originalNamespace, namespace, method, args, originId }: HostRequest) {
    const path = originalNamespace || namespace
    const called = at(root, path)
    const owner =
      isOwner(called) && typeof called[method] === 'function'
        ? called
        : search(isOwner(called) ? called : at(root, namespace), method)
    if (!owner) {
      const message = `[zuf] 方法不存在: ${path}.${method}`
      console.error(message)
      throw new Error(message)
    }
    const revived = args.map((arg) => revive(arg, (id, values) => sendBack(originId, id, values)))
    try {
      return serialise(await (owner[method] as Method)(...revived))
    } catch (error) {
      console.error(`[zuf] ${path}.${method}`, error)
      throw new Error(error instanceof Error ? error.message : String(error))
    }
  }

  function runCallback(id: string, args: unknown[]) {
    const callback = callbacks.get(id)
    if (callback) queueMicrotask(() => callback(...args))
    else console.warn(`[zuf] callback not found or already released: ${id}`)
  }

  function toArgument(value: unknown) {
    if (typeof value !== 'function') return serialise(value)
    const id = `${Date.now()}_${nextCallback++}`
    callbacks.set(id, value as Method)
    return callbackRecord(id)
  }

  function call(path: string[], args: unknown[]) {
    const namespace = path.slice(0, -1).join('.')
    const message: RelayCall = {
      originalNamespace: namespace,
      namespace,
      method: path.at(-1)!,
      args: args.map(toArgument),
    }
    return caller.call('relay.call', [message])
  }

  /** A proxy whose every member is another one, and calls the host when it is called. */
  const callingProxy = (path: string[]): object =>
    new Proxy(() => undefined, {
      // Nobody may take a proxy for a promise.
      get: (_, name) =>
        typeof name === 'symbol' || name === 'then' ? undefined : callingProxy([...path, name]),
      apply: (_, __, args: unknown[]) => call(path, args),
    })

  /** The main process takes every registration, and messages keep their order: no need to wait. */
  function tell(target: string, namespace: string) {
    try {
      caller.notify(target, [namespace])
      return true
    } catch (error) {
      console.error(`[zuf] ${target} ${namespace}`, error)
      return false
    }
  }

  const bridge: PageRelay = {
    registerZufApis: (namespace) => tell('relay.register', namespace),
    unregisterZufApis: (namespace) => tell('relay.unregister', namespace),
    installZufProxy(path) {
      const names = path.split('.')
      const last = names.pop()!
      const owner = names.reduce<Owner>(
        (found, name) => (found[name] ??= {}) as Owner,
        root as Owner,
      )
      Object.defineProperty(owner, last, {
        value: callingProxy(path.split('.')),
        configurable: true,
        enumerable: true,
        writable: true,
      })
    },
  }
  return { bridge, calls: { 'relay.host': answer, 'relay.callback': runCallback } }
}

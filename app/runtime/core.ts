import type { Services } from '@/contract/services'
import type { Phone } from '@/contract/services/applet'
import type { RuntimePlatform } from '@/contract/services/platform'
import { describe, type Members } from './bridge/members'
import type { bind, trigger } from './bus'
import type { RouteEntry } from './configuration'

/** The main process as its parts see it: every service under its name, the bus and the routes. */
export interface Runtime extends Services {
  routerMap: Record<string, RouteEntry>
  route(entry: RouteEntry): void
  start(): Promise<void>
  navigate(id: string, params?: Record<string, string>): Promise<number | undefined>
  bind: typeof bind
  trigger: typeof trigger
  getMainWindowID(): Promise<number>
  /** What all mini-programs take themselves to run on, and the size of the area that shows their pages. */
  phone?: Phone
  appletWidth?: number
  appletHeight?: number
}

/** Filled at the start, so whoever uses it while loading finds nothing. */
export const zuf = {} as Runtime

/** What stands under each name when it is attached: the interface, but for this one. */
interface Attached extends Omit<Services, 'platform'> {
  /** The application lays its own members over these. */
  platform: RuntimePlatform
}

const offered = new Set<keyof Services>()

/** Offers a service to every page. What stood under the name is replaced. */
export function attach<K extends keyof Services>(name: K, service: Attached[K]) {
  Object.assign(zuf, { [name]: service })
  offered.add(name)
}

/** What a page builds `zuf.api` from, with the answers of this moment. */
export const describeServices = (): Members =>
  Object.fromEntries([...offered].map((name) => [name, describe(zuf[name], name)]))

/** The function that stands under a dotted name, such as "platform.publish". */
export function findCall(path: string): ((...args: never[]) => unknown) | undefined {
  const [service, ...names] = path.split('.')
  if (!offered.has(service as keyof Services)) return
  let found: unknown = zuf[service as keyof Services]
  for (const name of names) {
    if (found === null || found === undefined || !Object.hasOwn(found, name)) return
    found = (found as Record<string, unknown>)[name]
  }
  return typeof found === 'function' ? (found as never) : undefined
}

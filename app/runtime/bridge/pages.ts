import { zuf } from '../core'
import { createEndpoint, type Endpoint } from './endpoint'
import { currentAnswers, describeMembers, isLive, onAnswerChange } from './members'

type Callable = (...args: never[]) => unknown

/** Finds what a page may call; the table of a guest is shorter than that of an application page. */
export type CallTable = (page: Page, target: string) => Callable | undefined

/** A page as the main process talks to it, with all that it holds here. */
export interface Page {
  /** The window that hosts it. */
  readonly windowId: number
  /** A page of the web inside a window's own page. */
  readonly isGuest: boolean
  readonly endpoint: Endpoint
  may(target: string): boolean
  /** Nothing reaches the page any more, and nothing here keeps it. */
  leave(): void
}

const pages = new Set<Page>()
const owners = new WeakMap<object, Page>()
const leaving = new Set<(isTheirs: (callback: object) => boolean) => void>()

export const openPages = (): ReadonlySet<Page> => pages

/** Whoever keeps callbacks drops those of a page that has gone. */
export const onPageGone = (drop: (isTheirs: (callback: object) => boolean) => void) =>
  void leaving.add(drop)

export function connectPage(
  deliver: (text: string) => void,
  windowId: number,
  calls: CallTable,
  isGuest = false,
): Page {
  const held = createLiveObjects()
  const endpoint = createEndpoint({
    send(text) {
      for (const change of held.changes()) endpoint.event('copy', change)
      deliver(text)
    },
    find: (target) => (held.find(target) ?? calls(page, target)) as never,
    onStandIn: (callback) => owners.set(callback, page),
    onCallbackFailure: (error) => void zuf.logger.error(error),
    special: {
      encode: (value) => (isLive(value) ? ['live', held.describe(value)] : undefined),
      decode: () => undefined,
    },
  })
  const page: Page = {
    windowId,
    isGuest,
    endpoint,
    may: (target) => calls(page, target) !== undefined,
    leave() {
      if (!pages.delete(page)) return
      endpoint.close()
      for (const drop of leaving) drop((callback) => owners.get(callback) === page)
    },
  }
  pages.add(page)
  // The page's copies may be as old as its window.
  for (const [path, value] of currentAnswers())
    if (page.may(path)) endpoint.event('copy', [path, value])
  return page
}

/** Objects that stay here while a page holds stand-ins for them. A stand-in's member is called "#id.name". */
function createLiveObjects() {
  const ids = new Map<object, number>()
  const objects: Record<string, unknown>[] = []
  /** The plain members as the page knows them, of objects whose members change. */
  const copies = new Map<number, Record<string, unknown>>()

  function describe(object: object) {
    const id = ids.get(object) ?? hold(object)
    return { id, members: describeMembers(object, `#${id}`) }
  }

  function hold(object: object) {
    const id = objects.push(object as Record<string, unknown>) - 1
    ids.set(object, id)
    const plain = Object.entries(object).filter(([, member]) => typeof member !== 'function')
    if (plain.length) copies.set(id, Object.fromEntries(plain))
    return id
  }

  function find(target: string): Callable | undefined {
    const [, id, name, assigns] = /^#(\d+)\.(\w+)(=?)$/.exec(target) ?? []
    const object = objects[Number(id)]
    if (!object || !name || !Object.hasOwn(object, name)) return
    const member = object[name]
    if (assigns) return typeof member === 'function' ? undefined : (value) => (object[name] = value)
    return typeof member === 'function' ? (member as Callable) : undefined
  }

  /** Before anything is sent, the page's copies are brought up to date. */
  function changes() {
    const changed: [path: string, value: unknown][] = []
    for (const [id, copy] of copies)
      for (const name of Object.keys(copy)) {
        const value = objects[id]?.[name]
        if (value === copy[name]) continue
        copy[name] = value
        changed.push([`#${id}.${name}`, value])
      }
    return changed
  }

  return { describe, find, changes }
}

onAnswerChange((path, value) => {
  for (const page of pages) if (page.may(path)) page.endpoint.event('copy', [path, value])
})

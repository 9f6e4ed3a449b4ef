// The kit's service layer: gives a mini-program `Page`, `h` and `mini`, and keeps the views as their data say.
import type { JscoreGlobals } from '../../jscore'
import type { Attributes, Tap, Tree } from './tree'

/**
 * Turns the host's events into lifecycle calls and redraws of the pages a script has registered.
 * `triggerEvent` picks a handler from `events`; opening a page creates it on the first visit, puts
 * it on `stack` and paints it, and `setData` paints it again. Trees leave as patch commands
 * through `__base__`, requests through `__container__`. A path must be registered before it is
 * opened, or a fallback text is drawn.
 */
declare const __base__: JscoreGlobals['__base__']
declare const __container__: JscoreGlobals['__container__']

/** Any other member is a method for taps. */
interface Definition {
  data?: object
  render(data: object): Tree
  onLoad?(query: Record<string, string>): void
  onShow?(): void
  onUnload?(): void
  [method: string]: unknown
}

interface Page extends Definition {
  id: string
  data: object
  setData(change: object): void
}

type Opening = { path: string; pageId: string }

const definitions = new Map<string, Definition>()
const pages = new Map<string, Page>()
/** The tab, and what lies on top of it. */
let stack: Page[] = []

/** Only the page on top is drawn: all pages of a desklet share one view. */
function paint(page: Page) {
  if (page !== stack.at(-1)) return
  const values = JSON.stringify([page.id, page.render(page.data)])
  __base__.postPatch(`__bridge__.patch(...${values})`, page.id)
}

/** A "%" that begins no escape stands for itself. */
function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

function parseQuery(path: string) {
  const pairs = path.matchAll(/[?&]([^=&]+)=?([^&]*)/g)
  // `/a?x=1&y` gives `{ x: '1', y: '' }`; of a name given twice the last value stays.
  return Object.fromEntries([...pairs].map((pair) => pair.slice(1).map(decode)))
}

function create(id: string): Page {
  const definition = definitions.get(id) ?? { render: () => `页面不存在：${id}` }
  // `id`, `data` and `setData` come after the spread and so win over members of the definition.
  // Only the top level of `data` is copied; nested objects are shared with the definition.
  const page: Page = {
    ...definition,
    id,
    data: { ...definition.data },
    setData(change) {
      Object.assign(page.data, change)
      paint(page)
    },
  }
  pages.set(id, page)
  return page
}

function showTop() {
  const page = stack.at(-1)
  if (page) paint(page)
  page?.onShow?.()
}

function open({ path, pageId }: Opening, below: Page[]) {
  const known = pages.get(pageId)
  const page = known ?? create(pageId)
  // Set before `onLoad`, so that a `setData` in there already paints and a call made there carries
  // this page's id.
  stack = [...below, page]
  if (!known) page.onLoad?.(parseQuery(path))
  showTop()
}

const events: Record<string, (record: never) => void> = {
  navigate: (opening: Opening) => open(opening, stack),
  // With nothing below, the tab becomes the whole stack. Pages dropped from it stay in `pages`, so
  // they keep their data and get no second `onLoad`.
  onTabBarClick: (opening: Opening) => open(opening, []),
  navigateBack() {
    const page = stack.pop()
    if (page) pages.delete(page.id)
    page?.onUnload?.()
    showTop()
  },
  repaint({ pageId }: Opening) {
    const page = pages.get(pageId)
    if (page) paint(page)
  },
  tap({ pageId, method, value }: Tap) {
    const page = pages.get(pageId)
    if (page) (page[method] as (value: unknown) => void)(value)
  },
}

const call: typeof __container__.call = (name, params, callback) =>
  __container__.call(name, params, callback, stack.at(-1)?.id)

Object.assign(globalThis, {
  __thread__: { triggerEvent: (action: string, record: never) => events[action]?.(record) },
  Page: (path: string, definition: Definition) => void definitions.set(path, definition),
  // `h('p', null, 0, false)` has the children `['0']`. Arrays among the children are flattened one
  // level deep.
  h: (tag: string, attributes: Attributes, ...children: unknown[]): Tree => ({
    tag,
    attributes: attributes ?? {},
    children: children
      .flat()
      .filter((child) => child != null && child !== false)
      .map((child) => (typeof child === 'object' ? (child as Tree) : String(child))),
  }),
  mini: {
    call,
    navigateTo: (url: string) => call('miniapp.openPage', { params: { startPage: `#${url}` } }),
    getSystemInfoSync() {
      const answer = __container__.callSync('miniapp.getSystemInfoSync')
      return { ...__base__.config.env, ...(answer?.data as object) }
    },
  },
})

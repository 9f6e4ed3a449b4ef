/*
 * Drives an `Applet` from both ends. `start` replaces parts of `zuf` with fakes and reloads the
 * host, which runs a tiny kit that hands its context to the test; `call` then speaks as the
 * mini-program, while `view` records what the host asks of the page around it. Storage, sockets
 * and events are new for each `start`, but `zuf` itself is shared, so only the latest fakes are in
 * force.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, expect, it, vi } from 'vitest'
import type {
  AppletDialog,
  InvokeReply,
  MiniProgramManifest,
  PageMeta,
  PostPatch,
} from '@/contract/services/applet'
import type { WebsocketOptions } from '@/contract/services/net'
import { zuf } from '../core'
import { Applet } from './host'
import { failed, ok } from './messages'

const folder = mkdtempSync(join(tmpdir(), 'applet-'))
// `vi.mock` is hoisted above `folder`, so a plain property would read the constant before it is
// set. The getter waits until the path is used.
vi.mock('../../programs', () => ({
  get templateFolder() {
    return folder
  },
}))
vi.mock('../desktop', () => ({}))

// A kit that only hands the test what the real one gets.
mkdirSync(join(folder, 'core'))
// `global` is the alias that `bootstrap` sets inside the context, so `enter` receives the globals
// of the mini-program.
writeFileSync(join(folder, 'core/miniapp.thread.js'), 'zuf.enter(global)')
// The script may be empty but has to exist: a failed read would be logged, and the tests that
// compare the log would see an extra entry.
writeFileSync(join(folder, 'app.miniapp.js'), '')

afterAll(() => rmSync(folder, { recursive: true }))
afterEach(() => void vi.useRealTimers())

const withTabs = (): MiniProgramManifest => ({
  config: {
    window: { navigationBarTitleText: 'all' },
    pages: { a: {}, b: { navigationBarTitleText: 'b' } },
    tabBar: { list: [{ pagePath: 'a', iconPath: 'a.png' }, { pagePath: 'b' }] },
  },
})

/**
 * Promise callbacks and ticks that are already queued run before the immediate does, so replies
 * that wait only for those have arrived by then.
 */
const settled = () => new Promise((resolve) => process.nextTick(() => setImmediate(resolve)))

async function start(manifest = withTabs()) {
  const events: string[] = []
  const stored = new Map<string, string>()
  const sockets: (WebsocketOptions & { isClosed?: boolean })[] = []
  let bridge: { call(name: string, params: object, callback: (reply: InvokeReply) => void): void }
  Object.assign(zuf, {
    // Runs again on every reload, so `bridge` always belongs to the newest context. Nothing may
    // use it before the first reload is done.
    enter(context: Record<string, unknown>) {
      bridge = context.__container__ as never
      context.__thread__ = {
        triggerEvent: (name: string, record: object) =>
          events.push([name, ...Object.values(record)].join(' ')),
      }
    },
    fs: { readFileAsJSON: async () => manifest },
    storage: {
      get: async (key: string) => stored.get(key),
      set: async (key: string, value: string) => void stored.set(key, value),
    },
    net: {
      fetch: () => Promise.reject('refused'),
      // Keeps the options of each connection, so that a test can fire `onOpen` and `onClose`
      // itself, and notes when the host closes it.
      async createWebsocket(socket: (typeof sockets)[number]) {
        sockets.push(socket)
        return { close: () => (socket.isClosed = true) }
      },
    },
  })
  // A page reports itself ready at once, and every request for a permission is refused. Tests that
  // need a slow page replace `openPage`.
  const view = {
    openPage: vi.fn((_: PageMeta, ready: (postPatch: PostPatch) => void) => ready(() => {})),
    closePage: vi.fn(),
    switchTab: vi.fn(),
    tabBar: vi.fn(),
    updateCuccentPage: vi.fn(),
    recorder: vi.fn(),
    authorize: vi.fn((dialog: AppletDialog) => dialog._click(false)),
  }
  const host = new Applet({ path: folder, ...view })
  await host.reload()

  /** Answers the list of the call's replies, which may still grow. */
  async function call(name: string, params = {}) {
    const replies: InvokeReply[] = []
    bridge.call(name, params, (reply) => replies.push(reply))
    await settled()
    return replies
  }
  return { host, view, events, sockets, call }
}

// The third event shows that clicking the tab "a" again is reported to the kit, although its view
// is not opened anew.
it('opens the first tab, and each further one once', async () => {
  const { host, view, events } = await start()
  host.loadPage('b', true)
  host.loadPage('a', true)
  expect(events).toEqual(['navigate a a', 'onTabBarClick b b', 'onTabBarClick a a'])
  expect(view.openPage.mock.calls.map(([page]) => page)).toEqual([
    { id: 'a', tabBar: true, window: { navigationBarTitleText: 'all' } },
    { id: 'b', tabBar: true, window: { navigationBarTitleText: 'b' } },
  ])
})

// Without tabs the start page goes on the stack: the first of `pages`, or "/" when the manifest
// names none.
it.each([
  [{}, '/'],
  [{ config: { pages: { first: {}, second: {} } } }, 'first'],
])('stacks the start page of %j', async (manifest, page) => {
  expect((await start(manifest)).host.routerStack).toEqual([page])
})

// A step of 5 stops at the bottom of the stack, 0 or none counts as 1, and -1 does nothing. A view
// is closed only when its last entry goes: "xx" shares one view, so one step back closes nothing
// and two close it. Page "a" stays open because it is also a tab.
it.each([
  { stack: 'xy', delta: 5, left: '', closed: 2 },
  { stack: 'xy', delta: 0, left: 'x', closed: 1 },
  { stack: 'xy', delta: undefined, left: 'x', closed: 1 },
  { stack: 'xy', delta: -1, left: 'xy', closed: 0 },
  { stack: 'xx', delta: 1, left: 'x', closed: 0 },
  { stack: 'xx', delta: 2, left: '', closed: 1 },
  { stack: 'a', delta: 1, left: '', closed: 0 },
])(
  'closes $closed views going back by $delta from $stack',
  async ({ stack, delta, left, closed }) => {
    const { host, view, events } = await start()
    // Each letter of `stack` is the name of one page.
    for (const page of stack) host.loadPage(page)
    host.navigateBack(delta)
    expect(host.routerStack.join('')).toBe(left)
    expect(view.closePage).toHaveBeenCalledTimes(closed)
    expect(events.filter((event) => event === 'navigateBack')).toHaveLength(closed)
  },
)

it('opens a loading page no second time, and forgets it when it is closed before it is ready', async () => {
  const { host, view, events } = await start()
  view.openPage.mockReset().mockImplementation(() => {})
  host.loadPage('x')
  host.loadPage('x')
  host.navigateBack(2)
  // The page reports itself ready only after it was closed. The single event left is that of the
  // start, so the kit is told nothing about "x".
  view.openPage.mock.lastCall![1](() => {})
  expect([view.openPage.mock.calls.length, view.closePage.mock.calls.length]).toEqual([1, 1])
  expect(events).toEqual(['navigate a a'])
})

it('stacks a page with its query, and leaves it only for a real tab', async () => {
  const { host, view, events, call } = await start()
  expect(
    await call('miniapp.openPage', { params: { startPage: 'app#pages/detail?id=7' } }),
  ).toEqual([])
  expect(events.at(-1)).toBe('navigate pages/detail?id=7 pages/detail')
  // The page opened above still lies over the tabs, so this call gets no answer.
  expect(await call('miniapp.setTabBarStyle')).toEqual([])

  expect(await call('miniapp.switchTab', { url: 'x' })).toEqual([failed('switchTab failed')])
  expect(host.routerStack).toEqual(['pages/detail'])
  expect(await call('miniapp.switchTab', { url: 'b' })).toEqual([ok()])
  expect(host.routerStack).toEqual([])
  expect(view.switchTab).toHaveBeenCalledWith({ pagePath: 'b' }, 1)
})

// An empty list stands for a call that is never answered: one colour is missing, pull-down is not
// enabled, or no service has the name. "toString" makes sure that inherited names are not taken
// for services.
it.each([
  ['miniapp.setTabBarItem', { index: 2 }, [failed('setTabBarItem failed')]],
  ['miniapp.setTabBarBadge', { index: -1 }, [failed('setTabBarBadge failed')]],
  ['miniapp.setNavigationBarColor', { frontColor: '#000000' }, []],
  ['miniapp.startPullDownRefresh', {}, []],
  ['miniapp.authorize', { scope: 'scope.camera' }, [ok({ status: 2 })]],
  ['stream.fetch', {}, [failed({ data: 'refused' })]],
  ['qrcode.scan', {}, []],
  ['toString', {}, []],
])('answers %s with %j', async (name, params, replies) => {
  expect(await (await start()).call(name, params)).toEqual(replies)
})

it.each([
  ['#000000', 'black'],
  ['#FFFFFF', '#FFFFFF'],
])('takes the front colour %s for the text style %s', async (frontColor, style) => {
  const { view, call } = await start()
  await call('miniapp.setNavigationBarColor', { frontColor, backgroundColor: 'red' })
  expect(view.updateCuccentPage.mock.lastCall![0].window.navigationBarTextStyle).toBe(style)
})

it('keeps the icon of a tab for a blank one', async () => {
  const { view, call } = await start()
  await call('miniapp.setTabBarItem', { index: 0, text: 'new', iconPath: ' ' })
  expect(view.tabBar.mock.lastCall![0].list[0]).toEqual({
    pagePath: 'a',
    text: 'new',
    iconPath: 'a.png',
  })
})

// The refusal counts as new once, with status 4, and as settled, with status 1, each time after
// that.
it('asks for a permission once', async () => {
  const { view, call } = await start()
  for (const status of [4, 1, 1])
    expect(await call('miniapp.authorize', { scope: 'scope.userInfo' })).toEqual([ok({ status })])
  expect(view.authorize).toHaveBeenCalledOnce()
})

it('does not let an evicted connection free the id of the new one', async () => {
  const { sockets, call } = await start()
  // Six connections are one more than the host keeps, so one of them is closed to make room.
  for (let count = 0; count < 6; count++) await call('websocket.open')
  const closed = () => sockets.filter(({ isClosed }) => isClosed)
  expect(closed()).toHaveLength(1)
  // The evicted connection reports its end late. Were that to free the place of its successor, the
  // next call would find room and the count below would stay at 1.
  closed()[0]!.onClose!()
  await call('websocket.open')
  expect(closed()).toHaveLength(2)
})

it('keeps connections over a reload, but neither their answers nor timers', async () => {
  const { host, view, sockets, call } = await start()
  await call('websocket.open')
  // Only intervals are faked, because `settled` needs the real `setImmediate`.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  await host.reload()
  host.execute('setInterval(() => console.log("a", 1), 10)')
  vi.advanceTimersByTime(10)
  expect(view.recorder.mock.calls).toEqual([[{ type: 'log', data: [' "a" 1'] }]])
  await host.reload()
  expect(vi.getTimerCount()).toBe(0)

  // This call has the number that the first one had.
  const replies = await call('websocket.open')
  // The connection from before the reload opens too, but its answer must not reach the new call,
  // even though both calls have the same number. Only "wscb_2" may appear.
  for (const socket of sockets) socket.onOpen!()
  expect(replies).toMatchObject([{ data: { connectionId: 'wscb_2' } }])
  expect(sockets[0]!.isClosed).toBeUndefined()
})

// An object that contains itself has no JSON text, so its plain string form is expected, and the
// second line proves that the script went on.
it('prints a value that holds itself, and goes on', async () => {
  const { host, view } = await start()
  host.execute('const ring = {}; ring.ring = ring; console.log(ring); console.log("after")')
  expect(view.recorder.mock.calls.map(([{ data }]) => data[0])).toEqual([
    ' [object Object]',
    ' "after"',
  ])
})

// The first script fails while it is being evaluated, the second in a later turn, when that
// evaluation is already over. Both have to end up in the log.
it.each(['missing()', 'setImmediate(() => missing())'])('logs the error of %s', async (script) => {
  const { host, view } = await start()
  host.execute(script)
  await settled()
  expect(view.recorder).toHaveBeenCalledWith({
    type: 'error',
    data: [' ReferenceError: missing is not defined'],
  })
})

// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import type { AnomalySignalRecord } from '@/contract/signals'
import { Refused } from '@/market_data/requests/refused'
import { connected, nextFrame, openPage, quoteServer } from '@/market_data/live/testSupport'

// Vitest hoists this above the imports, so the list that `openList` imports later already gets the
// stub.
vi.mock('@/components/common/viewActivity', () => ({ useViewActivity: () => ({ isActive: true }) }))

// Every test imports a page of its own.
vi.setConfig({ testTimeout: 30_000 })

let scope: EffectScope
beforeEach(() => {
  vi.useFakeTimers()
  scope = effectScope()
})
// The scope stops first, so that the feed clears its timers while the fake clock still holds them.
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

/**
 * Both ends are included, and `range(1, 0)` is empty, which is how a server without signals
 * answers.
 */
const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, i) => from + i)

/**
 * Everything but the time is equal, so the time alone tells two of these signals apart.
 */
const signalAt = (time: number): AnomalySignalRecord => ({
  prod_code: '600000',
  prod_name: '浦发银行',
  hq_type_code: 'XSHG.ESA.M',
  anomaly_signal_type: 9,
  time,
})

/** A list of ten rows over a server whose signals have the times 1, 2, 3 … */
async function openList(count: number, newestAt: 'top' | 'bottom' = 'bottom', columns = 1) {
  const page = await openPage()
  page.initWebsocket({ wsServer: [quoteServer('ws://quotes')] })
  const server = {
    count,
    isHeld: false,
    failures: 0,
    isRefusing: false,
    requests: 0,
    // Each held request puts its own resolver here; until then a release does nothing.
    release: () => {},
  }
  async function getShortLineList(asked: { start_pos: number; data_count: number }) {
    server.requests++
    if (server.isHeld) await new Promise<void>((resolve) => (server.release = resolve))
    // Counts down by one per request that gets here, so exactly `failures` of them reject before
    // answers come.
    if (server.failures-- > 0) throw new Error('no answer')
    if (server.isRefusing) throw new Refused()
    // Built after a hold is released, so the answer includes signals that came meanwhile. With 100
    // signals, offset 0 and size 20 give 100 down to 81.
    const all = range(1, server.count).reverse().map(signalAt)
    return { data: { anomaly_signal_grp: all.splice(asked.start_pos, asked.data_count) } }
  }
  Object.assign(zuf.api, { fin: { quote: { getShortLineList } } })

  const { useSignalList } = await import('./useSignalList')
  const told: number[] = []
  const list = scope.run(() =>
    useSignalList({
      name: '信号',
      markets: () => ['XSHG'],
      types: () => [9],
      // Ten rows to a screen whatever the columns, hence pages of twenty.
      rows: () => 10 / columns,
      columns: () => columns,
      newestAt,
      onSelect: ({ time }) => told.push(time),
    }),
  )!
  // Runs the subscription's timer, which has no delay, but not yet the first page, which starts
  // 100 ms later. Tests can therefore set up the server before `load`.
  await vi.advanceTimersByTimeAsync(0)
  const socket = await connected()

  async function push(...times: number[]) {
    for (const time of times) {
      // The server must know a pushed signal too, or later offsets would not fit its list. Pushing
      // a time it already counts changes nothing.
      server.count = Math.max(server.count, time)
      const data = { anomaly_signal_grp: [signalAt(time)] }
      socket.receive({ funcid: 'anomaly_signal_grp', data })
    }
    await nextFrame()
  }

  async function press(...keys: string[]) {
    for (const key of keys) {
      // Not awaited, because a move may wait for a held page that is released later in the test.
      void list.moves[key]!()
      await nextFrame()
    }
  }

  /** "21-30 @30": from the top row to the bottom one, and the selected one. */
  function seen() {
    // Nothing follows the "@" when the selected row is out of sight.
    const shown = list.shown.value
    const selected = shown.find(({ row }) => row === list.chosen.value)
    return `${shown[0]?.record.time}-${shown.at(-1)?.record.time} @${selected?.record.time ?? ''}`
  }

  async function answer() {
    // The hold ends before the release, so that further pages which the feed asks for at once are
    // not held again.
    server.isHeld = false
    server.release()
    await nextFrame()
  }

  const all = () => list.feed.slice(0, Infinity).map(({ record }) => record.time)
  // The head start that a subscription has before the first page.
  const load = () => vi.advanceTimersByTimeAsync(100)
  return { ...page, ...list, server, socket, told, push, press, seen, answer, all, load }
}

const times = (count: number, key: string) => Array<string>(count).fill(key)

test.each<['top' | 'bottom', number, string[], string]>([
  ['bottom', 100, [], '91-100 @100'],
  ['bottom', 100, ['ArrowDown', 'PageDown'], '91-100 @100'],
  ['bottom', 100, times(11, 'ArrowUp'), '89-98 @89'],
  ['bottom', 100, times(3, 'PageUp'), '61-70 @70'],
  ['bottom', 100, ['PageUp', 'ArrowDown', 'PageDown'], '91-100 @100'],
  ['bottom', 25, times(4, 'PageUp'), '1-10 @10'],
  ['bottom', 4, [...times(6, 'ArrowUp'), 'PageUp'], '1-4 @1'],
  ['top', 100, ['ArrowUp', 'PageUp'], '100-91 @100'],
  ['top', 100, times(11, 'ArrowDown'), '98-89 @89'],
  ['top', 25, times(4, 'PageDown'), '10-1 @10'],
  ['top', 4, times(6, 'ArrowDown'), '4-1 @1'],
])('with the newest at the %s, %i signals and %j', async (newestAt, count, keys, expected) => {
  const list = await openList(count, newestAt)
  await list.load()
  await list.press(...keys)
  expect(list.seen()).toBe(expected)
})

test('a page that comes late does not move a reader who has turned back', async () => {
  const list = await openList(100)
  await list.load()
  // Twenty rows are loaded and the window begins at row 10, so PageUp has to wait for an older
  // page. PageDown comes before the answer and withdraws that wish.
  list.server.isHeld = true
  await list.press('PageUp', 'PageDown')
  await list.answer()
  expect(list.seen()).toBe('91-100 @100')
})

test('arrows to the side leap a column, and stop at the edges', async () => {
  const list = await openList(100, 'bottom', 2)
  await list.load()
  // The columns hold 91-95 and 96-100. From 100 there is nothing to the right; left goes to 95, a
  // second left would leave the screen, up gives 94, and right gives 99.
  await list.press('ArrowRight', 'ArrowLeft', 'ArrowLeft', 'ArrowUp', 'ArrowRight')
  expect(list.told).toEqual([100, 95, 94, 99])
})

// At the bottom, two pushes move the window to 93-102 while 100 stays selected. PageUp holds the
// window at 83-92, the selection keeping its eighth row, 90. At the top, the selection follows the
// newest row until the window is held.
test.each([
  ['bottom', 'PageUp', '93-102 @100', '83-92 @90'],
  ['top', 'PageDown', '102-93 @102', '92-83 @92'],
] as const)(
  'new rows at the %s move only a window that is there',
  async (end, back, live, held) => {
    const list = await openList(100, end)
    await list.load()
    await list.push(101, 102)
    expect(list.seen()).toBe(live)
    await list.press(back)
    await list.push(...range(103, 140))
    expect(list.seen()).toBe(held)
  },
)

// A page has 20 rows. With 45 pushes during the second request, the answer has known rows alone,
// and the feed must go on to another page. During the first request, pushes older than the page
// are dropped and come with later pages.
test.each([2, 45])(
  '%i pushes while each page is on its way: none twice, none missing',
  async (n) => {
    const list = await openList(100)
    for (const ask of [list.load, () => list.press(...times(9, 'PageUp'))]) {
      list.server.isHeld = true
      await ask()
      await list.push(...range(list.server.count + 1, list.server.count + n))
      // This one is in the page before it is pushed.
      const late = ++list.server.count
      await list.answer()
      await list.push(late)
    }
    await list.press(...times(25, 'PageUp'))
    expect(list.all()).toEqual(range(1, list.server.count))
  },
)

// The first push selects its row because nothing was selected before. The second finds a selection
// and leaves it, so `onSelect` hears of one signal.
test('an empty list fills from pushes, and tells its first row', async () => {
  const list = await openList(0)
  await list.load()
  expect([list.feed.state.value, list.told]).toEqual(['empty', []])
  await list.push(1)
  await list.push(2)
  expect([list.seen(), list.told]).toEqual(['1-2 @1', [1]])
})

// Signal 6 is pushed before any page has come, so it waits. The repeated request contains it as
// well, and it still appears once.
test('a page that fails is asked for again, and pushes wait for it', async () => {
  const list = await openList(5)
  list.server.failures = 1
  await list.load()
  await list.push(6)
  expect(list.feed.state.value).toBe('failed')
  await vi.advanceTimersByTimeAsync(1000)
  expect(list.all()).toEqual(range(1, 6))
})

test('a refusal is told, and not asked about again', async () => {
  const list = await openList(5)
  list.server.isRefusing = true
  await list.load()
  // Ten minutes on the fake clock leave room for any retry to show itself.
  await vi.advanceTimersByTimeAsync(600_000)
  expect([list.feed.state.value, list.server.requests]).toEqual(['refused', 1])
})

test('the last push of a subscription before is no news', async () => {
  const list = await openList(5)
  // This second subscription to the same item stays open while the list closes its own and
  // subscribes again.
  list.openSubscription({ funcid: 'subscribe_signal_by_market', data: ['XSHG_9'] }, () => {})
  await list.load()
  await list.push(6)
  // The new page is empty, so a 6 in the list could come only from the repeated last push.
  list.server.count = 0
  list.feed.restart()
  await vi.advanceTimersByTimeAsync(500)
  expect(list.all()).toEqual([])
})

test('loads at once, and waits for the last of changes that follow each other', async () => {
  const list = await openList(5)
  await list.load()
  expect(list.server.requests).toBe(1)
  // Restarts 200 ms apart fall within the 300 ms of settling, so each one cancels the timers of
  // the one before.
  for (let change = 0; change < 5; change++) {
    list.feed.restart()
    await vi.advanceTimersByTimeAsync(200)
  }
  expect(list.server.requests).toBe(1)
  // Now 400 ms have passed since the last restart: 300 to settle and 100 of head start.
  await vi.advanceTimersByTimeAsync(200)
  expect([list.server.requests, list.all()]).toEqual([2, range(1, 5)])
})

test('a new day of its first market and the network’s return load it anew', async () => {
  const list = await openList(5)
  await list.load()
  const requestsAfter = async (change: () => unknown) => {
    change()
    // Longer than the 400 ms that a restart may take before it asks for a page.
    await vi.advanceTimersByTimeAsync(500)
    return list.server.requests
  }
  // Another market's new day leaves the count at 1, as the list watches XSHG.
  expect(await requestsAfter(() => zuf.channel.publish('quote/marketReset', ['XBHS']))).toBe(1)
  expect(await requestsAfter(() => zuf.channel.publish('quote/marketReset', ['XSHG']))).toBe(2)
  // Going offline aborts the load and asks for nothing; coming back makes the third request.
  expect(await requestsAfter(() => (list.store.networkStatus = 'OFFLINE'))).toBe(2)
  expect(await requestsAfter(() => (list.store.networkStatus = 'ONLINE'))).toBe(3)
})

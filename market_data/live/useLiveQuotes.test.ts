// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { computed, effectScope, ref, type EffectScope } from 'vue'
import type { SnapshotRecord } from '@/contract/security'
import { connected, FakeSocket, nextFrame, openPage, quoteServer, type Page } from './testSupport'
import type { LiveQuotesOptions } from './useLiveQuotes'

/**
 * Tests that need a different `whySilent` assign a new page here, and `openView` reads the
 * variable when it is called, so the page has to be replaced before a view is opened.
 */
let page: Page
let scope: EffectScope

beforeEach(async () => {
  // Fake timers come before the page and its connection, so that what these schedule runs on the
  // clock that the tests advance.
  vi.useFakeTimers()
  page = await openPage()
  page.initWebsocket({ wsServer: [quoteServer('ws://general')] })
  // `useLiveQuotes` registers its clean-up with `onScopeDispose` and starts watchers, so without a
  // component it needs a scope that can be stopped.
  scope = effectScope()
})
afterEach(() => {
  scope.stop()
  page.initWebsocket({ wsServer: [] })
  vi.useRealTimers()
})

/**
 * The two codes lie in different markets, so a reset of XSHG concerns A and leaves B alone.
 */
const A = '600000.XSHG'
const B = '000001.XSHE'

/** A view of one security that can be hidden, and what its panel is told. */
function openView(options: LiveQuotesOptions<SnapshotRecord> = {}) {
  const code = ref(A)
  const isActive = ref(true)
  const pushes: unknown[][] = []
  const quotes = scope.run(() =>
    page.useLiveQuotes(() => code.value, {
      active: () => isActive.value,
      // Each delivery is kept as an array of its own: [[1, 2], [3]] means two calls, the first of
      // them with two records.
      onQuotes: (records) => pushes.push(records.map(({ last_px }) => last_px)),
      ...options,
    }),
  )!
  // The records lie in a plain Map. `get` also reads the delivery counter, and that is what makes
  // this value compute again after a push.
  const price = computed(() => quotes.get()?.last_px)
  return { code, isActive, pushes, quotes, price }
}

it('shows one security at a time, beginning from empty values', async () => {
  const { code, price, pushes } = openView()
  expect(price.value).toBeUndefined()
  const socket = await connected()
  socket.push({ [A]: 10 })
  // Deliveries are gathered by frame, so a push reaches the view only after the next one.
  await nextFrame()
  expect(price.value).toBe(10)

  code.value = B
  await nextFrame()
  expect(price.value).toBeUndefined()
  // The server still sends A, because it is told of the release a second later. The subscriber was
  // withdrawn at once, so 11 must not show up under B.
  socket.push({ [A]: 11 })
  socket.push({ [B]: 20 })
  await nextFrame()
  expect([price.value, pushes]).toEqual([20, [[10], [20]]])
  await vi.advanceTimersByTimeAsync(1_000)
  expect(socket.asked()).toEqual(['+XSHG 600000', '+XSHE 000001', '-XSHG 600000'])
  code.value = A
  await nextFrame()
  // A's record was dropped when B was shown, and the second that has passed let the page forget
  // its entry too. Nothing is left to begin with.
  expect(price.value).toBeUndefined()
})

it('loads again at a break and at the close of the day, until the history has both', async () => {
  const load = vi.fn()
  openView({ load, reloadsAtClose: true })
  const socket = await connected()
  const loads = []
  // A restart needs a change into a resting state. TRADE brings the first load, BREAK and the
  // first ENDTR one more each, and the repeated ENDTR none, hence 1, 2, 3, 3.
  for (const status of ['TRADE', 'BREAK', 'ENDTR', 'ENDTR']) {
    const fields = ['hq_type_code', 'last_px', 'trade_status']
    socket.receive({ data: { snapshot: { fields, [A]: ['XSHG.ESA.M', 10, status] } } })
    // One second is shorter than the first repetition after 5 seconds, so the counts hold no
    // repeated load. The one planned after BREAK is dropped when ENDTR aborts its signal.
    await vi.advanceTimersByTimeAsync(1_000)
    loads.push(load.mock.calls.length)
  }
  expect(loads).toEqual([1, 2, 3, 3])
  await vi.advanceTimersByTimeAsync(300_000)
  // The restart at the close sets `due` to 2, so the load is repeated after 5 and after another 60
  // seconds: 3 + 2 = 5. The remaining time shows that it ends there.
  expect(load).toHaveBeenCalledTimes(5)
})

it.each([
  ['never reaches', Infinity, [1, 2, 3, 4, 4]],
  ['reaches at the second load, once more', 1, [1, 2, 3, 3, 3]],
])('loads a history again that %s to the quotes', async (_, times, expected) => {
  // The running call is already counted. With `times` 1, the first answer is "behind" and sets
  // `due` to 0 + 2; the second has caught up, but `catchUps` is 1, so a third load follows after
  // 60 seconds. With Infinity, `due` stays ahead until the three waits are used up, which makes
  // four loads.
  const load = vi.fn(async () => (load.mock.calls.length > times ? undefined : 'behind'))
  openView({ load })
  const socket = await connected()
  socket.push({ [A]: 10 })
  const loads = []
  for (const wait of [1_000, 5_000, 60_000, 300_000, 600_000]) {
    await vi.advanceTimersByTimeAsync(wait)
    loads.push(load.mock.calls.length)
  }
  expect(loads).toEqual(expected)
})

it('takes no deal from a record that is left over from an earlier day, and begins the day with its first one', async () => {
  const { mergeSummaries } = await import('../caches/marketTables')
  // The tables name 20261230 as the present day, so the records of 20261229 pushed below are left
  // over.
  mergeSummaries({ XSHG: { finance_mic: 'XSHG', market_date: 20261230, type_grp: {} } } as never)
  const load = vi.fn()
  const { pushes } = openView({ load, ofToday: true })
  const socket = await connected()
  const push = async (market_date: number, data_timestamp: number, last_px: number) => {
    const fields = ['hq_type_code', 'market_date', 'data_timestamp', 'last_px']
    const row = ['XSHG.ESA.M', market_date, data_timestamp, last_px]
    socket.receive({ data: { snapshot: { fields, [A]: row } } })
    // The pause gives every push a frame of its own, so none is merged with the next.
    await vi.advanceTimersByTimeAsync(100)
  }
  await push(20261229, 150_000_000, 10)
  await push(20261229, 150_000_000, 10)
  // The left-over record starts the load, but neither of its two pushes reaches `onQuotes`.
  expect([load.mock.calls.length, pushes]).toEqual([1, []])
  // What the new day is compared with is the last price of the one before.
  expect(load.mock.lastCall![0]).toMatchObject({ last_px: 10, business_final_px: 10 })
  // The first deal of the day restarts the view instead of being handed on. It reaches `onQuotes`
  // through the new subscription, after a second load that begins from it.
  await push(20261230, 100_000_000, 11)
  await push(20261230, 100_003_000, 12)
  expect(load.mock.lastCall![0]).toMatchObject({ market_date: 20261230, last_px: 11 })
  expect([load.mock.calls.length, pushes]).toEqual([2, [[11], [12]]])
  // Where the first offers are withdrawn, the last one of yesterday stands again.
  await push(20261229, 150_000_000, 10)
  await push(20261230, 100_009_000, 13)
  expect(pushes).toEqual([[11], [12], [13]])
  // The tables may tell of a day only after it was announced.
  load.mockClear()
  // The tables still say 20261230 here, so the later date in the record itself has to bring about
  // the new load, even with a price of 0.
  await push(20261231, 0, 0)
  expect(load).toHaveBeenCalledOnce()
})

// Neither the date in the tables nor that of the record decides alone. In the first case 210_003
// is taken although its date is the day before, because it follows 150_000; the 150_000 that comes
// again is not.
it.each([
  {
    of: 'a night that bears the date of the day before, and not the last one of that day again',
    known: 20261230,
    told: [150_000, 210_003, 150_000, 210_006].map((time) => [20261229, time]),
    taken: [[210_003], [210_006]],
  },
  {
    of: 'a day that the tables do not know yet, and not the last one of the day before',
    known: 20261229,
    told: [
      [20261230, 100_003],
      [20261229, 150_000],
      [20261230, 100_006],
    ],
    taken: [[100_003], [100_006]],
  },
])('takes the deals of $of', async ({ known, told, taken }) => {
  const { mergeSummaries } = await import('../caches/marketTables')
  mergeSummaries({ XSHG: { finance_mic: 'XSHG', market_date: known, type_grp: {} } } as never)
  const { pushes } = openView({ ofToday: true })
  const socket = await connected()
  for (const [market_date, time] of told) {
    const fields = ['hq_type_code', 'market_date', 'data_timestamp', 'last_px']
    // The time serves as the price too, so the recorded prices tell which records got through.
    const row = ['XSHG.ESA.M', market_date, time! * 1_000, time]
    socket.receive({ data: { snapshot: { fields, [A]: row } } })
    await vi.advanceTimersByTimeAsync(100)
  }
  expect(pushes).toEqual(taken)
})

it('loads without a quote where that says something, and no more once the view is hidden', async () => {
  const load = vi.fn()
  const { isActive } = openView({ load, patience: 2_000 })
  // The view has already begun and its patience is running. Hiding it aborts the signal, which
  // must keep the load from happening after 2 seconds.
  isActive.value = false
  await vi.advanceTimersByTimeAsync(5_000)
  expect(load).not.toHaveBeenCalled()

  isActive.value = true
  await vi.advanceTimersByTimeAsync(5_000)
  expect(load).toHaveBeenCalledExactlyOnceWith({}, expect.anything())
})

it('shows at once what another view knows already', async () => {
  openView()
  const socket = await connected()
  socket.push({ [A]: 10 })
  // There is no frame in between: a new view reads the last record of the page while it is being
  // set up.
  expect(openView().price.value).toBe(10)
})

it('rests while the view is hidden, and keeps what it showed', async () => {
  const { isActive, price, pushes } = openView()
  const socket = await connected()
  socket.push({ [A]: 10 })
  await nextFrame()
  isActive.value = false
  // A little more than the second after which the server is told, so the code is really given up
  // and not just taken over again.
  await vi.advanceTimersByTimeAsync(1_100)
  expect(socket.asked()).toEqual(['+XSHG 600000', '-XSHG 600000'])
  socket.push({ [A]: 11 })
  await nextFrame()
  isActive.value = true
  await nextFrame()
  // The 11 came while nobody wanted the code, so it was not kept. The view still has its own 10,
  // and asks the server anew.
  expect([price.value, pushes, socket.asked()]).toEqual([10, [[10]], ['+XSHG 600000']])
})

it('forgets what no server confirms soon after the view is back', async () => {
  const onForgotten = vi.fn()
  const { isActive, price, quotes } = openView({ onForgotten })
  const socket = await connected()
  // After 1,100 ms the page has forgotten the code, so its record is unconfirmed on return. After
  // another 1,900 ms, 100 of the 2,000 ms allowed for a confirmation are left.
  const comeBack = async () => {
    isActive.value = false
    await vi.advanceTimersByTimeAsync(1_100)
    isActive.value = true
    await vi.advanceTimersByTimeAsync(1_900)
  }
  socket.push({ [A]: 10 })
  await comeBack()
  // The same price confirms as well, since records are compared by identity and not by their
  // figures.
  socket.push({ [A]: 10 })
  await vi.advanceTimersByTimeAsync(2_000)
  expect([price.value, onForgotten.mock.calls]).toEqual([10, []])

  await comeBack()
  expect(price.value).toBe(10)
  // 1,900 + 200 ms exceed the limit of 2,000, and this time no push has come.
  await vi.advanceTimersByTimeAsync(200)
  expect([price.value, onForgotten.mock.calls]).toEqual([undefined, [[[A]]]])
  // How figures are counted has not changed meanwhile.
  expect(quotes.last()?.last_px).toBe(10)
  socket.push({ [A]: 11 })
  await nextFrame()
  expect(price.value).toBe(11)
})

it('keeps what a server that is seconds behind has confirmed after a lost connection', async () => {
  const onForgotten = vi.fn()
  // Having a `load` makes the view restart once the connection is back, and that restart begins
  // the wait for a confirmation.
  const { price } = openView({ onForgotten, load: () => {} })
  const push = (socket: FakeSocket, data_timestamp: number, last_px: number) => {
    const fields = ['hq_type_code', 'data_timestamp', 'last_px']
    const row = ['XSHG.ESA.M', data_timestamp, last_px]
    socket.receive({ data: { snapshot: { fields, [A]: row } } })
  }
  const first = await connected()
  push(first, 100_003_000, 11)
  await nextFrame()
  first.break()
  await vi.advanceTimersByTimeAsync(5_000)
  // This record is three seconds older than the one shown. It must not replace the 11, yet it
  // proves that the server still answers for the code.
  push(await connected(), 100_000_000, 10)
  await vi.advanceTimersByTimeAsync(3_000)
  expect([price.value, onForgotten.mock.calls]).toEqual([11, []])
})

it('gives its codes back once, with its scope', async () => {
  openView()
  const other = openView()
  const socket = await connected()
  scope.stop()
  // The watchers ended with the scope, so hiding the view afterwards must not release the code a
  // second time. Both views share one entry, hence a single message to the server.
  other.isActive.value = false
  await vi.advanceTimersByTimeAsync(2_000)
  expect(socket.asked()).toEqual(['+XSHG 600000', '-XSHG 600000'])
})

describe('loading', () => {
  /** A loader that a test lets finish. */
  function openChart() {
    const loads: { first: unknown; signal: AbortSignal; end: (error?: Error) => void }[] = []
    const view = openView({
      load: ({ last_px }, signal) =>
        new Promise<void>((resolve, reject) => {
          const end = (error?: Error) => (error ? reject(error) : resolve())
          loads.push({ first: last_px, signal, end })
        }),
    })
    return { ...view, loads }
  }

  it('begins with the first push, and holds all of them back until it is done', async () => {
    const { loads, pushes, price } = openChart()
    const socket = await connected()
    expect(loads).toEqual([])
    for (const last of [1, 2]) {
      socket.push({ [A]: last })
      await nextFrame()
    }
    // The price is already 2, because a record is stored before it is handed on; only `onQuotes`
    // has to wait for the load.
    expect([loads.map(({ first }) => first), price.value, pushes]).toEqual([[1], 2, []])
    loads[0]!.end()
    await nextFrame()
    socket.push({ [A]: 3 })
    await nextFrame()
    expect(pushes).toEqual([[1, 2], [3]])
  })

  it('forgets the answer for a former security', async () => {
    const { code, loads, pushes } = openChart()
    const socket = await connected()
    socket.push({ [A]: 1 })
    await nextFrame()
    code.value = B
    await nextFrame()
    expect(loads[0]!.signal.aborted).toBe(true)
    socket.push({ [B]: 20 })
    await nextFrame()
    // This late end belongs to A, whose signal is aborted. It must not let out the pushes of B,
    // whose own load is still open.
    loads[0]!.end()
    await nextFrame()
    expect(pushes).toEqual([])
    loads[1]!.end()
    await nextFrame()
    expect(pushes).toEqual([[20]])
  })

  it('is tried again after a failure, from the newest push', async () => {
    const { loads, pushes } = openChart()
    const socket = await connected()
    socket.push({ [A]: 1 })
    socket.push({ [A]: 2 })
    await nextFrame()
    loads[0]!.end(new Error('no history'))
    await vi.advanceTimersByTimeAsync(60_000)
    expect(loads[1]!.first).toBe(2)
    loads[1]!.end()
    await nextFrame()
    // The second load began from 2, which already stands for what came before, so the 1 that was
    // held back is not delivered any more.
    expect(pushes).toEqual([[2]])
  })

  it('is repeated after a lost connection, a market reset of the security, and on request', async () => {
    const { loads, quotes } = openChart()
    const socket = await connected()
    socket.push({ [A]: 1 })
    await nextFrame()
    socket.break()
    await vi.advanceTimersByTimeAsync(5_000)
    const second = await connected()
    second.push({ [A]: 2 })
    await nextFrame()
    expect(loads.map(({ first }) => first)).toEqual([1, 2])

    // The reset of XSHE does not concern the security and brings no load; that of XSHG brings the
    // one that begins with 3.
    for (const finance_mic of ['XSHE', 'XSHG']) {
      second.receive({ data: { server_info: { finance_mic } } })
      second.push({ [A]: 3 })
      await nextFrame()
      await nextFrame()
    }
    expect(loads.map(({ first }) => first)).toEqual([1, 2, 3])
    quotes.restart()
    await nextFrame()
    expect(loads).toHaveLength(4)
    // Every restart aborts the load before it, so of the four only the newest may still deliver,
    // though none was ever finished.
    expect(loads.filter(({ signal }) => !signal.aborted)).toHaveLength(1)
  })

  it('is repeated when any server was lost, also one that is not Shanghai', async () => {
    page.initWebsocket({
      wsServer: [quoteServer('ws://general'), quoteServer('ws://hk', ['XHKG-M'])],
    })
    const { code, loads } = openChart()
    code.value = '700.XHKG-M'
    for (const price of [500, 501]) {
      await vi.advanceTimersByTimeAsync(5_000)
      const socket = await connected()
      socket.push({ '700.XHKG-M': price }, 'XHKG-M.ES')
      await nextFrame()
      socket.break()
    }
    // The status stays ONLINE because the general server is still connected, so its watcher has
    // nothing to react to. The repeated load comes from the `onReturn` of the subscription.
    expect(page.store.networkStatus).toBe('ONLINE')
    expect(loads.map(({ first }) => first)).toEqual([500, 501])
  })
})

it('tells of a new market day only who shows the market', async () => {
  const onReset = vi.fn()
  const { code } = openView({ onReset })
  const socket = await connected()
  // No quote has been pushed, which `onReset` requires: with a record of the code at hand, the
  // view would not be told.
  socket.receive({ data: { server_info: { finance_mic: 'XSHG' } } })
  await nextFrame()
  code.value = B
  await nextFrame()
  socket.receive({ data: { server_info: { finance_mic: 'XSHG' } } })
  await nextFrame()
  expect(onReset.mock.calls).toEqual([[['XSHG']]])
  // Changing the code subscribes anew over the same connection and opens no second one.
  expect(FakeSocket.all).toHaveLength(1)
})

it('begins the day of an own index with that of Shanghai', async () => {
  const onReset = vi.fn()
  openView({ onReset }).code.value = '7.XUDQ-I'
  const socket = await connected()
  socket.receive({ data: { server_info: { finance_mic: 'XSHG' } } })
  await nextFrame()
  expect(onReset).toHaveBeenCalledOnce()
})

it('asks why no quote comes, and only then', async () => {
  const whySilent = vi.fn().mockResolvedValue('refused')
  page = await openPage({ whySilent })
  page.initWebsocket({ wsServer: [quoteServer('ws://general')] })
  const onSilent = vi.fn()
  const { code } = openView({ onSilent })
  const socket = await connected()
  // The quote arrives before the 1,500 ms after which silence is asked about.
  socket.push({ [A]: 10 })
  // One of its two lines can be shown.
  scope.run(() => page.useLiveQuotes(() => [A, B], { onSilent }))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(whySilent).not.toHaveBeenCalled()

  code.value = B
  await vi.advanceTimersByTimeAsync(60_000)
  // One question in a whole minute: it is asked once for each subscription and not repeated.
  expect(whySilent.mock.calls).toEqual([[[B]]])
  expect(onSilent.mock.calls).toEqual([['refused']])

  const { isRefused } = scope.run(() => page.useLiveQuotes(() => B, { asksForRights: true }))!
  await vi.advanceTimersByTimeAsync(2_000)
  expect(isRefused.value).toBe(true)
  // Any delivery takes the refusal back, without a restart.
  FakeSocket.all.at(-1)!.push({ [B]: 10 })
  await nextFrame()
  expect(isRefused.value).toBe(false)
})

it('tells that the servers are silent too, unless a quote has come by then', async () => {
  let fail = () => {}
  // The question stays open until the test calls `fail`, so a quote can arrive between asking and
  // the answer.
  const whySilent = () =>
    new Promise<never>((_, reject) => (fail = () => reject(new Error('No answer'))))
  page = await openPage({ whySilent })
  page.initWebsocket({ wsServer: [quoteServer('ws://general')] })
  const onSilent = vi.fn()
  const { code } = openView({ onSilent })
  const socket = await connected()
  await vi.advanceTimersByTimeAsync(2_000)
  fail()
  await nextFrame()
  expect(onSilent.mock.calls).toEqual([['failed']])

  code.value = B
  await vi.advanceTimersByTimeAsync(2_000)
  // The question about B is already under way. Silence is checked again after the answer, so this
  // quote keeps the failure from being reported.
  socket.push({ [B]: 20 })
  fail()
  await nextFrame()
  expect(onSilent).toHaveBeenCalledOnce()
})

it('takes no row for a quote that lacks its type', async () => {
  const { pushes } = openView()
  const socket = await connected()
  // The row has a price but no `hq_type_code`, so its 9 must not appear among the deliveries.
  socket.receive({ data: { snapshot: { fields: ['last_px'], [A]: [9] } } })
  socket.push({ [A]: 10 })
  await nextFrame()
  expect(pushes).toEqual([[10]])
})

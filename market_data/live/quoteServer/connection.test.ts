// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import {
  connected,
  FakeSocket,
  nextFrame,
  openPage,
  quoteServer,
  terminal,
  type Page,
} from '../testSupport'

let page: Page
const updateMarketData = vi.fn<(markets: string[]) => Promise<void>>()
const prices: unknown[] = []

// The clock is faked before the page opens, so that the timers of its connections are driven by
// the tests. The list of prices is emptied in place, because the subscriber below pushes into that
// same array.
beforeEach(async () => {
  vi.useFakeTimers()
  updateMarketData.mockReset().mockResolvedValue()
  prices.length = 0
  page = await openPage({ updateMarketData })
  page.initWebsocket({ wsServer: [quoteServer('ws://general')] })
  await page.subscribe({ data: ['600000.XSHG', '000001.XSHE'] }, ({ last_px }) =>
    prices.push(last_px),
  )
})
afterEach(() => {
  page.initWebsocket({ wsServer: [] })
  vi.useRealTimers()
})

/**
 * The form in which `asked()` tells requests: a plus for a subscription, then the market and its
 * code. Reading it also empties it, which is why some tests call it without looking at the result.
 */
const everything = ['+XSHG 600000', '+XSHE 000001']

/** A price that bears a time. */
async function tell(socket: FakeSocket, data_timestamp: number, last_px: number) {
  const fields = ['hq_type_code', 'data_timestamp', 'last_px']
  const snapshot = { fields, '600000.XSHG': ['XSHG.ESA.M', data_timestamp, last_px] }
  socket.receive({ funcid: '4001', data: { snapshot } })
  await nextFrame()
}

/**
 * Five seconds is the wait before the first new attempt, so a fresh socket exists by the time
 * `connected()` is awaited.
 */
async function lose(socket: FakeSocket) {
  socket.break()
  await vi.advanceTimersByTimeAsync(5_000)
  return connected()
}

it('shows the later word of a connection, whatever its time: a price may be withdrawn', async () => {
  const socket = await connected()
  // The numbers read as clock times: 10_00_05_000 is 10:00:05.000. The second price is four
  // seconds older and is shown all the same, because both come over one connection.
  await tell(socket, 10_00_05_000, 10)
  await tell(socket, 10_00_01_000, 9)
  expect(prices).toEqual([10, 9])
})

describe('a lost connection', () => {
  it('comes back with all codes, with the token of that moment', async () => {
    const first = await connected()
    first.asked()
    first.push({ '600000.XSHG': 1 })
    await nextFrame()
    // The token changes while the first connection still lives; the new address must contain it,
    // since the address is asked for at each attempt and not kept.
    terminal.token = 'second'
    first.break()
    expect(page.store.networkStatus).toBe('SUSPEND')
    await vi.advanceTimersByTimeAsync(5_000)
    const second = await connected()
    expect(second.url).toContain('tocken=second')
    expect(second.asked()).toEqual(everything)
    expect(page.store.networkStatus).toBe('ONLINE')

    // What the old socket still says is not heard.
    first.push({ '600000.XSHG': 1 })
    // Nor is what it has told before a part of what the new one tells.
    const snapshot = { fields: ['hq_type_code'], '600000.XSHG': ['XSHG.ESA.M'] }
    // This frame has no price. If the record of the lost connection were still merged in, the
    // subscriber would see 1 here instead of undefined.
    second.receive({ funcid: '4001', data: { snapshot } })
    await nextFrame()
    second.push({ '600000.XSHG': 2 })
    await nextFrame()
    expect(prices).toEqual([1, undefined, 2])
  })

  it('may lead to a server that is behind, which only confirms what is shown', async () => {
    const first = await connected()
    await tell(first, 10_00_05_000, 10)
    const second = await lose(first)
    // What is shown dates from 10:00:05. The word of 10:00:01 only brings the known 10 once more,
    // that of 10:00:04 brings nothing, and that of 10:00:07 is newer and shows 11.
    await tell(second, 10_00_01_000, 8)
    await tell(second, 10_00_04_000, 9)
    await tell(second, 10_00_07_000, 11)
    // It has caught up: from now on, its later word counts.
    await tell(second, 10_00_06_000, 12)
    // Waits out the ten seconds after which a held-back word would count: having caught up, the
    // server must have none left to show.
    await vi.advanceTimersByTimeAsync(10_000)
    expect(prices).toEqual([10, 10, 11, 12])
  })

  it('leads to a server whose last word counts after ten seconds, unless a new day has begun', async () => {
    const first = await connected()
    await tell(first, 10_00_05_000, 10)
    const second = await lose(first)
    await tell(second, 10_00_01_000, 8)
    await tell(second, 10_00_02_000, 9)
    // Nine seconds are not enough, the tenth lets the held-back word through. It is the last one,
    // 9, and not the 8 that came first.
    await vi.advanceTimersByTimeAsync(9_000)
    expect(prices).toEqual([10, 10])
    await vi.advanceTimersByTimeAsync(1_000)
    expect(prices).toEqual([10, 10, 9])

    const third = await lose(second)
    await tell(third, 10_00_00_000, 7)
    // The reset arrives while the 7 is held back. It belongs to the day before, so ten seconds
    // later the list still ends with the 9 that was confirmed.
    third.receive({ data: { server_info: { finance_mic: 'XSHG' } } })
    await vi.advanceTimersByTimeAsync(10_000)
    expect(prices).toEqual([10, 10, 9, 9])
  })

  it.each<[string, (second: FakeSocket) => void]>([
    ['is lost, too', (second) => second.break()],
    [
      'and the network are lost',
      (second) => {
        // The status has to change before the socket breaks: `lose` looks at it then, and when off
        // line it neither reports the loss nor plans another attempt.
        page.store.changeNetworkStatus('OFFLINE')
        second.break()
      },
    ],
    [
      'has given way to others',
      () => page.initWebsocket({ wsServer: [quoteServer('ws://other')] }),
    ],
  ])('leads to a server that says nothing any more once it %s', async (_, end) => {
    const first = await connected()
    await tell(first, 10_00_05_000, 10)
    const second = await lose(first)
    await tell(second, 10_00_01_000, 8)
    end(second)
    // Longer than the ten seconds of holding back, so the 8 would have appeared if the end of its
    // connection had not discarded it.
    await vi.advanceTimersByTimeAsync(15_000)
    expect(prices).toEqual([10, 10])
  })

  it('is tried three times soon, then less often', async () => {
    const attempts: number[] = []
    const start = Date.now()
    for (let i = 0; i < 5; i++) {
      const count = FakeSocket.all.length
      // No socket is greeted here, so no attempt counts as a success and the waits keep growing:
      // three of 5 seconds, then 15 seconds each.
      FakeSocket.all.at(-1)!.break()
      while (FakeSocket.all.length === count) await vi.advanceTimersByTimeAsync(1_000)
      attempts.push(Date.now() - start)
    }
    expect(attempts).toEqual([5_000, 10_000, 15_000, 30_000, 45_000])
  })

  it('waits for the network, and for the user no longer than until he looks', async () => {
    const first = await connected()
    page.store.changeNetworkStatus('OFFLINE')
    first.onclose?.({ code: 1001, reason: '', wasClean: true })
    // A minute is well beyond the longest wait seen above; still there is only the first socket,
    // as nothing is tried without a network.
    await vi.advanceTimersByTimeAsync(60_000)
    expect(FakeSocket.all).toHaveLength(1)

    page.store.changeNetworkStatus('ONLINE')
    window.dispatchEvent(new Event('online'))
    const second = await connected()
    expect(second.asked()).toEqual(everything)

    second.break()
    window.dispatchEvent(new Event('focus'))
    // Moves no time, but lets the awaited address arrive, after which the socket is made. The
    // third one is thus there at once, without the usual five seconds.
    await vi.advanceTimersByTimeAsync(0)
    expect(FakeSocket.all).toHaveLength(3)
  })
})

describe('a silent server', () => {
  it('is asked after half a minute, and left when it does not answer', async () => {
    const socket = await connected()
    socket.receive()
    socket.asked()
    // The check runs every 5 seconds and wants more than 30 seconds of silence, so at exactly 30
    // nothing is asked yet; the beat at 35 asks.
    await vi.advanceTimersByTimeAsync(30_000)
    expect(socket.asked()).toEqual([])
    await vi.advanceTimersByTimeAsync(5_000)
    expect(socket.asked()).toEqual(['+XSHG 000001'])
    socket.push({ '000001.XSHG': 3000 })
    await vi.advanceTimersByTimeAsync(35_000)
    expect([socket.isClosed, socket.asked()]).toEqual([false, ['+XSHG 000001']])
    // The second request went out at the end of the last step. After 15 seconds the limit is
    // reached but not exceeded, so the beat at 20 closes the socket.
    await vi.advanceTimersByTimeAsync(20_000)
    expect(socket.isClosed).toBe(true)
    expect(prices).toEqual([])
  })

  it('is asked at once when another server has not answered either', async () => {
    const { noteSilence } = await import('../../silence')
    const socket = await connected()
    socket.receive()
    socket.asked()
    noteSilence()
    noteSilence()
    // Two notes of silence make one request, for a server that owes an answer is not asked again.
    expect(socket.asked()).toEqual(['+XSHG 000001'])
    await vi.advanceTimersByTimeAsync(20_000)
    expect([socket.isClosed, page.store.networkStatus]).toEqual([true, 'SUSPEND'])
  })

  it('is left when it never speaks', async () => {
    // Opening counts as a question. The beat at 20 seconds gives the socket up, and the next one
    // follows 5 seconds later.
    await vi.advanceTimersByTimeAsync(25_000)
    expect(FakeSocket.all.map(({ isClosed }) => isClosed)).toEqual([true, false])
  })

  const oddFrames = ['null', '{}', '[]', 'busy', '{"head":{"session_prod_code":null}}']

  // Such a greeting brings no connection number, so the time of the unanswered question is put
  // back and the deadline still runs from the opening.
  it.each(oddFrames)('is left when it greets with %s', async (data) => {
    await vi.advanceTimersByTimeAsync(0)
    FakeSocket.all[0]!.onmessage!({ data })
    await vi.advanceTimersByTimeAsync(25_000)
    expect(FakeSocket.all.map(({ isClosed }) => isClosed)).toEqual([true, false])
    expect((await connected()).asked()).toEqual(everything)
  })

  // Here the connection is already greeted and the requests for its codes are due. A text that is
  // no frame does not settle them, or a server sending only noise would be kept for ever.
  it.each(oddFrames.slice(0, 4))('is left when it answers only %s', async (data) => {
    const socket = await connected()
    socket.onmessage!({ data })
    await vi.advanceTimersByTimeAsync(25_000)
    expect(socket.isClosed).toBe(true)
  })
})

it('hears each server on its own markets, and tells which are away', async () => {
  page.initWebsocket({
    wsServer: [quoteServer('ws://general'), quoteServer('ws://metals', ['XSGE'])],
  })
  await page.subscribe({ data: ['CU888.XSGE'] }, ({ last_px }) => prices.push(last_px))
  await vi.advanceTimersByTimeAsync(0)
  // The last match is taken because the setup has already opened a socket to the general server,
  // which the new list replaced.
  const [general, metals] = ['general', 'metals'].map((name) =>
    FakeSocket.all.findLast(({ url }) => url.includes(name))!,
  )
  for (const socket of [general!, metals!]) socket.receive()
  // The second one quotes the Shanghai index, which only keeps its connection alive.
  metals!.push({ '600000.XSHG': 1, 'CU888.XSGE': 70_000 })
  // Each server quotes both codes, one of them outside its markets. Only 10 and 70,000 may get
  // through; either 1 would show that a foreign quote was heard.
  general!.push({ '600000.XSHG': 10, 'CU888.XSGE': 1 })
  await nextFrame()
  expect(prices.toSorted()).toEqual([10, 70_000])

  metals!.break()
  // One server of two is enough to be on line, so the missing quotes need a flag of their own.
  expect([page.store.networkStatus, page.store.lacksQuotes]).toEqual(['ONLINE', true])
  await vi.advanceTimersByTimeAsync(5_000)
  await connected()
  expect(page.store.lacksQuotes).toBe(false)
})

it('lays a push over what was told before its view was left, if only for a moment', async () => {
  const socket = await connected()
  const code = '600519.XSHG'
  const records: object[] = []
  async function push(row: object) {
    const slots = await page.subscribe({ data: [code] }, (record) => records.push(record))
    await vi.advanceTimersByTimeAsync(0)
    socket.receive({ data: { snapshot: { fields: Object.keys(row), [code]: Object.values(row) } } })
    await nextFrame()
    // The view leaves at once, yet its record outlives it for a while: the second push still finds
    // `shares_per_hand`, the third, ten seconds later, does not.
    page.unSubscribe({ data: [{ code, subId: slots[code]! }], immediate: true })
  }
  const changed = { hq_type_code: 'XSHG.ESA.M', last_px: 1500 }
  await push({ ...changed, shares_per_hand: 100 })
  await push(changed)
  await vi.advanceTimersByTimeAsync(10_000)
  await push(changed)
  expect(records.map((record) => 'shares_per_hand' in record)).toEqual([true, true, false])
})

it('moves all codes to a new list of servers', async () => {
  const old = await connected()
  page.initWebsocket({
    wsServer: [quoteServer('ws://general'), quoteServer('ws://shenzhen', ['XSHE'])],
  })
  await vi.advanceTimersByTimeAsync(0)
  const [, general, shenzhen] = FakeSocket.all
  general!.receive()
  shenzhen!.receive()
  await vi.advanceTimersByTimeAsync(0)
  // The general server is asked for Shanghai alone, because Shenzhen now has a server of its own.
  expect([old.isClosed, general!.asked(), shenzhen!.asked()]).toEqual([
    true,
    ['+XSHG 600000'],
    ['+XSHE 000001'],
  ])
})

describe('a market reset', () => {
  const reset = (...markets: string[]) => ({
    data: { server_info: { finance_grp: { values: markets.map((market) => [market, 1]) } } },
  })

  it('asks for everything anew and forgets the old prices', async () => {
    const socket = await connected()
    socket.push({ '600000.XSHG': 10 })
    await nextFrame()
    socket.asked()
    socket.receive(reset('XSHG'))
    // Only one market was reset, but the codes of both are asked for again.
    expect(socket.asked()).toEqual(everything)
    const late: unknown[] = []
    await page.subscribe({ data: ['600000.XSHG'] }, (record) => late.push(record))
    // A late subscriber would be handed the old price of 10 if it were still kept.
    expect(late).toEqual([])
  })

  it('lets a push of another market lie over what was told before it', async () => {
    const socket = await connected()
    const records: object[] = []
    const data = ['600000.XSHG', '000001.XSHE']
    await page.subscribe({ data }, (record) => records.push(record))
    const push = (fields: string[], ...row: unknown[]) =>
      socket.receive({
        data: { snapshot: { fields, ...Object.fromEntries(data.map((key) => [key, row])) } },
      })
    push(['hq_type_code', 'last_px', 'open_px'], 'ESA.M', 10, 9)
    await nextFrame()
    socket.receive(reset('XSHG'))
    push(['hq_type_code', 'last_px'], 'ESA.M', 11)
    await nextFrame()
    // The first push gave two records, one for each code, which are skipped. Of the next two, the
    // Shanghai one has lost its `open_px`, while the Shenzhen one keeps the 9.
    const [, , ofNewDay, ofOtherMarket] = records
    expect(ofNewDay).not.toHaveProperty('open_px')
    expect(ofOtherMarket).toMatchObject({ last_px: 11, open_px: 9 })
  })

  it('is told to the views for every market, also when the tables cannot be read', async () => {
    const socket = await connected()
    updateMarketData.mockRejectedValueOnce(new Error('no tables'))
    socket.receive(reset('XSHG', 'XSHE'))
    // A reset may also come in this second form, which names a single market.
    socket.receive({ data: { sectype_server_info: { finance_mic: 'BONDCFES' } } })
    await vi.advanceTimersByTimeAsync(10)
    expect(updateMarketData.mock.calls).toEqual([[['XSHG', 'XSHE']], [['BONDCFES']]])
    // The first update was rejected, and its two markets are told nevertheless; sorting leaves the
    // order of telling open.
    expect(terminal.resets.flat().sort()).toEqual(['BONDCFES', 'XSHE', 'XSHG'])
  })
})

// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { SnapshotRecord } from '@/contract/security'
import {
  CONNECTION_CODE,
  connected,
  FakeSocket,
  nextFrame,
  openPage,
  quoteServer,
  type Page,
} from './testSupport'

let page: Page
const updateMarketData = vi.fn<(markets: string[]) => Promise<void>>()

// Fake timers come first, so that whatever the page schedules while it opens already runs on the
// test's clock.
beforeEach(async () => {
  vi.useFakeTimers()
  updateMarketData.mockReset().mockResolvedValue()
  page = await openPage({ updateMarketData })
  page.initWebsocket({ wsServer: [quoteServer('ws://general')] })
})
afterEach(() => {
  // Taking an empty list of servers closes the clients of this test's page.
  page.initWebsocket({ wsServer: [] })
  vi.useRealTimers()
})

/** Subscribes codes and writes down the prices that come. */
async function follow(...data: string[]) {
  const prices: unknown[] = []
  // `subscribe` delivers known records before it resolves, so `prices` may already be filled when
  // `follow` returns.
  const slots = await page.subscribe({ data }, ({ last_px }) => prices.push(last_px))
  const refs = Object.entries(slots).map(([code, subId]) => ({ code, subId }))
  return {
    prices,
    slots,
    leave: (immediate = false) => page.unSubscribe({ data: refs, immediate }),
  }
}

describe('codes', () => {
  it('are asked for in one frame a market, once the server has spoken', async () => {
    const [first, second] = await Promise.all([
      follow('600000.SS', '000001.XSHE'),
      follow('600519.XSHG'),
    ])
    // Lets the sign-in data arrive and the socket open, without a greeting from the server.
    await vi.advanceTimersByTimeAsync(0)
    expect(FakeSocket.all.map(({ url }) => url)).toEqual([
      'ws://general?auth_id=u1&tocken=first&app_key=key',
    ])
    expect(FakeSocket.all[0]!.sent).toEqual([])

    const socket = await connected()
    // The code has 19 digits, so it survives only if the page never reads it as a number.
    expect(socket.sent[0]!.head.session_prod_code).toBe(CONNECTION_CODE)
    // `600000.SS` is filed under XSHG and so shares a frame with 600519, which another subscriber
    // wants. `asked` also empties the list, so the next look shows new requests only.
    expect(socket.asked()).toEqual(['+XSHG 600000,600519', '+XSHE 000001'])

    socket.push({ '600000.XSHG': 10.5, '600519.XSHG': 1500 })
    await nextFrame()
    expect([first.prices, second.prices]).toEqual([[10.5], [1500]])

    await Promise.all([follow('600036.XSHG'), follow('601398.XSHG')])
    expect(socket.asked()).toEqual(['+XSHG 600036,601398'])
  })

  it('cost nothing for a second subscriber, who gets the last price at once', async () => {
    await follow('600000.XSHG')
    const socket = await connected()
    socket.asked()
    socket.push({ '600000.XSHG': 10.5 })
    const second = await follow('600000.XSHG')
    expect(second.prices).toEqual([10.5])
    await nextFrame()
    // Still one price: what was handed over on subscribing does not come again with the frame.
    expect([second.prices, socket.asked()]).toEqual([[10.5], []])
  })

  it('are given back a second after the last one who wants them', async () => {
    const first = await follow('600000.XSHG')
    const socket = await connected()
    socket.asked()
    first.leave()
    await vi.advanceTimersByTimeAsync(900)
    const second = await follow('600000.XSHG')
    second.leave()
    await vi.advanceTimersByTimeAsync(900)
    // This is 1800 ms after the first leave. Its timer ran out at 1000 ms but gave nothing back,
    // because the code had been wanted again at 900 ms. The second leave, also at 900 ms, is due
    // at 1900 ms, which the next 200 ms pass.
    expect(socket.asked()).toEqual([])
    await vi.advanceTimersByTimeAsync(200)
    expect(socket.asked()).toEqual(['-XSHG 600000'])

    // A number is never used again: whoever leaves twice takes nothing from those who came later.
    const third = await follow('600000.XSHG')
    first.leave(true)
    socket.push({ '600000.XSHG': 11 })
    await nextFrame()
    expect([socket.asked(), third.prices]).toEqual([['+XSHG 600000'], [11]])

    // What is on its way to somebody who leaves does not arrive.
    socket.push({ '600000.XSHG': 12 })
    third.leave(true)
    await nextFrame()
    expect([socket.asked(), third.prices]).toEqual([['-XSHG 600000'], [11]])
  })

  it('reach a subscriber as one delivery a frame, in order, and not after it has left', async () => {
    const deliveries: unknown[] = []
    const receive = (records: object[]) =>
      deliveries.push((records as SnapshotRecord[]).map(({ last_px }) => last_px))
    const subscription = page.openSubscription({ data: ['600000.XSHG', '600519.XSHG'] }, receive)
    const socket = await connected()
    for (const price of [1, 2, 3]) socket.push({ '600000.XSHG': price, '600519.XSHG': price * 10 })
    await nextFrame()
    // Three pushes of two securities within one frame make a single call with six records: earlier
    // prices are kept, not replaced by the latest.
    expect(deliveries).toEqual([[1, 10, 2, 20, 3, 30]])

    // The price is already waiting for the next frame when the subscription closes, and closing
    // must drop it.
    socket.push({ '600000.XSHG': 4 })
    subscription.close()
    await nextFrame()
    expect(deliveries).toHaveLength(1)
  })
})

// @vitest-environment happy-dom
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, type EffectScope } from 'vue'

vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { logger: { log: () => undefined } } }) }))
const { useCommonStore } = await import('@/app_shell/store/common')
const { useReconnectingSocket } = await import('./reconnectingSocket')

const sockets: FakeSocket[] = []

/**
 * Opens no connection and fires nothing by itself: a test calls the handlers to play the server.
 * close() only sets a flag, and sockets lists the attempts in their order.
 */
class FakeSocket {
  onopen?: () => void
  onclose?: (event: object) => void
  onerror?: (event: object) => void
  onmessage?: (event: { data: string }) => void
  sent: string[] = []
  isClosed = false

  constructor(readonly url: string) {
    sockets.push(this)
  }
  send(text: string) {
    this.sent.push(text)
  }
  close() {
    this.isClosed = true
  }
}

/**
 * address reads token anew at each attempt, so the URL of a socket shows whether it was opened
 * before or after a renewal.
 */
const renew = vi.fn(async () => {
  token = 'new'
})
let token: string
let scope: EffectScope
const second = (count = 1) => vi.advanceTimersByTimeAsync(count * 1_000)

beforeEach(async () => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', FakeSocket)
  setActivePinia(createPinia())
  sockets.length = 0
  renew.mockClear()
  token = 'old'
  scope = effectScope()
  scope.run(() =>
    useReconnectingSocket({
      name: 'test',
      address: async () => ({ service: 'ws://service/', credentials: token }),
      heartbeat: 'HeartBeat',
      onMessage: () => {},
      renew,
    }),
  )
  // The address is awaited before a socket is created; advancing by nothing lets that promise
  // settle.
  await second(0)
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('leaves a line that is dead, and keeps one that answers', async () => {
  const [first] = sockets
  first!.onopen!()
  await second(20)
  expect(first!.sent).toEqual(['HeartBeat', 'HeartBeat'])
  first!.onmessage!({ data: 'HeartBeat' })
  // The answer restarted the count. Questions go out after 10, 20 and 30 s; at 40 s the 30 s for
  // an answer are over, the line is dropped, and a second later the next socket opens.
  await second(30)
  expect(sockets).toHaveLength(1)
  await second(20)
  expect([sockets.length, first!.isClosed]).toEqual([2, true])
})

it('renews credentials that were turned down, once for each service that is down', async () => {
  sockets[0]!.onclose!({})
  await second()
  expect(sockets.map(({ url }) => url)).toEqual(['ws://service/old', 'ws://service/new'])
  // The first loss came before any opening, so the credentials were renewed. This one does too,
  // but no connection was accepted since, so the service is tried again without a second renewal.
  sockets[1]!.onclose!({})
  await second()
  expect([sockets.length, renew.mock.calls.length]).toEqual([3, 1])
})

it('waits for the network, whatever becomes of the quotes', async () => {
  const store = useCommonStore()
  sockets[0]!.onopen!()
  // Only the change to or from OFFLINE is watched, so the socket stays open here.
  store.changeNetworkStatus('SUSPEND')
  await second(2)
  expect(sockets[0]!.isClosed).toBe(false)
  store.changeNetworkStatus('OFFLINE')
  // Far longer than the usual second before a retry: offline, none is scheduled.
  await second(5)
  expect([sockets.length, sockets[0]!.isClosed]).toEqual([1, true])
  store.changeNetworkStatus('ONLINE')
  await nextTick()
  await second(0)
  expect(sockets.map(({ url }) => url)).toEqual(['ws://service/old', 'ws://service/new'])
})

it('waits longer after each loss, and no longer once the network is back', async () => {
  // The socket begun in beforeEach has other options. It is stopped and the list emptied, so that
  // sockets[0] is the one begun here.
  scope.stop()
  sockets.length = 0
  scope = effectScope()
  scope.run(() =>
    useReconnectingSocket({
      name: 'test',
      address: async () => ({ service: 'ws://service/', credentials: '' }),
      heartbeat: 'Ping',
      beat: 5_000,
      answerTime: 5_000,
      delay: (losses) => 1_000 * 2 ** losses,
      onMessage: () => {},
    }),
  )
  /** Seconds until the next attempt. */
  async function waited() {
    // Date.now() runs on the fake clock, so the steps of one second add up to whole seconds.
    const [count, start] = [sockets.length, Date.now()]
    while (sockets.length === count) await second()
    return (Date.now() - start) / 1_000
  }
  // One failure brings both events but must count as one loss, or the waits would double twice.
  function refuse() {
    const socket = sockets.at(-1)!
    socket.onerror?.({})
    socket.onclose?.({})
    return waited()
  }

  await second(0)
  sockets[0]!.onopen!()
  // A ping after 5 s, the loss at 10 s as nothing answered, then 2 s of delay for the first loss:
  // 12.
  expect([await waited(), sockets[0]!.sent]).toEqual([12, ['Ping']])
  expect([await refuse(), await refuse()]).toEqual([4, 8])
  for (const status of ['OFFLINE', 'ONLINE'] as const) {
    useCommonStore().changeNetworkStatus(status)
    await second(0)
  }
  // The length is read before refuse() adds a socket. Going offline and back has set the losses to
  // 0, so the next one waits 2 s, not 16.
  expect([sockets.length, await refuse()]).toEqual([5, 2])
})

/** A page on a terminal and quote servers that do only what a test says. */
import { createPinia, setActivePinia } from 'pinia'
import { vi } from 'vitest'
import type { QuoteServer } from '@/contract/servers'
import type { LiveRequests } from './requests'

/** 19 digits: more than a number keeps. */
export const CONNECTION_CODE = '9007199254740993123'

interface Request {
  funcid: number | string
  head: { user_key: string; session_prod_code: string }
  body: { sub_type: 1 | 2; prod_grp?: { data: [market: string, code: string][] } }
}

export class FakeSocket {
  static all: FakeSocket[] = []

  onopen?: () => void
  onerror?: () => void
  onclose?: (event: object) => void
  onmessage?: (event: { data: string }) => void
  sent: Request[] = []
  isClosed = false

  constructor(readonly url: string) {
    FakeSocket.all.push(this)
  }

  send(text: string) {
    this.sent.push((JSON.parse(text) as { req: Request }).req)
  }

  close() {
    this.isClosed = true
  }

  /** Hands the page a frame; one without data is the greeting, or an answer. */
  receive(frame: object = {}) {
    const text = JSON.stringify({ ...frame, head: 'head' })
    const head = `{"session_prod_code":${CONNECTION_CODE}}`
    this.onmessage?.({ data: text.replace('"head":"head"', `"head":${head}`) })
  }

  /** Prices by key text. */
  push(prices: Record<string, number>, type = 'XSHG.ESA.M') {
    const rows = Object.entries(prices).map(([key, price]) => [key, [type, price]])
    const snapshot = { fields: ['hq_type_code', 'last_px'], ...Object.fromEntries(rows) }
    this.receive({ funcid: '4001', data: { snapshot } })
  }

  break() {
    this.onerror?.()
    this.onclose?.({ code: 1006, reason: '', wasClean: false })
  }

  /** The snapshot requests since the last look: "+XSHG 600000,600519". */
  asked() {
    return this.sent.splice(0).map(({ body: { sub_type, prod_grp } }) => {
      const codes = prod_grp!.data.map(([, code]) => code)
      return `${sub_type === 1 ? '+' : '-'}${prod_grp!.data[0]![0]} ${codes.join()}`
    })
  }
}

/** What the sign-in data say, and what the page's channel has carried. */
export const terminal = { token: 'first', resets: [] as string[][] }

function createChannel() {
  const handlers: (((markets: string[]) => void) | undefined)[] = []
  return {
    subscribe: (_: string, handler: (markets: string[]) => void) => handlers.push(handler) - 1,
    unSubscribe: (_: string, slot: number) => (handlers[slot] = undefined),
    publish(_: string, markets: string[]) {
      terminal.resets.push(markets)
      for (const handler of handlers) handler?.(markets)
    },
  }
}

export const quoteServer = (ws: string, markets: string[] = [], functions: number[] = []) =>
  ({
    ip: '',
    ws,
    app_key: 'key',
    markets: markets.map((mic) => ({ mic })),
    funcIds: functions.map((value) => ({ value: String(value) })),
  }) satisfies QuoteServer

/** Every test has a page of its own, with its own subscriptions. */
export async function openPage(requests: Partial<LiveRequests> = {}) {
  vi.resetModules()
  FakeSocket.all = []
  Object.assign(terminal, { token: 'first', resets: [] })
  const userInfo = async () =>
    JSON.stringify({ refresh_token: terminal.token, userInfo: { userId: 'u1' } })
  const api = { user: { userInfo }, logger: { log: () => Promise.resolve() } }
  vi.stubGlobal('zuf', fakeZuf({ channel: createChannel(), api }))
  vi.stubGlobal('WebSocket', FakeSocket)
  setActivePinia(createPinia())

  const live = await import('./index')
  live.provideLiveRequests({
    getReal: () => Promise.resolve({}),
    updateMarketData: () => Promise.resolve(),
    findNewDays: () => Promise.resolve({ begun: [], silent: [] }),
    cacheHqTypeCode: () => {},
    ...requests,
  } as LiveRequests)
  const { openSubscription } = await import('./subscriptions')
  const { useLiveQuotes } = await import('./useLiveQuotes')
  const { useCommonStore } = await import('@/app_shell/store/common')
  return { ...live, openSubscription, useLiveQuotes, store: useCommonStore() }
}

export type Page = Awaited<ReturnType<typeof openPage>>

/** Lets promises settle and a frame pass. */
export const nextFrame = () => vi.advanceTimersByTimeAsync(20)

/** The newest socket, once its server has spoken. */
export async function connected(): Promise<FakeSocket> {
  await vi.advanceTimersByTimeAsync(0)
  const socket = FakeSocket.all.at(-1)!
  socket.receive()
  await vi.advanceTimersByTimeAsync(0)
  return socket
}

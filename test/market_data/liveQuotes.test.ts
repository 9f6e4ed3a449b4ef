/*
 * Starts a back end, signs a plain client in to it and feeds the live quote module through that
 * client instead of a page. Snapshot requests go through `client.quote`, while pushed records
 * arrive over the module's own WebSockets. The single test is one long sequence over the same
 * fifty codes: subscribe, lose the connections, hear a reset, unsubscribe. Between steps it
 * empties the set of changed codes, so each wait counts only what has come since.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import { startBackend, type Backend } from '@/backend'
import { TerminalClient } from '@/backend/testing/client'
import type { SnapshotRecord } from '@/contract/security'
import type { FieldsTable } from '@/contract/server'
import type { LiveRequests } from '@/market_data/live'
import '../support/fakeZuf'

let backend: Backend
let client: TerminalClient
let live: typeof import('@/market_data/live')
const resets: string[][] = []

/** The page's surroundings; the sockets and the server are real. */
beforeAll(async () => {
  backend = await startBackend({
    clock: '10:30',
    date: 20261223,
    seed: 7,
    securities: 600,
    speed: 10,
  })
  client = new TerminalClient(backend.url)
  await client.signIn(backend.accounts[0]!.loginName, backend.accounts[0]!.password)

  // `client.login` is read on each call, so after the second `signIn` in the test this answers
  // with the login the client holds by then.
  const user = { userInfo: () => Promise.resolve(JSON.stringify(client.login)) }
  const channel = { publish: (_: string, markets: string[]) => resets.push(markets) }
  vi.stubGlobal('zuf', fakeZuf({ channel, api: { user, logger: { log: () => {} } } }))
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('WebSocket', WebSocket)
  setActivePinia(createPinia())

  // Loaded here because a static import would evaluate the module before the globals above are
  // stubbed and Pinia is active.
  live = await import('@/market_data/live')
  live.provideLiveRequests({
    async getReal(parameters) {
      const reply = await client.quote<{ data: { snapshot: FieldsTable } }>(
        '/quote/v1/real',
        parameters,
      )
      return live.parseSnapshot(reply.data.snapshot)
    },
    updateMarketData: () => Promise.resolve(),
    cacheHqTypeCode: () => {},
  } as Partial<LiveRequests> as LiveRequests)
  const servers = client.servers.serverlist.find(({ name }) => name === 'quote_mac2')
  live.initWebsocket({ wsServer: servers!.value2! })
})

afterAll(async () => {
  live.initWebsocket({ wsServer: [] })
  await backend.close()
})

/** The codes of some markets, as boards get them. */
async function codesOf(marketCodes: string, count: number) {
  const { data } = await client.quote<{ data: { sort: FieldsTable } }>('/quote/v1/sort', {
    en_hq_type_code: marketCodes,
    sort_field_name: 'business_balance',
    sort_type: 1,
    data_count: count,
    fields: 'prod_code',
  })
  // The reply is keyed by code, with one extra entry, `fields`, beside the codes.
  return Object.keys(data.sort).filter((key) => key !== 'fields')
}

it('keeps fifty codes of several markets and servers alive through losses and resets', async () => {
  const codes = [
    ...(await codesOf('XSHG.ESA.M', 20)),
    ...(await codesOf('XSHE.ESA.M', 15)),
    ...(await codesOf('XHKG-M.ES', 10)),
    ...(await codesOf('XSGE.FC.METAL', 5)),
  ]
  expect(codes).toHaveLength(50)
  const latest = new Map<string, SnapshotRecord>()
  const changed = new Set<string>()
  const slots = await live.subscribe({ data: codes }, (record) => {
    const key = record.prod_code_all as string
    // A record counts only if its timestamp differs from the last one seen for its code. As
    // `latest` is never emptied, a repeat of an old record after a reconnect does not pass for a
    // live quote.
    if (latest.get(key)?.data_timestamp !== record.data_timestamp) changed.add(key)
    latest.set(key, record)
  })
  // Compares the codes still missing with an empty list, so a timeout names the silent ones.
  const allTick = (patience = 15_000) =>
    vi.waitFor(() => expect(codes.filter((code) => !changed.has(code))).toEqual([]), patience)
  await allTick()
  expect(latest.get(codes.at(-1)!)).toMatchObject({ contract_unit: expect.anything() })

  // A renewed sign-in replaces the token that the first connections were opened with.
  await client.signIn(backend.accounts[0]!.loginName, backend.accounts[0]!.password)
  await client.quote('/control/drop')
  // What still comes of the old connections says nothing of the new ones.
  const { useCommonStore } = await import('@/app_shell/store/common')
  await vi.waitFor(() => expect(useCommonStore().networkStatus).toBe('SUSPEND'), 5_000)
  changed.clear()
  // The first attempt succeeds: a second would come after ten seconds.
  await vi.waitFor(() => expect(changed.size).toBeGreaterThan(0), 9_900)
  await allTick()

  // A reset that is announced while a connection is still on its way back is not heard.
  async function hearReset() {
    // Each attempt announces the reset again, since an earlier one may have gone unheard. `resets`
    // therefore gathers repeats, which `arrayContaining` allows.
    await client.quote('/control/reset', { markets: 'XSHG,XSHE' })
    expect(resets.flat()).toEqual(expect.arrayContaining(['XSHE', 'XSHG']))
  }
  await vi.waitFor(hearReset, { timeout: 15_000, interval: 500 })
  changed.clear()
  await allTick()

  live.unSubscribe({
    data: Object.entries(slots).map(([code, subId]) => ({ code, subId })),
    immediate: true,
  })
  // Records already under way get 200 ms to arrive; only then does the full second of silence
  // begin.
  await new Promise((resolve) => setTimeout(resolve, 200))
  changed.clear()
  await new Promise((resolve) => setTimeout(resolve, 1_000))
  expect(changed.size).toBe(0)
})

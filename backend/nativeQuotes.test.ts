/*
 * Runs real back ends and talks to them as native quote software would: over a WebSocket that logs
 * in with a key and secret and then subscribes, and over the file call that hands out code tables.
 * What arrives is compared with the ordinary quote and data calls of the same back end, so that
 * both ways must agree. One client is shared by the tests, and the back ends are closed together
 * at the end.
 */
import { once } from 'node:events'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import { SDK_PATH, type SdkLevel, SdkMessage } from '@/contract/nativeQuotes'
import type { FieldsTable } from '@/contract/server'
import type { CodeTableFileReply } from '@/contract/services/codeTable'
import { type Backend, startBackend } from './index'
import { TerminalClient } from './testing/client'

const backends: Backend[] = []
let client: TerminalClient

/**
 * Speed 0 keeps the market standing at 10:30, so a price that was pushed can be compared exactly
 * with one that is asked for later.
 */
async function start(signature?: string) {
  const backend = await startBackend({
    date: 20261223,
    clock: '10:30',
    speed: 0,
    securities: 200,
    signature,
  })
  // Noted before the sign-in, so that it is closed at the end even if signing in fails.
  backends.push(backend)
  const own = new TerminalClient(backend.url)
  await own.signIn(backend.accounts[0]!.loginName, backend.accounts[0]!.password)
  return own
}
beforeAll(async () => void (client = await start()))
afterAll(() => Promise.all(backends.map((backend) => backend.close())))

/**
 * Listens before the socket opens, so that no early message is lost, and sends the requests in the
 * order given. The array that it returns goes on filling afterwards.
 */
async function connect(...requests: object[]) {
  const socket = new WebSocket(client.site.replace('http', 'ws') + SDK_PATH)
  const messages: { func_id: number; prod_grp?: { bid_grp: SdkLevel[]; last_px: number }[] }[] = []
  socket.on('message', (text) => messages.push(JSON.parse(String(text)) as never))
  await once(socket, 'open')
  for (const request of requests) socket.send(JSON.stringify(request))
  return { socket, messages }
}

function login() {
  const { app_key, app_secret } = client.servers.serverlist.at(-1)!.value2![0]!
  return { func_id: SdkMessage.login, app_key, app_secret }
}
const subscription = {
  func_id: SdkMessage.subscribe,
  prod_grp: [{ prod_code: '519000', market_code: 'XSHG' }],
}

it("pushes the ordinary prices to who has the list's secret, and nothing to others", async () => {
  // One client subscribes without a login, the other logs in with a wrong secret. The proper
  // subscription that follows must not rescue either: the socket closes without a single message.
  for (const first of [subscription, { ...login(), app_secret: 'guess' }]) {
    const { socket, messages } = await connect(first, subscription)
    await once(socket, 'close')
    expect(messages).toEqual([])
  }

  const { messages } = await connect(login(), subscription)
  // Pushes come in their own time, so this looks again for up to ten seconds. Only the first three
  // are compared, since more may follow; the third carries the prices read below.
  await vi.waitFor(
    () => expect(messages.slice(0, 3).map(({ func_id }) => func_id)).toEqual([1001, 4001, 3001]),
    10_000,
  )
  const { data } = await client.quote<{ data: { snapshot: FieldsTable } }>('/quote/v1/real', {
    en_prod_code: '519000.XSHG',
    fields: 'last_px,bid_price1',
  })
  const { last_px, bid_grp } = messages[2]!.prod_grp![0]!
  expect([last_px, bid_grp[0]!.entrust_px]).toEqual(data.snapshot['519000.XSHG'])
})

/**
 * The dates stand in the order of the names: the first is for SecuSector, the second for Security,
 * and the tables are answered in that order too.
 */
const files = (asker: TerminalClient, FileDate: string[], headers = asker.signed()) =>
  asker.post<CodeTableFileReply>(
    `${asker.site}/file/get`,
    { FileName: ['SecuSector', 'Security'], FileDate },
    headers,
  )

it('takes a token without a signature only where it was started so, and never a wrong one', async () => {
  const lenient = await start('optional')
  const answers = [client, lenient].flatMap((asker) => {
    const { Authorization = '' } = asker.signed()
    // A token alone, a token with a wrong signature, and no headers at all. Only the first may
    // pass, and only on the back end started with "optional", hence the one true in fourth place.
    const tries = [{ Authorization }, { ...asker.signed(), Signature: '00' }, {}]
    return tries.map(async (headers) => (await files(asker, [], headers as never)).success === '1')
  })
  expect(await Promise.all(answers)).toEqual([false, false, false, true, false, false])
})

it("answers whole tables with the data browser's ids, then the last change of each security", async () => {
  const [, whole] = (await files(client, ['1970-01-01', '1970-01-01'])).data
  const query = { ApiName: 'JY.Share.SecuCategory.SingleMapping', HSCode: ['600519.XSHG'] }
  const id = Number((await client.query(query)).data.rows[0]!.innercode)
  expect(whole!.attributes.IsPatch).toBe('false')
  expect(whole!.rows.find(([secuid]) => secuid === id)).toContain('600519.XSHG')
  // No id comes twice: a set of the ids is as large as the table.
  expect(new Set(whole!.rows.map(([secuid]) => secuid)).size).toBe(whole!.rows.length)

  // Two changes to one security must come back as a single row, its last state. They alter the
  // shared back end, so a test added below would meet the changed market.
  await client.quote('/control/security', { action: 'rename', code: '600519.XSHG', name: '茅台' })
  await client.quote('/control/security', { action: 'remove', code: '600519.XSHG' })
  const { FileDate } = whole!.attributes
  const [links, changes] = (await files(client, [FileDate, FileDate])).data
  expect(links!.rows).toEqual([[id, [], expect.arrayContaining([1101001])]])
  expect(changes).toMatchObject({ attributes: { IsPatch: 'true' }, rows: [{ 0: id, 12: true }] })
})

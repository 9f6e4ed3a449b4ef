/*
 * Starts a real backend on a store in a temporary folder and talks to it through a terminal
 * client, so the answers checked have passed through signing in, signing and storage. The tests
 * share one backend, and the restart test replaces it midway over the same store. The account
 * tests trace what a sign-in gives and what ends it, while the market tests ask for the same day
 * or moment in several forms and require the numbers to agree.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { startBackend, type Backend } from '@/backend'
import { TerminalClient } from '@/backend/testing/client'

const password = 'Terminal-2026'
let folder: string
let backend: Backend

/**
 * Reads the folder when called, so the folder has to exist first. The second call, in the restart
 * test, opens the same store with the same date and seed.
 */
const start = () =>
  startBackend({
    clock: '10:30',
    date: 20261225,
    seed: 7,
    securities: 600,
    storage: join(folder, 'records.sqlite'),
  })

/**
 * Signs in with a new client each time, which ends the account's earlier sign-in here. The status
 * is not checked, so a failed sign-in shows only in the calls that follow.
 */
const signedIn = async (loginName = '13800000001') => {
  const client = new TerminalClient(backend.url)
  await client.signIn(loginName, password)
  return client
}

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'backend-'))
  backend = await start()
})

afterAll(async () => {
  // Closes whichever backend was started last, and before its folder goes, as the store lies in
  // there.
  await backend.close()
  await rm(folder, { recursive: true })
})

describe('signing in', () => {
  it('takes each account down its own road', async () => {
    const client = new TerminalClient(backend.url)
    expect((await client.signIn('13800000001', password)).status).toBe(200)
    // The first list must be empty, while the second may hold more than these three codes, in any
    // order.
    expect(client.login.authorities.functionCodes4ContentRights).toEqual([])
    expect(client.login.authorities.functionDatas.map((f) => f.functionCmd)).toEqual(
      expect.arrayContaining(['10100', '10101', '10200']),
    )
    expect((await client.signIn('13800000004', password)).status).toBe(50011)
    expect((await client.signIn('13800000001', 'wrong')).status).not.toBe(200)
  })

  it('asks for a new password once, and refuses the old one afterwards', async () => {
    const client = new TerminalClient(backend.url)
    expect((await client.signIn('13800000003', password)).status).toBe(50005)
    // The sign-in above was answered with 50005, not 200, yet the same client can send the change.
    // The new password is stored, so this account cannot be used with the common one afterwards.
    const change = {
      password: client.encrypt(password),
      newPassword: client.encrypt('Changed-2026'),
    }
    expect((await client.account('/passwordmod', change)).status).toBe(200)
    expect((await client.signIn('13800000003', password)).status).not.toBe(200)
    expect((await client.signIn('13800000003', 'Changed-2026')).status).toBe(200)
  })

  it('refuses a wrong signature and a sign-in that ended elsewhere', async () => {
    const first = await signedIn('13800000002')
    // Only the signature is replaced, by 64 zeros. The same call with its own signature passes two
    // lines on, so the 401 comes from the signature alone.
    const forged = { ...first.signed(), Signature: '00'.repeat(32) }
    const log = `${first.address('Login')}/myloginlog`
    expect(await first.post(log, {}, forged)).toMatchObject({ status: 401 })
    expect(await first.post(log, {}, first.signed())).toMatchObject({ status: 200 })

    // A second sign-in of the same account ends the first: its refresh token is answered with 430,
    // and even its correctly signed calls with 401.
    await signedIn('13800000002')
    const refresh = await first.account('/refreshtoken', {
      refreshToken: first.login.refresh_token,
    })
    expect(refresh.status).toBe(430)
    expect(await first.post(log, {}, first.signed())).toMatchObject({ status: 401 })
  })
})

describe('user records', () => {
  it('keep unsent fields and 19-digit ids, and survive a restart', async () => {
    let client = await signedIn()
    // The id is read as a string because 19 digits exceed what a JavaScript number holds exactly
    // (about 16 digits).
    const { data: id } = await client.record<string>({
      pid: '10003',
      type: 4,
      name: '组合',
      value: 'MQ==',
    })
    expect(id).toMatch(/^\d{19}$/)
    // Sends no value. The value from the creation must still be there when the record is read
    // after the restart.
    await client.record({ pid: '10003', type: 3, id, name: '改名' })

    await backend.close()
    backend = await start()
    client = await signedIn()
    const { data } = await client.record<{ items: unknown[] }>({ pid: '10003', type: 1 })
    // Expects exactly one record, so another test that leaves one under this pid for the same
    // account would break this.
    expect(data.items).toEqual([expect.objectContaining({ id, name: '改名', value: 'MQ==' })])
  })

  it('reads the unescaped form text that the menus send as JSON', async () => {
    const client = await signedIn()
    const user = client.login.userInfo.userId
    const body = `pid=271000&ucode=${user}&type=4&value=3,4,5&name=自定义置顶菜单历史-${user}`
    expect(await client.post(client.address('User'), body, client.signed())).toMatchObject({
      code: 200,
    })
    const { data } = await client.record<{ items: { value: string }[] }>({ pid: '271000', type: 1 })
    expect(data.items[0]?.value).toBe('3,4,5')
  })
})

type Table = { fields: string[] } & Record<string, unknown[][]>
type Single = { fields: string[] } & Record<string, unknown[]>

/**
 * Looks the position up in the fields that the answer names, since candle rows begin with a time
 * that was not asked for: open_px is first in barFields but stands at index 1 of a row. An unknown
 * name gives undefined in spite of the cast.
 */
const column = (table: { fields: string[] }, row: unknown[], name: string) =>
  row[table.fields.indexOf(name)] as number

describe('one market', () => {
  const share = '600519.XSHG'
  const future = 'CU888.XSGE'
  const barFields = 'open_px,high_px,low_px,close_px,business_amount,business_balance'

  const candles = async (client: TerminalClient, fields: object) => {
    const { data } = await client.quote<{ data: { candle: Table } }>('/quote/v1/kline', {
      fields: barFields,
      ...fields,
    })
    return data.candle
  }

  it.each([share, future])('tells the same past day of %s in every form', async (prod_code) => {
    const client = await signedIn()
    const [day] = (await candles(client, { prod_code, date: 20261223, data_count: 1 }))[prod_code]!
    expect(day![0]).toBe(20261223)

    const minutes = await candles(client, {
      prod_code,
      candle_period: 1,
      date: 20261223,
      min_time: 1500,
      data_count: 2000,
    })
    const { data: trend } = await client.quote<{ data: { trend: Table } }>('/quote/v1/trend', {
      prod_code,
      date: 20261223,
      fields: 'min_time,last_px,business_amount',
    })
    const rows = trend.trend[prod_code]!
    // A night session belongs to the next trading day, but keeps its own date and time.
    const from = rows[0]![0] as number
    // The 2000 bars may reach back before the day, so those up to the first trend row are cut off.
    // That row is the starting point and has no bar of its own: 241 trend rows would need 240
    // bars.
    const bars = minutes[prod_code]!.filter(([time]) => (time as number) > from)
    expect(bars).toHaveLength(rows.length - 1)

    const [, open, high, low, close, volume, turnover] = day as number[]
    const values = (name: string) => bars.map((bar) => column(minutes, bar, name))
    const sum = (numbers: number[]) => numbers.reduce((a, b) => a + b, 0)
    expect(values('open_px')[0]).toBe(open)
    expect(Math.max(...values('high_px'))).toBe(high)
    expect(Math.min(...values('low_px'))).toBe(low)
    expect(values('close_px').at(-1)).toBe(close)
    expect(sum(values('business_amount'))).toBe(volume)
    // Compared as a ratio, within 0.0000005 of 1, because adding many fractional amounts leaves
    // rounding differences.
    expect(sum(values('business_balance')) / turnover!).toBeCloseTo(1, 6)
    // Volume runs up through the trend, so its last row carries the whole day's, whereas each bar
    // has only its own.
    expect(rows.at(-1)!.slice(1)).toEqual([close, volume])

    const { data: ticks } = await client.quote<{ data: { tick: Table } }>('/quote/v1/tick', {
      prod_code,
      date: 20261223,
      data_count: -1,
    })
    const trades = ticks.tick[prod_code]!
    const prices = trades.map((row) => row[1] as number)
    expect([prices[0], Math.max(...prices), Math.min(...prices), prices.at(-1)]).toEqual([
      open,
      high,
      low,
      close,
    ])
    // The ticks add up to the day's volume only if the answer holds every trade, which the
    // data_count of -1 has to bring about.
    expect(sum(trades.map((row) => row[2] as number))).toBe(volume)
  })

  it('shows the present moment alike in board, chart and order book', async () => {
    const client = await signedIn()
    // With speed 0 the clock stands, so the requests below all see the same moment. The backend is
    // shared: a test added after this one would find the clock stopped here.
    await client.quote('/control/clock', { time: 20261225143007, speed: 0 })
    const { data } = await client.quote<{ data: { snapshot: Single } }>('/quote/v1/real', {
      en_prod_code: share,
      fields: 'last_px,high_px,business_amount,bid_price1,offer_price1,data_timestamp',
    })
    const [last, high, volume, bid, offer, time] = data.snapshot[share] as number[]
    const day = await candles(client, { prod_code: share, data_count: 1 })
    expect(column(day, day[share]![0]!, 'close_px')).toBe(last)
    expect(column(day, day[share]![0]!, 'high_px')).toBe(high)
    expect(column(day, day[share]![0]!, 'business_amount')).toBe(volume)
    const minute = await candles(client, { prod_code: share, candle_period: 2, data_count: 1 })
    // A bar bears the time of its end: at 14:30:07 the one in progress is stamped 14:35.
    expect(minute[share]![0]![0]).toBe(202612251435)
    expect(column(minute, minute[share]![0]!, 'close_px')).toBe(last)
    expect([bid, offer]).toContain(last)
    expect(bid).toBeLessThan(offer!)
    // The timestamp has the hour first and milliseconds last, so 143007000 / 100000 = 1430.07,
    // which is cut to 1430.
    expect(Math.floor(time! / 100_000)).toBe(1430)
  })
})

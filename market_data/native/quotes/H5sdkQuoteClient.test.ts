/*
 * Drives the quote client through a fake `node_h5sdk`, calling the handlers from its last
 * initialize by hand to play logins, pushes, errors and losses. Timers are faked, so the delays
 * before new attempts can be checked to the millisecond. Each test begins with a client that has
 * already initialized the SDK. The table at the end tests the rewriting of records by itself.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { SnapshotRecord } from '@/contract/security'
import { Subscriber } from '../../live/delivery'
import { createQuoteClient, type QuoteClient } from '../../live/quoteServer/quoteClient'
import { SNAPSHOTS } from '../../live/types'
import { lastRecord, want } from '../../live/wantedCodes'
import type { SdkOptions } from './h5sdk'
import { createH5sdkQuoteClient } from './H5sdkQuoteClient'
import { normaliseRecord } from './sdkRecords'

const day = vi.hoisted(() => ({ beginMarketDay: vi.fn(), catchUpOnMarketDays: async () => {} }))
vi.mock('../../live/marketReset', () => day)
vi.mock('../../live/requests', () => ({
  inBackground() {},
  liveRequests: () => ({ cacheHqTypeCode() {} }),
}))
vi.mock('@/app_shell/flags', async (original) => ({ ...(await original<object>()), isHQ: true }))
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { logger: { log() {}, loggerPath: '/logs' } } }),
}))

const sdk = {
  initialize: vi.fn<(options: SdkOptions) => void>(),
  subscribe: vi.fn(),
  unSubscribe: vi.fn(),
  unInitialize: vi.fn(),
}
/**
 * No port is given, so 443 follows from the scheme, and the path is left out of the SDK's address.
 */
const ws = 'wss://one.example/socket'
const server = { ip: '', markets: [], ws, app_key: 'k', app_secret: 's' }
const events = { onReady: vi.fn(), onLost: vi.fn() }
/**
 * Read anew at each call, since every new attempt passes its options again.
 */
const options = () => sdk.initialize.mock.lastCall![0]
const receive = (message: object) => options().OnReceived(JSON.stringify(message))
let client: QuoteClient

// Counts are cleared before the client is made, so its own initialize is call number one. The
// global must be in place by then too, because creating a client looks up the SDK and uses it at
// once.
beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  vi.stubGlobal('node_h5sdk', sdk)
  setActivePinia(createPinia())
  client = createH5sdkQuoteClient(server, events)
})
// Closing cancels an attempt still waiting, while the fake timers are in place.
afterEach(() => {
  client.close()
  vi.useRealTimers()
})

it('asks for snapshots alone, market by market', async () => {
  const onSent = vi.fn()
  client.want(SNAPSHOTS, ['600000.XSHG', '000001.XSHE'], onSent)
  client.want(SNAPSHOTS, ['600000.XSHG', '600519.XSHG'])
  client.want('subscribe_signal_by_market', ['XSHG_39'])
  await vi.advanceTimersByTimeAsync(0)
  // Wanted keys wait for the login, although the SDK is already initialized.
  expect(sdk.subscribe).not.toHaveBeenCalled()
  expect(sdk.initialize.mock.calls).toMatchObject([
    [{ addr: 'wss://one.example', port: 443, app_secret: 's', h5log_path: '/logs/h5sdk_log' }],
  ])

  options().OnSdkLogin()
  // 600000.XSHG was wanted twice and is asked for once, and each market has a call of its own. The
  // signals leave no trace here.
  expect(sdk.subscribe.mock.calls).toMatchObject([
    [[{ prod_code: '600000', market_code: 'XSHG' }, { prod_code: '600519' }]],
    [[{ prod_code: '000001', market_code: 'XSHE' }]],
  ])
  receive({ func_id: 4001 })
  client.release(SNAPSHOTS, ['600519.XSHG'])
  await vi.advanceTimersByTimeAsync(0)
  expect(onSent).toHaveBeenCalledOnce()
  expect(sdk.unSubscribe.mock.calls).toMatchObject([[[{ prod_code: '600519' }]]])
})

it('keeps the connection of the newest client, also where an older one was closed before it began', async () => {
  client.close()
  createQuoteClient(server, events).close()
  client = createQuoteClient(server, events)
  // The two calls are those of beforeEach and of the newest client; the one between was closed
  // before it reached the SDK. The single unInitialize is that of the first client, so the early
  // close did not end the newest connection.
  await vi.waitFor(() => expect(sdk.initialize).toHaveBeenCalledTimes(2))
  await vi.advanceTimersByTimeAsync(0)
  expect(sdk.unInitialize).toHaveBeenCalledOnce()
})

it('files a push under its key, and forgets it with the reset of any markets', async () => {
  want(SNAPSHOTS, '600000.XSHG', new Subscriber(() => {}))
  client.want(SNAPSHOTS, ['600000.XSHG'])
  options().OnSdkLogin()
  // The second push holds no record and the third no list. Neither may throw or replace the price
  // of the first.
  for (const prod_grp of [
    [{ prod_code: '600000', hq_type_code: 'XSHG.ESA.M', last_px: '9' }],
    [7],
    null,
  ])
    receive({ func_id: 3001, prod_grp })
  // The text '9' has become a number, and the order book that was not sent an empty text.
  expect(lastRecord(SNAPSHOTS, '600000.XSHG')).toMatchObject({ last_px: 9, bid_grp: '' })

  receive({ func_id: 1004, finance_grp: [{ finance_mic: 'XSHG' }, { finance_mic: 'XSHE' }] })
  expect(lastRecord(SNAPSHOTS, '600000.XSHG')).toBeUndefined()
  // One call follows the login and the other the reset, after which the securities are asked for
  // again.
  expect(sdk.subscribe).toHaveBeenCalledTimes(2)
  expect(day.beginMarketDay).toHaveBeenCalledWith(['XSHG', 'XSHE'])
})

it('shows the later word of a connection, and not what the next one is behind with', () => {
  want(SNAPSHOTS, '600000.XSHG', new Subscriber(() => {}))
  client.want(SNAPSHOTS, ['600000.XSHG'])
  const shown = (data_timestamp: number, last_px: number) => {
    const record = { prod_code: '600000', hq_type_code: 'XSHG.ESA.M', data_timestamp, last_px }
    receive({ func_id: 3001, prod_grp: [record] })
    return (lastRecord(SNAPSHOTS, '600000.XSHG') as SnapshotRecord).last_px
  }
  options().OnSdkLogin()
  // Within one connection the last to arrive wins, even with an earlier time: 9 replaces 10.
  expect([shown(10_00_05_000, 10), shown(10_00_01_000, 9)]).toEqual([10, 9])
  options().OnSdkLogin()
  // After a new login the record of 10:00:00 is behind the 10:00:01 already shown, so 9 stays.
  // That of 10:00:02 is ahead and shows 11.
  expect([shown(10_00_00_000, 8), shown(10_00_02_000, 11)]).toEqual([9, 11])
})

it('tries again whether or not it was logged in: three times soon, then slowly for good', async () => {
  for (const [attempt, delay] of [5_000, 5_000, 5_000, 15_000, 15_000].entries()) {
    // Attempts 1 and 3 log in first, hence two calls of onReady, and still the delay grows to 15
    // seconds.
    if (attempt % 2) options().OnSdkLogin()
    // An error and a close of the same loss together bring one new attempt, not two, and onLost is
    // called once.
    options().OnError()
    options().OnClose()
    await vi.advanceTimersByTimeAsync(delay - 1)
    expect(sdk.initialize).toHaveBeenCalledTimes(attempt + 1)
    await vi.advanceTimersByTimeAsync(1)
    // In the first round these are the initialize of beforeEach and the first new attempt, so two.
    expect(sdk.initialize).toHaveBeenCalledTimes(attempt + 2)
    expect(sdk.unInitialize).toHaveBeenCalledTimes(attempt + 1)
  }
  expect(events.onLost).toHaveBeenCalledTimes(5)
  expect(events.onReady).toHaveBeenCalledTimes(2)
})

/**
 * Has no yield, so levelsText puts 0 in fourth place: level(10.5, 300, 2) becomes 10.5,300,2,0.
 * The bond case adds one and ends in 2.1.
 */
const level = (entrust_px: number, total_entrust_amount: number, entrust_count: number) => ({
  entrust_px,
  total_entrust_amount,
  entrust_count,
})

it.each([
  [
    'XSHG.ESA.M',
    { bid_grp: [level(10.5, 300, 2), level(10.4, 100, 1)] },
    { bid_grp: '10.5,300,2,0,10.4,100,1,0', offer_grp: '' },
  ],
  [
    'XSHG.D',
    { offer_grp: [{ ...level(99, 1, 1), entrust_ytm: 2.1 }] },
    { offer_grp: '99,1,1,2.1' },
  ],
  [
    'XBHS.HY',
    { rise_first_grp: [{ prod_name: '甲' }, { prod_name: '乙' }] },
    { rise_grp: '甲,乙' },
  ],
  [
    'FXCFES.FSRX',
    { business_data_grp: [{ business_type: 2, last_px: 7 }] },
    { business_data_grp: { 2: { last_px: 7 } } },
  ],
  ['XSHE.ESA.M', { shares_per_hand: 100 }, { shares_per_hand: 100, prod_code_all: 'A.XSHE' }],
  ['XSGE.FC.METAL', { shares_per_hand: 5 }, { shares_per_hand: 1, future_shares_per_hand: 5 }],
])('normalises a record of %s', (hq_type_code, fields, expected) => {
  expect(normaliseRecord({ prod_code: 'A', hq_type_code, ...fields })).toMatchObject(expected)
})

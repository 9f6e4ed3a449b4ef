// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import type { LiveRequests } from './requests'
import {
  connected,
  FakeSocket,
  nextFrame,
  openPage,
  quoteServer,
  terminal,
  type Page,
} from './testSupport'
import type { SubscribeOptions, SubscriptionFunction } from './types'

let page: Page

async function open(requests: Partial<LiveRequests> = {}) {
  page = await openPage(requests)
  // Subscriptions can go to either of two servers. The numbers belong to the second one, and the
  // test of servers below relies on them to bring `subscribe_signal_by_market` there.
  page.initWebsocket({
    wsServer: [quoteServer('ws://general'), quoteServer('ws://signals', [], [12003, 4902, 91006])],
  })
}

beforeEach(() => vi.useFakeTimers())
afterEach(() => {
  // The servers are taken away while the clock is still a fake one, so that timers set on the way
  // out do not run on as real ones.
  page.initWebsocket({ wsServer: [] })
  vi.useRealTimers()
})

/**
 * The array is handed out at once and filled later, so a test may take it before any push and read
 * it after the next frame. `slots` has one entry for each code that is subscribed at a server; a
 * plain fund code gets none.
 */
const collect = async (options: SubscribeOptions) => {
  const records: object[] = []
  const slots = await page.subscribe<object>(options, (record) => records.push(record))
  return { records, slots }
}

describe('pushed functions', () => {
  // Code and market together make the `A.XSHG` that the cases below subscribe to.
  const row = { prod_code: 'A', hq_type_code: 'XSHG' }

  // Each case gives the function, its codes, the body that has to be sent, a push, and the records
  // that have to arrive. Some cases hold a rule of their own: the text '5' of a fund flow arrives
  // as the number 5, the signal of type 41 is dropped because only 39 and 40 were subscribed, and
  // two alerts of one code both arrive instead of the later one replacing the earlier.
  it.each<[SubscriptionFunction, string[], object, object, object[]]>([
    [
      'subscribe_fundflow',
      ['600000.XSHG'],
      { en_prod_code: ['600000.XSHG'], fields_level: 0, sub_type: 1 },
      {
        funcid: 'fundflow_order_snapshot',
        data: {
          fundflow_order_snapshot_grp: [
            { prod_code: '600000.XSHG', super_grp: { amount_in: '5', amount_out: 7 } },
          ],
        },
      },
      [{ prod_code: '600000.XSHG', super_grp: { amount_in: 5, amount_out: 7 } }],
    ],
    [
      'subscribe_signal_by_market',
      ['XSHG_39', 'XSHG_40'],
      { hq_type_code: ['XSHG'], anomaly_signal_type: [39, 40], sub_type: 1 },
      {
        funcid: 'anomaly_signal_grp',
        data: {
          anomaly_signal_grp: [39, 40, 41].map((type) => ({
            hq_type_code: 'XSHG.ESA.M',
            anomaly_signal_type: type,
          })),
        },
      },
      [{ anomaly_signal_type: 39 }, { anomaly_signal_type: 40 }],
    ],
    [
      'qsp_index_subscribe',
      ['A.XSHG'],
      { en_prod_code: ['A.XSHG'], sub_type: 1 },
      { funcid: 'qsp_index_snapshot', data: { qsp_index_snapshot: [row] } },
      [{ ...row, prod_code_all: 'A' }],
    ],
    [
      'subscribe_prepost',
      ['AAPL.XNAS'],
      { en_prod_code: ['AAPL.XNAS'], sub_type: 1 },
      {
        funcid: 'snapshot_prepost',
        data: { snapshot_prepost: { fields: ['prev_last_px'], 'AAPL.XNAS': [200] } },
      },
      [{ prod_code_all: 'AAPL.XNAS', prev_last_px: 200 }],
    ],
    [
      'qsp_alert_subscribe',
      ['A.XSHG'],
      { en_prod_code: ['A.XSHG'], sub_type: 1 },
      {
        funcid: 'qsp_alert',
        data: {
          qsp_alert: [
            { ...row, underlying: '1' },
            { ...row, underlying: '2' },
          ],
        },
      },
      [{ underlying: '1' }, { underlying: '2' }],
    ],
    [
      'qsp_price_diff_subscribe',
      ['A.XSHG'],
      { en_prod_code: ['A.XSHG'], sub_type: 1 },
      { funcid: 'qsp_price_diff', packet_type: 'push', data: { qsp_price_diff: [row] } },
      [row],
    ],
  ])('%s', async (funcid, data, body, push, expected) => {
    await open()
    const { records } = await collect({ data, funcid })
    const socket = await connected()
    expect(socket.sent).toMatchObject([{ funcid, body }])
    socket.receive(push)
    // Records are gathered for a frame before they are delivered, so without this step the list
    // would still be empty.
    await nextFrame()
    expect(records).toMatchObject(expected)
    expect(records).toHaveLength(expected.length)
  })

  it('go to the server of their function', async () => {
    await open()
    await collect({ data: ['XSHG_39'], funcid: 'subscribe_signal_by_market' })
    expect((await connected()).url).toContain('ws://signals')
  })

  it('ask a query again after a lost connection, until it is answered', async () => {
    await open()
    const query = { code: '7.XUDQ-RD', days: 5 }
    const options: SubscribeOptions = {
      data: [query],
      funcid: 'qsp_price_diff_query',
      http: true,
      code: '7.XUDQ-RD',
    }
    const { records } = await collect(options)
    const first = await connected()
    // An exact comparison: the query travels as it is, without the `sub_type` that subscriptions
    // carry.
    expect(first.sent.map(({ body }) => body)).toEqual([query])
    first.break()
    // Long enough for the page to connect again. The first connection broke before an answer came,
    // so the second one has to send the same query.
    await vi.advanceTimersByTimeAsync(5_000)
    const second = await connected()
    expect(second.sent.map(({ body }) => body)).toEqual([query])
    // The answer comes under the same function name as the pushes of the table above, and differs
    // from them by its `packet_type`.
    second.receive({
      funcid: 'qsp_price_diff',
      packet_type: 'answer',
      data: { qsp_price_diff: [{ prod_code: '7.XUDQ-RD', trend_grp: [] }] },
    })
    await nextFrame()
    expect(records).toHaveLength(1)
    second.break()
    await vi.advanceTimersByTimeAsync(5_000)
    // The query has its answer by now, so the third connection has nothing to send.
    expect((await connected()).sent).toEqual([])
  })
})

describe('pushes', () => {
  const KEY = '600000.XSHG'
  const fields = ['hq_type_code', 'last_px', 'bid_grp', 'business_data_grp']
  // Values belong to `fields` by their position: `['XSHG.ESA.M', 10]` is a type code and a last
  // price, and the two groups are left out.
  const rowOf = (row: unknown) => ({ data: { snapshot: { fields, [KEY]: row } } })

  async function pushed(...frames: unknown[]) {
    await open()
    const { records } = await collect({ data: [KEY] })
    const socket = await connected()
    // The frames arrive one after another with no time between them, so they share one delivery.
    // An error thrown by the handler would surface here and fail the test.
    for (const frame of frames) socket.onmessage!({ data: JSON.stringify(frame) })
    await nextFrame()
    return records
  }

  it('that are garbage are dropped, and the next one is read', async () => {
    // The garbage goes wrong at each depth: the whole message, a function name that every plain
    // object inherits, a snapshot that is text or lacks its fields, lists with null in them, and
    // rows without a usable type code. Only the last row is sound, so exactly one record may come
    // out.
    const records = await pushed(
      null,
      5,
      { funcid: 'constructor', data: { undefined: 1 } },
      { data: { snapshot: 'text' } },
      { data: { snapshot: { [KEY]: [1] } } },
      { data: { server_info: { finance_grp: { values: [null, 1, [2]] } } } },
      { funcid: 'anomaly_signal_grp', data: { anomaly_signal_grp: [null, {}] } },
      { funcid: 'qsp_alert', data: { qsp_alert: {} } },
      ...[null, [null, 1], [7, 1]].map(rowOf),
      rowOf(['XSHG.ESA.M', 10]),
    )
    expect(records).toMatchObject([{ last_px: 10 }])
  })

  it('reach the screens with numbers where they compute, and texts where they split', async () => {
    const records = await pushed(
      rowOf(['XSHG.ESA.M', '10.5', '10.4,100,1', [{ last_px: '2' }]]),
      rowOf(['XSHG.ESA.M', 'none', 5, [{ last_px: null, open_px: 3 }]]),
    )
    // In the second row 'none' and null become `NO_VALUE`, also inside the nested group. Its
    // `bid_grp` is the number 5, which no screen could split, so the text of the row before
    // stands.
    expect(records).toMatchObject([
      { last_px: 10.5, bid_grp: '10.4,100,1', business_data_grp: [{ last_px: 2 }] },
      {
        last_px: NO_VALUE,
        bid_grp: '10.4,100,1',
        business_data_grp: [{ last_px: NO_VALUE, open_px: 3 }],
      },
    ])
  })

  it('that were missed may have announced a new day', async () => {
    const findNewDays = vi
      .fn()
      .mockResolvedValueOnce({ begun: ['XSHG'], silent: ['XSHE'] })
      .mockResolvedValueOnce({ begun: ['XSHE'], silent: [] })
    await open({ findNewDays })
    await collect({ data: [KEY] })
    const socket = await connected()
    await vi.advanceTimersByTimeAsync(10)
    // The first connection has missed nothing, so it does not ask for new days. Had it asked, XSHG
    // would be announced already.
    expect(terminal.resets).toEqual([])
    socket.break()
    await vi.advanceTimersByTimeAsync(5_000)
    await connected()
    // The announcement waits for a timer of its own after the market tables are read, so a little
    // time has to pass.
    await vi.advanceTimersByTimeAsync(10)
    expect(terminal.resets).toEqual([['XSHG']])
    await vi.advanceTimersByTimeAsync(2_000)
    // XSHE was silent the first time, so it alone is asked for again, and its day is announced
    // separately.
    expect([terminal.resets, findNewDays.mock.lastCall]).toEqual([[['XSHG'], ['XSHE']], [['XSHE']]])
  })
})

describe('contracts', () => {
  it('get their terms from one query, and their pushes in order', async () => {
    let answer!: (terms: object) => void
    // `answer` is assigned only when `getReal` is called, so the test can use it only once the
    // query is under way.
    const getReal = vi.fn(() => new Promise<never>((resolve) => (answer = resolve as never)))
    await open({ getReal })
    const { records } = await collect({ data: ['CU.XSGE', 'AL.XSGE'] })
    const socket = await connected()
    socket.push({ 'CU.XSGE': 1, 'AL.XSGE': 10 }, 'XSGE.FC.METAL')
    await nextFrame()
    socket.push({ 'CU.XSGE': 2 }, 'XSGE.FC.METAL')
    await nextFrame()
    expect(records).toEqual([])
    // Both codes share one query, and the second push of CU does not start another.
    expect(getReal.mock.calls).toEqual([
      [expect.objectContaining({ en_prod_code: 'CU.XSGE,AL.XSGE' })],
    ])
    answer({ 'CU.XSGE': { contract_unit: 5, last_px: 0 } })
    await nextFrame()
    // Order holds within a code, not across codes: both records of CU come before the one of AL,
    // although AL was pushed before the second. The price 0 of the answer does not replace the
    // pushed 1 and 2, and AL is delivered although the answer has no terms for it.
    expect(records).toMatchObject([
      { last_px: 1, contract_unit: 5 },
      { last_px: 2, contract_unit: 5 },
      { last_px: 10 },
    ])
  })

  it('do not wait long for them', async () => {
    await open({ getReal: () => new Promise(() => {}) })
    const { records } = await collect({ data: ['CU.XSGE'] })
    const socket = await connected()
    socket.push({ 'CU.XSGE': 1 }, 'XSGE.FC.METAL')
    // The query never settles, so only a time limit can release the first push. The second one
    // then arrives within a frame.
    await vi.advanceTimersByTimeAsync(3_100)
    socket.push({ 'CU.XSGE': 2 }, 'XSGE.FC.METAL')
    await nextFrame()
    expect(records).toMatchObject([{ last_px: 1 }, { last_px: 2 }])
  })
})

describe('fetched functions', () => {
  it('poll the premium rates that any view shows, in Beijing trading hours', async () => {
    // This is 14:00 on a Friday in Beijing, within the afternoon session.
    vi.setSystemTime('2026-12-25T06:00:00Z')
    // The rate in each answer equals the type asked for, so a record shows which query it came
    // from.
    const getPremiumRate = vi.fn<LiveRequests['getPremiumRate']>(
      async ({ en_prod_code, qsp_premium_query_type: type }) =>
        en_prod_code.split(',').map((key) => ({
          prod_code: key.split('.')[0]!,
          finance_mic: 'XSHG',
          hq_type_code: 'XSHG.ESA.M',
          [type === 3 ? 'ah_ab_premium_rate' : 'ab_ah_premium_rate']: type,
        })),
    )
    await open({ getPremiumRate })
    const funcid = 'subscribe_premium_rate'
    const first = await collect({ data: ['A.XSHG'], funcid, premium_query_type: [1] })
    const second = await collect({ data: ['A.XSHG', 'B.XSHG'], funcid, premium_query_type: [2, 3] })
    await nextFrame()
    // Forgets the queries made on subscribing, so that the next three seconds show a single round
    // of polling.
    getPremiumRate.mockClear()
    await vi.advanceTimersByTimeAsync(3_000)
    // Codes are gathered by type across both views: type 1 is asked for A alone, types 2 and 3 for
    // A and B.
    expect(getPremiumRate.mock.calls.flat()).toEqual([
      { qsp_premium_query_type: 1, en_prod_code: 'A.XSHG' },
      { qsp_premium_query_type: 2, en_prod_code: 'A.XSHG,B.XSHG' },
      { qsp_premium_query_type: 3, en_prod_code: 'A.XSHG,B.XSHG' },
    ])
    await nextFrame()
    // The types 1 and 2 answer in the same member.
    expect(first.records.at(-1)).toMatchObject({ prod_code: 'A', ab_ah_premium_rate: 1 })
    // More than two records for two codes means that one code came repeatedly. Each record has to
    // carry both rates, so the answers to types 2 and 3 are joined before delivery.
    expect(second.records.length).toBeGreaterThan(2)
    for (const record of second.records)
      expect(record).toMatchObject({ ab_ah_premium_rate: 2, ah_ab_premium_rate: 3 })

    vi.setSystemTime('2026-12-25T08:15:00Z')
    // Setting the clock to 16:15 in Beijing fires no timer. These seconds let a poll that was
    // already due pass before counting starts.
    await vi.advanceTimersByTimeAsync(3_000)
    getPremiumRate.mockClear()
    // Ten times the span in which a round came before, so silence here means that polling has
    // stopped.
    await vi.advanceTimersByTimeAsync(30_000)
    expect(getPremiumRate).not.toHaveBeenCalled()

    // A market that stands on a time of its own still trades.
    page.initWebsocket({ wsServer: [quoteServer('ws://general', ['XSHG'])] })
    await collect({ data: ['A.XSHG'] })
    const socket = await connected()
    getPremiumRate.mockClear()
    const snapshot = { fields: ['hq_type_code', 'trade_status'], 'A.XSHG': ['XSHG.ESA.M', 'TRADE'] }
    socket.receive({ funcid: '4001', data: { snapshot } })
    await vi.advanceTimersByTimeAsync(3_000)
    // The clock still stands past the close. Only the pushed status TRADE brings the polling back,
    // for the two views that are still subscribed.
    expect(getPremiumRate).toHaveBeenCalled()
  })

  it('answer fundamentals and cross-market values once for each subscription', async () => {
    await open({
      basicPanelSub: async (keys) => ({ [keys[0]!]: { pe_rate: 5 } }) as never,
      sortCrossMarket: async () =>
        [{ prod_code_all: 'A.XSHG', hq_type_code: 'XSHG.ESA.M', cross_nettradevalue: 7 }] as never,
    })
    const fundamentals = await collect({ data: ['A.XSHG'], funcid: 'subscribe_basic_panel' })
    const values = await collect({ data: ['A.XSHG'], funcid: 'subscribe_cross_market' })
    await nextFrame()
    expect(fundamentals.records).toEqual([{ pe_rate: 5 }])
    // The full code of the row is split into `prod_code` and `finance_mic`.
    expect(values.records).toEqual([
      { prod_code: 'A', finance_mic: 'XSHG', hq_type_code: 'XSHG.ESA.M', cross_nettradevalue: 7 },
    ])
    // Both functions were answered by requests alone, so no connection was opened.
    expect(FakeSocket.all).toEqual([])
  })

  it('answer funds beside the pushed codes, without a number', async () => {
    const rows = [{ codes: '000001.OF', '30829': '华夏成长', '61938': '1.20' }]
    await open({
      getFundKline: async () => ({ success: '1', code: '200', data: { rows } }) as never,
    })
    const { records, slots } = await collect({ data: ['000001.OF', '600000.XSHG'] })
    await nextFrame()
    // The values under the numeric keys come out as name and price, the text '1.20' as the number
    // 1.2.
    expect(records).toMatchObject([
      { prod_code_all: '000001.OF', prod_name: '华夏成长', last_px: 1.2 },
    ])
    expect(Object.keys(slots)).toEqual(['600000.XSHG'])
  })

  it('answer the values of funds for spreadsheets', async () => {
    const getFundKline = vi.fn(async (query: Record<string, unknown>) => {
      // Two queries are made for one subscription. The first asks for a single indicator and
      // brings the `createtime` that the second needs, so the length of the list tells them apart.
      const isFirst = (query.IndicatorExps as unknown[]).length === 1
      const row = isFirst
        ? { secucode: '000001.OF', createtime: '2001-12-18' }
        : {
            secucode: '000001.OF',
            secuabbr: '华夏成长',
            fund_nav: 1.2,
            fund_ngrlast2y: 8,
            'fund_annualizedreturn_000001.of': 9,
          }
      return { success: '1', code: '200', data: { rows: [row] } } as never
    })
    await open({ getFundKline })
    const { records, slots } = await collect({ data: ['000001.QPLRVT'], isExcel: true })
    await nextFrame()
    // Unlike the fund in the test above, a spreadsheet's code does get a slot, under the code it
    // was subscribed with and not the `.OF` one that is queried.
    expect(Object.keys(slots)).toEqual(['000001.QPLRVT'])
    // The second query begins the annualized return at the `createtime` from the first answer, and
    // puts the fund's code into the alias.
    expect(getFundKline.mock.calls[1]![0].IndicatorExps).toContainEqual({
      Code: '38702',
      Params: { BeginDate: '2001-12-18' },
      Alias: 'Fund_AnnualizedReturn_000001.OF',
    })
    // The answer has its names in lower case. They return in the spelling that spreadsheets use,
    // `fund_ngrlast2y` under another name, and the annualized return without the code at its end.
    expect(records).toMatchObject([
      {
        prod_code_all: '000001.QPLRVT',
        prod_name: '华夏成长',
        Fund_NAV: 1.2,
        change_rate_2year: 8,
        Fund_AnnualizedReturn: 9,
      },
    ])
  })
})

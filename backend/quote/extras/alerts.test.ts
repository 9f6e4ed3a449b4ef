/*
 * Runs alerts from a stored condition record to the text that the user reads, against markets
 * stopped at a given date and time. Most thresholds are derived from figures of the same market,
 * so those cases do not rest on fixed prices. `newUser` gives a test its own record store;
 * creating alerts again on that store stands for a restarted server or another time. The table
 * tests share one market, while the tests that move the clock make their own.
 */
import { expect, it } from 'vitest'
import type { TriggeredAlert } from '@/contract/alerts'
import { warningConditionTable } from '@/dictionaries/alerts/conditions'
import { buildRecord, resultText } from '@/dictionaries/alerts/records'
import { splitKey } from '@/dictionaries/identity/securities'
import { keyOf } from '../../market/security'
import { valuationOf } from '../../market/valuations'
import { createRecordStore } from '../../records/store'
import { openStorage } from '../../storage'
import { stoppedMarket } from '../../testing/market'
import { measures } from './alertMeasures'
import { alertFamily, createAlerts } from './alerts'
import { socketFunctions } from './functions'

const at = stoppedMarket({ date: 20261225 })
const keysOf = (code: string) => at.market.universe.ofMarket(code).map(keyOf)
const SHARE = '600000.XSHG'
const FUTURE = 'CU888.XSGE'
const PAIR = keysOf('RDNQ.FSQ')[0]!
const BOND = keysOf('BONDCFES.FBR').find((key) => at.read(key, 'business_amount') > 0)!
const LISTED_BOND = keysOf('XSHG').find(
  (key) => at.securityOf(key).bond && at.read(key, 'business_amount') > 0,
)!

function newUser() {
  const store = createRecordStore(openStorage())
  // The record is stored as base64 of its JSON, and the id returned is what a strike later names
  // as `underlying`. The default end is the shared market's own date, so the alert still counts.
  function add(key: string, id: number, threshold: number | string, end_time = '2026-12-25') {
    const condition = warningConditionTable.find((each) => each.id === id)!
    const security = { ...splitKey(key), hq_type_code: '', prod_name: '' }
    const record = buildRecord(security, condition, String(threshold), { notices: [1], end_time })
    const value = Buffer.from(JSON.stringify(record)).toString('base64')
    return store.add('user', alertFamily, { value })
  }
  // A second call builds new alerts on the same store, so what they know of the first must come
  // from the records.
  return { add, store, startServer: () => createAlerts(at.source, store) }
}

/** What the user reads of an alert that is set now. */
function struck(key: string, id: number, threshold: number | string = '') {
  // A new user per call, so an earlier strike cannot silence this one.
  const { add, startServer } = newUser()
  add(key, id, threshold)
  return startServer().strike('user', [key]).map(resultText)
}

/**
 * A function, because the tables are built before the tests run and a figure must be read during
 * its case. `unit` brings it to that of the threshold: 250,000,000 over 1e8 becomes 2.5.
 */
const field =
  (key: string, name: string, unit = 1) =>
  () =>
    at.read(key, name) / unit
/**
 * The book of an interbank bond lies in the groups of its `.Q.` record; the table takes prices
 * from 2 and 3 and yields from 6 and 7.
 */
const best = (group: number) =>
  at.read<{ last_px: number }[]>(BOND.replace('.T.', '.Q.'), 'business_data_grp')[group]!.last_px
const valued = (key: string, valuer: '中债' | '中证') =>
  valuationOf(at.market, at.securityOf(key), valuer)!.yield
/**
 * Yields are in percent, so 2.35 against 2.30 is 5 basis points.
 */
const away = (key: string, valuer: '中债' | '中证') => () =>
  Math.abs(at.read(key, 'last_px_ytm') - valued(key, valuer)) * 100
/**
 * Thresholds for a fall are typed as positive numbers: a change of -1.2 is compared as 1.2.
 */
const lost = (figure: () => number) => () => -figure()

// Id, security, the figure that the panels show, on which side of it a threshold is met, and the text.
it.each<[number, string, () => number, 'below' | 'above', string]>([
  [1, SHARE, field(SHARE, 'last_px'), 'below', '价格上涨到#元'],
  [3, SHARE, field(SHARE, 'last_px'), 'above', '价格下跌到#元'],
  [5, SHARE, field(SHARE, 'px_change_rate'), 'below', '日涨幅超#%'],
  [7, SHARE, lost(field(SHARE, 'px_change_rate')), 'below', '日跌幅超#%'],
  [2, SHARE, field(SHARE, 'min5_chgpct'), 'below', '5分钟涨幅超#%'],
  [4, SHARE, lost(field(SHARE, 'min5_chgpct')), 'below', '5分钟跌幅超#%'],
  [6, SHARE, field(SHARE, 'turnover_ratio'), 'below', '当日换手率≥#%'],
  [8, SHARE, field(SHARE, 'vol_ratio'), 'below', '当日量比≥# '],
  [9, SHARE, field(SHARE, 'amplitude'), 'below', '日振幅≥#%'],
  [14, SHARE, field(SHARE, 'market_value', 1e8), 'below', '总市值涨至#亿'],
  [15, SHARE, field(SHARE, 'market_value', 1e8), 'above', '总市值跌至#亿'],
  [16, SHARE, field(SHARE, 'ttm_pe_rate'), 'below', 'TTM市盈率涨至#'],
  [17, SHARE, field(SHARE, 'ttm_pe_rate'), 'above', 'TTM市盈率跌至#'],
  [18, SHARE, field(SHARE, 'dyn_pb_rate'), 'below', '市净率涨至#'],
  [19, SHARE, field(SHARE, 'dyn_pb_rate'), 'above', '市净率跌至#'],
  [21, FUTURE, field(FUTURE, 'current_amount'), 'below', '现手≥#手'],
  [22, FUTURE, field(FUTURE, 'business_amount'), 'below', '成交量≥#手'],
  [23, FUTURE, field(FUTURE, 'amount'), 'below', '持仓量上涨到#手'],
  [24, FUTURE, field(FUTURE, 'amount'), 'above', '持仓量下跌到#手'],
  [27, BOND, field(BOND, 'mature_rate'), 'below', '到期收益率上涨到#%'],
  [28, BOND, field(BOND, 'mature_rate'), 'above', '到期收益率下跌到#%'],
  [29, BOND, field(BOND, 'px_change_bp'), 'below', '当日上涨≥#BP'],
  [30, BOND, lost(field(BOND, 'px_change_bp')), 'below', '当日下跌≥#BP'],
  [31, BOND, away(BOND, '中证'), 'below', '成交价与中证估值偏离达#BP'],
  [32, BOND, away(BOND, '中债'), 'below', '成交价与中债估值偏离达#BP'],
  [32, LISTED_BOND, away(LISTED_BOND, '中债'), 'below', '成交价与中债估值偏离达#BP'],
  [33, BOND, () => best(2), 'below', '买入价高于#元'],
  [33, LISTED_BOND, field(LISTED_BOND, 'bid_price1'), 'below', '买入价高于#元'],
  [34, BOND, () => best(3), 'above', '卖出价低于#元'],
  [35, BOND, () => (valued(BOND, '中债') - best(6)) * 100, 'below', '买入价超过中债估值#BP'],
  [36, BOND, () => (best(7) - valued(BOND, '中债')) * 100, 'below', '卖出价低于中债估值#BP'],
])('condition %i on %s strikes on one side of its figure', (id, key, figure, side, text) => {
  // For a figure of 10.50 and `below`, 10.47 strikes and 10.53 does not; for `above` the two swap.
  // The step is larger than what rounding to two digits can shift, so a threshold stays on its
  // side.
  const step = side === 'below' ? -0.03 : 0.03
  const [met, missed] = [figure() + step, figure() - step].map((value) => value.toFixed(2))
  expect(struck(key, id, met)).toEqual([text.replace('#', met!)])
  expect(struck(key, id, missed)).toEqual([])
})

const limit = (name: string) => () => at.read(FUTURE, name)
const scaled = (key: string, factor: number) => () => at.read(key, 'preclose_px') * factor

// The threshold of 20 is a number of days for conditions 10 to 13; the others compare with a limit
// or the day's extreme instead. The last column lists the opposite conditions, which must stay
// silent.
it.each([
  [SHARE, scaled(SHARE, 3), { 10: '价格突破20日均线', 12: '价格创20日新高' }, [11, 13]],
  [SHARE, scaled(SHARE, 0.3), { 11: '价格跌破20日均线', 13: '价格创20日新低' }, [10, 12]],
  [FUTURE, limit('up_px'), { 25: '触达涨停价' }, [26]],
  [FUTURE, limit('down_px'), { 26: '触达跌停价' }, [25]],
  [PAIR, scaled(PAIR, 1.1), { 37: '创日内新高' }, [38]],
  [PAIR, scaled(PAIR, 0.9), { 38: '创日内新低' }, [37]],
])('a move of %s strikes what has no typed threshold (%#)', (key, price, texts, quiet) => {
  // This moves the shared market, so later reads of the key see the new price.
  at.setPrice(key, price())
  for (const [id, text] of Object.entries(texts))
    expect(struck(key, Number(id), 20)).toEqual([text])
  for (const id of quiet) expect(struck(key, id, 20)).toEqual([])
})

it('a share that goes ex-rights has not fallen below its last days', () => {
  const { source, market, read, setPrice } = stoppedMarket({ date: 20260507 })
  const { universe, closes, moment } = market
  const key = keyOf(
    universe.listedSoFar.find((one) => closes.exRightOf(one, moment(one).dayIndex)?.bonus)!,
  )
  // Say a close of 20 becomes 10 through the bonus: a price of 10.10 is above the adjusted close,
  // though far below 20. Against the raw close both conditions, looking back one day, would
  // strike.
  setPrice(key, read(key, 'preclose_px') * 1.01)
  const { add, store } = newUser()
  for (const id of [11, 13]) add(key, id, 1)
  expect(createAlerts(source, store).strike('user', [key])).toEqual([])
})

it.each([
  ['09:24', []],
  ['09:31', ['价格上涨到0.01元']],
])('tells at %s what has been dealt, not what an auction may bring', (clock, texts) => {
  const { add, store } = newUser()
  // So low a threshold is no obstacle to a share's price; silence at 09:24 must come from there
  // being no deal yet.
  add(SHARE, 1, '0.01')
  const { source } = stoppedMarket({ date: 20261225, clock })
  expect(createAlerts(source, store).strike('user', [SHARE]).map(resultText)).toEqual(texts)
})

it('measures every condition that users may set: one without a measure would never strike', () => {
  const unmeasured = warningConditionTable.filter(({ type }) => !measures[type])
  expect(unmeasured.map(({ value }) => value)).toEqual([])
})

it('strikes once, also across a restart, and remembers what was read', () => {
  const { add, startServer } = newUser()
  // Both thresholds are met at once, and the ids come back in the order of adding. The next alert
  // has a threshold just as easy to meet, but it ended the day before.
  const ids = [add(SHARE, 1, 0.01), add(SHARE, 3, 9999)]
  add(SHARE, 1, 0.02, '2026-12-24')
  const first = startServer()
  // The share's alerts could strike by now, yet a look at another key must not report them.
  expect(first.strike('user', [FUTURE])).toEqual([])
  expect(first.strike('user', [SHARE]).map(({ underlying }) => underlying)).toEqual(ids)
  first.answers['/quote/qsp/qsp_alert_read'](at.source, { auth_id: 'user', pos_grp: '1' })

  const second = startServer()
  expect(second.strike('user', [SHARE])).toEqual([])
  const { data } = second.answers['/quote/qsp/qsp_alert_query'](at.source, { auth_id: 'user' })
  expect(data.qsp_alert).toMatchObject([
    { start_pos: 2, read_flag: 0, alert_value: 9999 },
    { start_pos: 1, read_flag: 1, alert_value: 0.01 },
  ] satisfies Partial<TriggeredAlert>[])
})

it('is heard by all terminals of its user that are still there, and by nobody else', () => {
  const { add, startServer } = newUser()
  const functions = socketFunctions(at.source, startServer(), () => {})
  const heard: string[] = []
  function open(name: string, userId = 'user') {
    // Collects what the subscription wants done on close, so that the returned function can play a
    // terminal that leaves.
    const closing: (() => void)[] = []
    const send = () => void heard.push(name)
    const connection = { userId, send, onClose: (work: () => void) => void closing.push(work) }
    functions.qsp_alert_subscribe!(connection, { en_prod_code: [SHARE], sub_type: 1 })
    return () => closing.forEach((work) => work())
  }
  const closeGone = open('gone')
  const closings = [open('first'), open('stranger', 'another')]
  closeGone()
  // The alert is set after three terminals subscribed, of which one has left and one belongs to
  // another user, and before the last one joins.
  add(SHARE, 1, 0.01)
  closings.push(open('second'))
  closings.forEach((close) => close())
  expect(heard).toEqual(['first', 'second'])
})

it('tells what a price reached while nobody looked, unless the alert is younger', () => {
  const { source, market, setPrice, read } = stoppedMarket({ date: 20261225 })
  const { add, store } = newUser()
  const before = read(SHARE)
  const { strike } = createAlerts(source, store)
  const rises = add(SHARE, 1, (before * 1.04).toFixed(2))
  const falls = add(SHARE, 3, (before * 0.96).toFixed(2))
  expect(strike('user', [SHARE])).toEqual([])

  const start = market.clock.now()
  const after = (minutes: number, price: number) => {
    market.clock.set(start + minutes * 60_000)
    setPrice(SHARE, before * price)
  }
  after(5, 1)
  expect(strike('user', [SHARE])).toEqual([])
  // In the minute of the last look, and for that minute alone.
  after(5, 1.05)
  // The price is back before the next look, so the 5% peak can be found only in what the market
  // kept of that minute.
  after(6, 1)
  // Same threshold as `rises`, but set after the peak, which therefore must not count for it.
  const late = add(SHARE, 1, (before * 1.04).toFixed(2))
  after(12, 1)
  const [struck, ...others] = strike('user', [SHARE])
  expect(others).toEqual([])
  expect(struck).toMatchObject({ underlying: rises })
  expect(struck!.last_px).toBeGreaterThan(before * 1.04)
  // Dropping seconds and milliseconds leaves hours and minutes: the strike bears 14:16, the time
  // of the peak, not that of this look.
  expect(Math.floor(struck!.data_timestamp / 100_000)).toBe(1416)
  expect([falls, late]).not.toContain(struck!.underlying)
})

it('strikes again in a market that begins anew at an earlier time', () => {
  const { add, store } = newUser()
  add(SHARE, 1, '0.01')
  const strikesAt = (clock: string) => {
    const { source } = stoppedMarket({ date: 20261225, clock })
    const { strike, answers } = createAlerts(source, store)
    const { length } = strike('user', [SHARE])
    const { data } = answers['/quote/qsp/qsp_alert_query'](source, { auth_id: 'user' })
    const results = data.qsp_alert.map(({ start_pos, data_timestamp }) => [
      start_pos,
      Math.floor(data_timestamp / 100_000),
    ])
    return [length, results]
  }
  expect(strikesAt('10:35')).toEqual([1, [[1, 1035]]])
  // At 09:31 the strike of 10:35 lies ahead and is dropped, so the alert strikes anew, at position
  // 2 because positions are not reused. Back at 10:35 the strike of 09:31 still stands and blocks
  // another.
  expect(strikesAt('09:31')).toEqual([1, [[2, 931]]])
  expect(strikesAt('10:35')).toEqual([0, [[2, 931]]])
})

it('strikes in the evening under the date of that evening, and anew by then', () => {
  const { add, store } = newUser()
  add('AU888.XSGE', 1, '0.01', '2026-12-24')
  const datesAt = (date: number, clock: string) => {
    const { source } = stoppedMarket({ date, clock })
    return createAlerts(source, store)
      .strike('user', ['AU888.XSGE'])
      .map((alert) => alert.date)
  }
  expect(datesAt(20261224, '14:00')).toEqual([20261224])
  // The evening belongs to the next trading day, so the alert strikes again, but under the
  // calendar date of that evening. Past midnight the same trading day goes on and nothing more
  // comes.
  expect(datesAt(20261224, '21:30')).toEqual([20261224])
  expect(datesAt(20261225, '00:30')).toEqual([])
})

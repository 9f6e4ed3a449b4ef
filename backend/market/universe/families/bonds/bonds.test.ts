/*
 * Checks the generated bond market against itself: one record of a bond must agree with its ticks,
 * its quotes, its valuations and the indicators read from them. Most tests share a market stopped
 * on 25 December 2026, whose clock is set back before each test, so a test may move time without
 * touching the next. Those that need another date or more securities build a market of their own.
 * Where a loop could pass by meeting no example, a count of the cases found is checked as well.
 */
import { beforeEach, expect, it } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { pageOfTicks, ticks } from '../../../../quote/ticks'
import { unmatchedOrders } from '../../../../quote/extras/unmatchedOrders'
import { summaryOf } from '../../../../quote/markets'
import { indicatorValue } from '../../../../reports/indicators'
import { rateLadder, rungsOf } from '../../../../reports/queries/benchmarkBonds'
import { stoppedMarket } from '../../../../testing/market'
import { listingIndex } from '../../../history/tradedDays'
import { keyOf, type Security } from '../../../security'
import { dayOfDate } from '../../../time/calendar'

type Group = Record<string, number>

const at = stoppedMarket({ date: 20261225 })
/**
 * The clock stands at 14:10:25, in the afternoon section. Times passed in a test count from here.
 */
const start = at.market.clock.now()
beforeEach(() => at.market.clock.set(start))

/**
 * Steps add up within a test: an hour and then two more end three hours after the start. A
 * negative number goes back.
 */
const pass = (seconds: number) => at.market.clock.set(at.market.clock.now() + seconds * 1000)
const keysOf = (code: string) => at.market.universe.ofMarket(code).map(keyOf)
/**
 * Takes the bonds at places 0, 11, 22 and so on, which keeps the many reads below affordable while
 * still reaching the various kinds of bond.
 */
const bonds = keysOf('BONDCFES.FBR').filter((_, index) => index % 11 === 0)
/**
 * With the ending "Q", ".T." in a key becomes ".Q.", which leads from a bond's deals to its
 * quotes.
 */
const recordOf = (key: string, ending: string) => key.replace('.T.', `.${ending}.`)
/**
 * A group's place in this list is its business type, so `groups[6]` is type 6. Place 0 is skipped
 * by the tests.
 */
const groupsOf = (key: string) => at.read<Group[]>(key, 'business_data_grp')

/** The time of day in ms and the price of a group's last tick. */
function lastTick(prod_code: string, business_type: number) {
  const rows = ticks(at.source, { prod_code, business_type }, pageOfTicks)[prod_code]
  const [time, price] = (rows?.at(-1) ?? []) as number[]
  // The last six digits of a tick's time are hours, minutes and seconds, so 141025 becomes
  // 141025000. Without a tick the time is left out rather than set to 0, and a match against this
  // object then checks the price alone.
  return time ? { data_timestamp: (time % 1e6) * 1000, last_px: price } : { last_px: NO_VALUE }
}

// The second moment lies just behind the noon break, before its first beat.
it.each([0, -40 * 60 - 24, 4 * 3600])('deals bear the last one’s time (%i s later)', (seconds) => {
  // The three moments are 14:10:25, 13:30:01 and 18:10:25: amid dealing, one second into the
  // afternoon and after the close.
  pass(seconds)
  const ofToday = bonds.filter((key) => at.read(key, 'market_date') === 20261225)
  const times = ofToday.map((key) => {
    const [, yields, prices] = groupsOf(key)
    // Type 2 holds prices and type 1 yields. A bond without a tick today must tell the time 0,
    // hence the default.
    const { data_timestamp = 0, last_px } = lastTick(key, 2)
    expect([at.read(key, 'data_timestamp'), prices!.last_px], key).toEqual([
      data_timestamp,
      last_px,
    ])
    expect(yields, key).toMatchObject(lastTick(key, 1))
    return data_timestamp
  })
  expect(times).toContain(0)
  // Many different times show that the bonds deal independently and don't just bear the time of
  // the clock.
  expect(new Set(times).size).toBeGreaterThan(50)
})

it('a deal’s groups tell the change in basis points, the mean and the risk', () => {
  // `deals` is 0 for the busy bonds, so this finds one that deals all the time. Only with many
  // deals is the mean sure to lie strictly between low and high.
  const key = keysOf('BONDCFES.FBR').find((one) => !at.securityOf(one).kind.deals)!
  const [, yields, prices] = groupsOf(key) as [Group, Group, Group]
  // Yields are in percent, so a rise from 1.83 to 1.85 is told as 2 basis points. The change of a
  // price is the plain difference.
  expect(yields.px_change).toBeCloseTo((yields.last_px! - yields.business_final_px!) * 100, 6)
  expect(prices.px_change).toBeCloseTo(prices.last_px! - prices.business_final_px!, 6)
  for (const { wavg_px, low_px, high_px } of [yields, prices]) {
    expect(wavg_px).toBeGreaterThan(low_px!)
    expect(wavg_px).toBeLessThan(high_px!)
  }
  expect(yields).toMatchObject({
    last_px: at.read(key, 'mature_rate'),
    effective_duration: at.read(key, 'effective_duration'),
    convexity: at.read(key, 'convexity'),
  })
})

it('each side of a quote has its own ticks, time and dealer, and some bonds have no offer', () => {
  let [bidOnly, apart] = [0, 0]
  for (const key of bonds.map((one) => recordOf(one, 'Q'))) {
    const groups = groupsOf(key)
    // Types 2 and 3 are the prices of bid and offer, 6 and 7 their yields. Each has its own last
    // tick.
    for (const type of [2, 3, 6, 7]) expect(groups[type], key).toMatchObject(lastTick(key, type))
    const [bid, offer] = [groups[6]!, groups[7]!]
    expect(bid['contributor name']).toMatch(/行|证券/)
    expect(bid.volume_piece! % 1e9).toBe(0)
    // A bond without an offer has nothing to compare the bid with, so it is only counted.
    if (offer.last_px === NO_VALUE) {
      bidOnly++
      continue
    }
    // A higher yield means a lower price: the bid is above the offer in yield, but not above it in
    // price.
    expect(bid.last_px).toBeGreaterThan(offer.last_px!)
    expect(groups[2]!.last_px).toBeLessThanOrEqual(groups[3]!.last_px!)
    if (bid.data_timestamp !== offer.data_timestamp) apart++
  }
  expect(bidOnly).toBeGreaterThan(0)
  // Sides that moved together would always share their time, and `apart` would stay 0.
  expect(apart).toBeGreaterThan(10)
})

it('the close valuation stands until five, the running one moves, and the indicators agree', () => {
  const key = bonds[0]!
  const closed = () => groupsOf(recordOf(key, 'V'))[2]!
  const running = () => at.read(recordOf(key, 'RV'))
  const indicator = (id: string) =>
    Number(indicatorValue(id, { source: at.source, security: at.securityOf(key) }))
  const before = { closed: closed(), running: running(), valued: indicator('55992') }
  expect(before.closed.market_date).toBe(20261224)
  // One digit of precision allows a difference of less than 0.05.
  expect(indicator('55990')).toBeCloseTo(groupsOf(recordOf(key, 'V'))[1]!.last_px!, 1)

  pass(3600)
  // At 15:10 the close valuation is still that of the day before, while the running one has moved.
  expect([closed(), indicator('55992')]).toEqual([before.closed, before.valued])
  expect(running()).not.toBe(before.running)

  pass(2 * 3600)
  // At 17:10 the close valuation has taken today's date and equals the running one at that moment.
  expect(closed()).toMatchObject({ market_date: 20261225, last_px: running() })
  expect(indicator('55992')).not.toBe(before.valued)
})

it('forwards have two months of each underlying, and deal between their quotes', () => {
  const forwards = keysOf('BONDCFES.FBSR')
  // Two months for each of five underlyings make ten contracts.
  expect(forwards).toHaveLength(10)
  expect(forwards.slice(0, 2).map((key) => at.read(key, 'contract_type'))).toEqual([
    'CDB10_2703',
    'CDB10_2706',
  ])
  for (const key of forwards) {
    // Places 2 and 3 of the quote record are the prices of bid and offer.
    const [, , bid, offer] = groupsOf(recordOf(key, 'Q'))
    expect(bid!.last_px).toBeLessThan(offer!.last_px!)
    expect(Math.abs(at.read(key) - bid!.last_px!)).toBeLessThan(0.15)
    expect(Math.abs(at.read(key, 'business_final_px') - at.read(recordOf(key, 'S')))).toBeLessThan(
      0.15,
    )
  }
})

it('Shenzhen bonds have changing orders behind their book, Shanghai’s none', () => {
  const ordersOf = (prod_code: string) =>
    unmatchedOrders(at.source, { prod_code })[prod_code] as number[][] | undefined
  const key = keysOf('XSHE.D.CPF')[0]!
  const orders = ordersOf(key)!
  // More than three different types must occur among the orders, so that a single kind can't pass.
  expect(new Set(orders.map(([type]) => type)).size).toBeGreaterThan(3)
  for (const [, isBuy, , , price, time] of orders) {
    // Orders behind the book are worse than the best quote: buyers bid less, sellers ask more.
    // None may be later than the clock's 14:10:25.
    if (isBuy) expect(price).toBeLessThan(at.read(key, 'bid_price1'))
    else expect(price).toBeGreaterThan(at.read(key, 'offer_price1'))
    expect(time).toBeLessThanOrEqual(141_025_000)
  }
  pass(60)
  expect(ordersOf(key)).not.toEqual(orders)
  expect(ordersOf(keysOf('XSHG.D.CPF')[0]!)).toBeUndefined()
})

it('the summary tells the sections of a type', () => {
  const [market] = summaryOf(at.source, { en_finance_mic: 'BONDCFES' }).data.finance_mic_grp
  expect(market!.type_grp.find((type) => type.hq_type_code === 'FBCR')).toMatchObject({
    px_precision: 4,
    trade_section_grp: [
      { opentime: 900, closetime: 1200 },
      { opentime: 1330, closetime: 1700 },
    ],
  })
})

it('a bond is the same one on the next day, under the same code', () => {
  // Builds a separate market for each date, so that nothing but the code, name, coupon and
  // maturity can tie a bond to itself.
  const known = (date: number) =>
    new Map(
      ['BONDCFES.FBR', 'XSHG.D.GBF', 'XSHG.D.CPF', 'XSHG.D.CCF'].flatMap((list) =>
        stoppedMarket({ date })
          .market.universe.ofMarket(list)
          .map((one) => [keyOf(one), `${one.name} ${one.bond!().coupon} ${one.bond!().matures}`]),
      ),
    )
  const [today, later] = [known(20261225), known(20270104)]
  // Bonds that matured in between are left out, but nine tenths must remain. A code that had
  // passed to another bond would show up as a mismatch.
  const kept = [...today].filter(([key]) => later.has(key))
  expect(kept.length).toBeGreaterThan(today.size * 0.9)
  expect(kept.filter(([key, bond]) => later.get(key) !== bond)).toEqual([])
})

it('a convertible bond yields what its net price does, or nothing where nobody would wait for its payments', () => {
  const all = keysOf('XSHG.D.CCF')
  const figures = (field: string) => all.map((key) => at.read(key, field))
  expect(figures('last_px_ytm')).toEqual(figures('last_yield_ratio'))
  const untilExercise = figures('exercise_ytm')
  expect(untilExercise).toContain(NO_VALUE)
  expect(Math.min(...untilExercise)).toBeGreaterThan(-90)
})

it('a right that its share loses moves no convertible bond', () => {
  const { market } = stoppedMarket({ date: 20270630 })
  const { closes, universe, moment } = market
  const changeOn = (one: Security, day: number) =>
    Math.abs(closes.closeOf(one, day) / closes.previousClose(one, day) - 1)
  const changes = universe.ofMarket('XSHG.D.CCF').flatMap((bond) => {
    const share = universe.find(bond.underlying!)!
    // Starts on the day after the listing, so that each day compared has a close before it.
    const [second, today] = [listingIndex(bond) + 1, moment(share).dayIndex]
    return (closes.rightsBetween(share, second, today) ?? [])
      .filter(({ bonus, issue }) => bonus + issue >= 0.2)
      .map(({ dayIndex }) => [changeOn(bond, dayIndex), changeOn(share, dayIndex)] as const)
  })
  expect(changes.length).toBeGreaterThan(5)
  // The bond may move one percentage point more than its share: if that moves by 2%, the bond must
  // stay under 3%.
  for (const [ofBond, ofShare] of changes) expect(ofBond).toBeLessThan(0.01 + ofShare)
})

it('a convertible bond ends at what it pays, or at the worth of its shares', () => {
  const { market, read } = stoppedMarket({ date: 20270401, securities: 5500 })
  const twoWeeksOn = dayOfDate(20270415)
  const ending = market.universe
    .ofMarket('XSHE.D.CCF')
    .filter((bond) => bond.bond!().matures < twoWeeksOn && market.quote(bond).hasPrice)
    .map(keyOf)
  expect(ending.length).toBeGreaterThan(2)
  for (const key of ending) {
    // The greater of the two is the floor. What the choice between them adds fades with the time
    // left but isn't quite gone two weeks before the end, so more room is given above than below.
    const worth = Math.max(read(key, 'straight_bond_value'), read(key, 'debt_to_equity_value'))
    expect(read(key) / worth, key).toBeGreaterThan(0.99)
    expect(read(key) / worth, key).toBeLessThan(1.05)
  }
})

it('the benchmarks of the state’s yields deal all the time', () => {
  const today = dayOfDate(20261225)
  const all = at.market.universe.ofMarket('BONDCFES.FBR')
  for (const type of [1, 2]) {
    // `|| 1` ranks a busy bond, whose `deals` is 0, as 1 and thus above the 0.06 and 0.012 of the
    // others.
    const rungs = rungsOf(all, rateLadder(type), today, ({ kind }) => kind.deals || 1)
    // Keeps the terms whose benchmark has `deals` other than 0. A term without a benchmark throws
    // here instead of passing unnoticed.
    const rare = ['1Y', '2Y', '3Y', '5Y', '7Y', '10Y', '30Y'].filter(
      (term) => rungs.get(term)!.benchmark!.kind.deals,
    )
    expect(rare).toEqual([])
  }
})

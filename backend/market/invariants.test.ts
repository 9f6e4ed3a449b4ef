/*
 * Runs one table of named checks against several simulated markets and fails where prices that
 * belong together disagree. A check gets a stopped market and compares what its readers tell:
 * quotes against ticks and bars, derived prices against their sources, prices against the steps of
 * their exchange. The last block builds one market per scenario before its tests start, and the
 * checks of that scenario share it. They must therefore read only: a price set or a clock moved
 * inside one check would change what the later ones see. Tolerances cover rounding and the
 * looseness of the models, so they belong to the numbers beside them.
 */
import { beforeAll, describe, expect, it } from 'vitest'
import { getblackScholes } from '@/dictionaries/curves/options'
import { candles } from '../quote/history'
import { stoppedMarket, type StoppedMarket } from '../testing/market'
import { beatsPerMinute, partOfMinute } from './day/beats'
import { unitOf } from './history/closes'
import { listingIndex } from './history/tradedDays'
import { netPrice, valuers, yearsLeft, yieldOfPrice } from './models/bonds'
import { gramsPerOunce } from './models/commodities'
import { DAY } from './models/walk'
import { isFuture, keyOf, type Security } from './security'
import { dayOfDate } from './time/calendar'
import { ticksOf } from './trading/ticks'

/**
 * The assertion sees just the distance, so the message carries both values. A distance equal to
 * the tolerance passes; NaN on either side fails, as no comparison with NaN holds.
 */
function expectNear(value: number, wanted: number, tolerance: number, what = '') {
  expect(Math.abs(value - wanted), `${what} ${value} against ${wanted}`).toBeLessThanOrEqual(
    tolerance,
  )
}

/**
 * Turns a range into its middle and half its width: 7.75 to 7.85 becomes 7.8 with a tolerance of
 * 0.05. Both ends belong to the range, up to float rounding.
 */
function expectWithin(value: number, low: number, high: number, what = '') {
  expectNear(value, (low + high) / 2, (high - low) / 2, what)
}

/**
 * Compares with a sorted copy, because sort would reorder the array itself. Equal neighbours pass.
 * To check for a fall, callers negate the values first.
 */
const expectRising = (values: number[]) => expect(values).toEqual([...values].sort((a, b) => a - b))

/**
 * Takes the members at index 0, step, 2 × step and so on, so a market with members gives at least
 * one, and a step of 1 takes them all.
 */
const sampleOf = ({ market }: StoppedMarket, code: string, step: number) =>
  market.universe.ofMarket(code).filter((_, index) => index % step === 0)

/**
 * Samples the three markets one by one rather than their joined list, so that a small one is not
 * skipped beside a large one.
 */
const bondsOf = (at: StoppedMarket) =>
  ['BONDCFES.FBR', 'XSHG.D.GBF', 'XSHE.D.CPF'].flatMap((code) => sampleOf(at, code, 17))

/** The calls of each underlying and last day by rising strike, each beside its put. */
function chainsOf({ market }: StoppedMarket) {
  // Compares with undefined because call is false for a put; a test for truth would lose the puts.
  const options = market.universe.all.filter(({ call }) => call !== undefined)
  const chains = new Map<string, Security[]>()
  for (const option of options) {
    // Type and multiplier belong to the key, else one strike could occur twice in a chain and a
    // call be paired with the put of another contract.
    const key = [option.underlying, option.expiry, option.type, option.kind.multiplier].join()
    // Appending keeps the order of universe.all. Nothing here sorts, so the rise of the strikes
    // within a chain rests on that order.
    chains.set(key, [...(chains.get(key) ?? []), option])
  }
  // The put is looked up within the same chain by equal strike. The ! relies on a put standing
  // beside every call; without one, the parity check would have nothing to read.
  return [...chains.values()].map((chain) =>
    chain
      .filter(({ call }) => call)
      .map((call) => ({
        call,
        put: chain.find((one) => !one.call && one.strike === call.strike)!,
      })),
  )
}

/**
 * The key becomes the title of the test. An entry runs in every scenario below, so it has to hold
 * ten years back and after prices were set as well as today.
 */
const invariants: Record<string, (at: StoppedMarket) => void> = {
  'a day begins where the last one ended, but for a right that is gone'({ market }) {
    const { closes, moment, universe } = market
    // Securities with pricing or parts take their prices from elsewhere; here the concern is those
    // whose closes follow from their own day before.
    const walking = universe.listedSoFar.filter(({ pricing, parts }) => !pricing && !parts)
    for (const security of walking) {
      const { dayIndex } = moment(security)
      // On the day of a right the previous close may differ from the last close, so these days are
      // excused.
      const rights = new Set(closes.exRightsUntil(security, dayIndex).map((one) => one.dayIndex))
      // Goes back 300 days at most, and starts one day after the listing because the loop asks for
      // the close of day - 1. Listed on day 900 and now on day 1000, it starts at 901.
      const first = Math.max(dayIndex - 300, listingIndex(security) + 1)
      for (let day = first; day <= dayIndex; day++) {
        const isHeld = closes.previousClose(security, day) === closes.closeOf(security, day - 1)
        // Reaches expect only when the rule breaks, so up to 301 days for each security cost no
        // assertion apiece.
        if (!isHeld && !rights.has(day)) expect.fail(`${keyOf(security)} on day ${day}`)
      }
    }
  },

  'no price moves without a deal'(at) {
    const { market } = at
    // Shares without a price today have no path worth following, and the first 300 keep the beat
    // by beat loop short.
    const shares = market.universe.listedSoFar
      .filter((one) => !one.pricing && one.region >= 0 && market.quote(one).hasPrice)
      .slice(0, 300)
    for (const security of [...shares, ...sampleOf(at, 'XZCE-O', 20)]) {
      const { path, moment } = market.quote(security)
      for (const minute of [30, 31, 32]) {
        // A minute starts from path.prices[minute] with nothing traded, so a first beat without a
        // deal must still show exactly that price.
        let before = { last: path.prices[minute]!, volume: 0 }
        for (let beat = 1; beat <= beatsPerMinute; beat++) {
          const now = partOfMinute(security, moment.dayIndex, path, minute, beat)
          // Volume adds up over the beats of a minute. An unchanged volume means that no deal came
          // between two beats, and then the price must be the same too.
          if (now.volume === before.volume) expect(now.last, security.name).toBe(before.last)
          before = now
        }
      }
    }
  },

  'the first deal opens a day, and the last one stands, however few there are'({ market }) {
    const { ofMarket, all } = market.universe
    const meansOfMonths = all.filter((one) => isFuture(one) && one.code.endsWith('000'))
    for (const security of [...meansOfMonths, ...ofMarket('XHKG-M')]) {
      const { hasPrice, open, last, moment } = market.quote(security)
      // Without a price there need be no ticks, and deals[0]! below would be undefined.
      if (!hasPrice) continue
      const deals = ticksOf(market, security, moment.dayIndex)
      const [first, latest] = [deals[0]!, deals.at(-1)!]
      // With a single deal, first and latest are the same tick, so open and last must then be
      // equal.
      expect([first.price, latest.price], keyOf(security)).toEqual([open, last])
      expect(Math.min(...deals.map(({ volume }) => volume)), keyOf(security)).toBeGreaterThan(0)
    }
  },

  'what nobody deals in has no volume at any time'({ market }) {
    const { all } = market.universe
    const measures = all.filter(({ kind, pricing, parts }) => !kind.volume && !pricing && !parts)
    // Makes sure that the filter still finds measures; over an empty list the loop below would
    // pass without checking anything.
    expect(measures.map(({ market: of }) => of)).toContain('XHKG-I')
    for (const measure of measures)
      expect(Math.max(...market.quote(measure).path.volumes), keyOf(measure)).toBe(0)
  },

  'behind a break a future opens where its commodity has come to'({ source, securityOf }) {
    // Three futures on three past days give nine gaps.
    const gaps = ['CU888.XSGE', 'AU888.XSGE', 'SC888.XINE'].flatMap((key) => {
      const future = securityOf(key)
      const { dayIndex } = source.market.moment(future)
      return [1, 2, 3].map((back) => {
        const bars = source.bars.minuteBars(future, dayIndex - back, 1)
        // The last four digits of a bar's time are its clock: 202612220901 leaves 901, the first
        // bar of the morning. The futures chosen need a bar before it in the same day's list, as
        // the gap is measured from that bar's close.
        const first = bars.findIndex(({ time }) => time % 10_000 === 901)
        const { open, high, low } = bars[first]!
        expectWithin(open, low, high)
        return Math.abs(open / bars[first - 1]!.close - 1)
      })
    })
    // One gap of the nine has to exceed 0.2 per cent. A close of 100,000 followed by an open of
    // 100,250 gives 0.0025 and is enough.
    expect(Math.max(...gaps)).toBeGreaterThan(0.002)
  },

  'a far option deals now more and now less'(at) {
    const [option] = at.market.universe.ofMarket('XZCE-O.O.CF')
    const { volumes } = at.market.path(option!, at.market.moment(option!).dayIndex)
    // Volumes add up over the day, so a minute's own is a difference. As the slice starts at index
    // 1, index i of the callback points at the minute before: the first result is volumes[1] -
    // volumes[0].
    const traded = Array.from(volumes.subarray(1, 200), (volume, i) => volume - volumes[i]!)
    expect(new Set(traded).size).toBeGreaterThan(10)
  },

  'whatever Hong Kong lists keeps to the steps of the price that it has come to'(at) {
    // prettier-ignore
    const steps = [[0.25, 0.001], [0.5, 0.005], [20, 0.01], [50, 0.02], [100, 0.05], [200, 0.1], [500, 0.2], [1000, 0.5], [9999, 1]]
    const shares = at.market.universe
      .ofMarket('XHKG-M')
      .filter((one) => at.market.quote(one).hasPrice)
    expect(shares.length).toBeGreaterThan(100)
    for (const share of shares)
      for (const field of ['last_px', 'high_px', 'preclose_px', 'bid_price2', 'offer_price2']) {
        const price = at.read(keyOf(share), field)
        // The first bound above the price decides, so a price equal to a bound takes the next row:
        // 19.98 is 1998 steps of 0.01, while 20 is 1000 steps of 0.02.
        const count = price / steps.find(([below]) => price < below!)![1]!
        // A field that reads 0 is skipped.
        if (price) expectNear(count, Math.round(count), 1e-6, `${share.name} ${field} ${price}`)
      }
  },

  'crosses multiply out, onshore and abroad'({ read }) {
    const onshore = (pair: string) => read(`${pair}.T.FXCFES`)
    const abroad = (pair: string) => read(`${pair}.ZIVE.RDNQ`)
    expectNear(onshore('EURUSD') * onshore('USDCNY'), onshore('EURCNY'), 0.0012)
    // The yen is quoted per hundred, hence the factor: 7.2 yuan and 150 yen to the dollar make 4.8
    // yuan for 100 yen.
    expectNear((100 * onshore('USDCNY')) / onshore('USDJPY'), onshore('JPYCNY'), 0.0008)
    expectNear(abroad('EURUSD') / abroad('GBPUSD'), abroad('EURGBP'), 0.0003)
    // Both places share this pair's price, so no tolerance is given.
    expect(abroad('EURUSD')).toBe(onshore('EURUSD'))
  },

  'prices and orders keep to the steps of their exchange'({ read }) {
    const steps = {
      'IF888.CCFX': 0.2,
      'CU888.XSGE': 10,
      'TS888.CCFX': 0.002,
      'RU888.XSGE': 5,
      '00700.XHKG-M': 0.2,
    }
    for (const [key, step] of Object.entries(steps))
      for (const field of ['last_px', 'high_px', 'open_px', 'preclose_px', 'up_px', 'bid_price3']) {
        // A price on the grid is a whole number of steps; the tolerance of 1e-6 just absorbs the
        // float error of dividing by steps such as 0.2 or 0.002.
        const count = read(key, field) / step
        expectNear(count, Math.round(count), 1e-6, `${key} ${field}`)
      }
  },

  'pegs hold'({ read }) {
    expectWithin(read('USDHKD.ZIVE.RDNQ'), 7.75, 7.85)
    expectNear(read('USDCNH.ZIVE.RDNQ'), read('USDCNY.T.FXCFES'), 0.02)
  },

  'a forward earns abroad what the curves say'({ market, minute }) {
    const { currencies, curves } = market.models
    for (const years of [0.08, 1, 3]) {
      const premium =
        currencies.forward('USDCNY', years)(minute) / currencies.spot('USDCNY')(minute)
      // A premium below 1 means that the dollar is cheaper forward than at spot, which goes with
      // dollar rates above yuan rates.
      expect(premium).toBeLessThan(1)
      const yuanGrowth = (1 + curves.of('CNY').at(years, minute) / 100) ** years
      // Solves covered interest parity for the dollar rate. Over one year, yuan at 2 per cent and
      // a premium of 0.98 give 1.02 / 0.98, so 4.08 per cent.
      const implied = ((yuanGrowth / premium) ** (1 / years) - 1) * 100
      expectNear(implied, curves.of('USD').at(years, minute), 1e-6)
    }
  },

  'a bid lies below its offer'({ read, market }) {
    const bond = keyOf(market.universe.ofMarket('BONDCFES.FBR')[0]!).replace('.T.', '.Q.')
    // Position in the array is the number of the group: 2 holds the bid and 3 the offer.
    const sides = (key: string) => read<{ last_px: number }[]>(key, 'business_data_grp')
    const forward = keyOf(market.universe.ofMarket('BONDCFES.FBSR')[0]!).replace('.T.', '.Q.')
    for (const key of ['USDCNY.Q.FXCFES', 'USDJPY.ZIVE.RDNQ', 'AU9999.Q.AUCFES', bond, forward]) {
      expect(sides(key)[2]!.last_px, key).toBeLessThan(sides(key)[3]!.last_px)
    }
    // Groups 6 and 7 of a bond must run the other way, as figures do that fall when a price rises.
    expect(sides(bond)[6]!.last_px).toBeGreaterThan(sides(bond)[7]!.last_px)
  },

  'a metal has one price in Shanghai, London and spot'({ read }) {
    const yuan = read('USDCNY.T.FXCFES')
    // Dollars per ounce become yuan per gram: 2,000 dollars at 7 yuan are 14,000 yuan an ounce, or
    // about 450 a gram.
    const gold = (read('AUD.C.S.XLME') * yuan) / gramsPerOunce
    expectNear(read('AU9999.T.AUCFES') / gold, 1, 0.0003)
    expectNear(read('AU888.XSGE') / gold, 1, 0.012)
    expectNear(read('BC888.XINE') / (read('CAD.3M.S.XLME') * yuan), 1, 0.015)
  },

  "London's ways of trading have one price, and its announcements stay by it"({ read }) {
    const london = (code: string) => read(`CAD.${code}.XLME`)
    for (const code of ['3M.IQ', '3M.K2']) expectNear(london(code) / london('3M.S'), 1, 0.001)
    expectNear(london('C-3M.S'), london('C.S') - london('3M.S'), 10)
    // Both fields are strings, of which parseFloat takes the leading number. Where there is none
    // it gives NaN, and the comparison below fails.
    const [bid = 0, offer = 0] = ['bid_grp', 'offer_grp'].map((side) =>
      parseFloat(read<string>('CAD.3M.OF.XLME', side)),
    )
    expect(bid).toBeLessThan(offer)
    expectNear(offer / london('3M.S'), 1, 0.05)
  },

  'the gold exchange stays by the futures'({ read }) {
    expectNear(read('AUTD.SHGE') / read('AU888.XSGE'), 1, 0.012)
    expectNear(read('AGTD.SHGE') / read('AG888.XSGE'), 1, 0.012)
  },

  'a commodity index moves as its futures do'({ read }) {
    // A ratio to the previous close, 1.01 for a rise of one per cent, so that an index and its
    // futures compare whatever their levels.
    const change = (key: string) => read(key) / read(key, 'preclose_px')
    const metals = [change('AU888.XSGE'), change('AG888.XSGE')]
    // A weighted mean of the two metals cannot leave the range between their changes, whatever the
    // weights; 0.001 is left for rounding.
    for (const key of ['606001.CCI', 'GJS.DRAQ-I'])
      expectWithin(change(key), Math.min(...metals) - 0.001, Math.max(...metals) + 0.001, key)
    expectNear(change('608010.CCI'), change('T9888.CCFX'), 0.0005)
  },

  'a convertible costs more than its payments, and so yields less than they do'(at) {
    const traded = sampleOf(at, 'XSHG.D.CCF', 2).filter((one) => at.market.quote(one).hasPrice)
    expect(traded.length).toBeGreaterThan(5)
    for (const security of traded) {
      const read = (field: string) => at.read(keyOf(security), field)
      const premium = read('straight_bond_premium_rate')
      expect(premium).toBeGreaterThan(0)
      // The premium is in per cent of the bare bond's value: 100 with a premium of 20 makes 120.
      expectNear(read('straight_bond_value') * (1 + premium / 100), read('last_px'), 0.02)
      // The last price less the net price is the accrued interest, which runs from nothing up to
      // one coupon.
      expectWithin(read('last_px') - read('net_price'), -0.001, security.bond!().coupon)
      const fair = at.market.models.bonds.fairYield(security.bond!(), at.minute)
      expect(read('last_yield_ratio')).toBeLessThan(fair)
    }
  },

  'an index future stays by its index'(at) {
    for (const future of sampleOf(at, 'CCFX.FF.INDEX.HS300', 1)) {
      expectNear(at.read(keyOf(future)) / at.read('000300.XSHG'), 1, 0.01, future.code)
    }
  },

  'the months lie on one curve, the main contract is the most held, the index their mean'(at) {
    // Drops what has no expiry, so that a continuous contract is not compared with itself.
    const months = sampleOf(at, 'XSGE.FC.REBAR', 1).filter(({ expiry }) => expiry)
    const prices = months.map((month) => at.read(keyOf(month)))
    const held = months.map((month) => at.read(keyOf(month), 'amount'))
    // The curve may slope either way. First and last month tell which, and falling prices are
    // negated, so one check for a steady rise serves both.
    expectRising(prices[0]! < prices.at(-1)! ? prices : prices.map((price) => -price))
    expect(at.read('RB888.XSGE')).toBe(prices[held.indexOf(Math.max(...held))])
    expect(at.read('RB888.XSGE', 'amount')).toBe(Math.max(...held))
    // Weights by open interest: 3000 with 1 held and 3100 with 3 held average 3075.
    const weighted = prices.reduce((sum, price, index) => sum + price * held[index]!, 0)
    expectNear(at.read('RB000.XSGE'), weighted / held.reduce((a, b) => a + b), 2)
  },

  'the leader of a sector is the member that has risen most'({ read, sectors, securityOf }) {
    const members = sectors.membersOf(securityOf('801010.VEPUHS'))
    const rises = new Map(
      members.map((one) => [one.name, read<number>(keyOf(one), 'px_change_rate')]),
    )
    const [, name = ''] = read<string>('801010.VEPUHS', 'rise_grp').split(',')
    // Compares rises rather than names, so either of two members with the same top rise may lead.
    expect(rises.get(name)).toBe(Math.max(...rises.values()))
  },

  'a spread is that of its legs'({ read }) {
    expectNear(read('HC-RB.TQRM-IPS'), read('HC888.XSGE') - read('RB888.XSGE'), 3)
    // Copper costs whole tens of yuan in Shanghai, and whole half dollars in London.
    expectNear(read('CAD_CU-R.TQRM-DIS'), read('CU888.XSGE') / read('CAD.3M.S.XLME'), 0.0015)
  },

  'the money rates lie together'({ read }) {
    const rates = ['DR007', 'R007', 'FR007'].map((code) => read(`${code}.MMCFES`))
    for (const rate of rates) expectNear(rate, read('CNYSHIBOR3M.MMCFES'), 0.45)
    expect(rates[0]).toBeLessThan(rates[1]!)
  },

  "a repo's second group is the weighted mean of its deals"({ read, market, securityOf }) {
    const { path, minute } = market.quote(securityOf('R007.MMCFES'))
    const [, deals, mean] = read<Record<string, number>[]>('R007.MMCFES', 'business_data_grp')
    // A deal turns over its volume times the rate in per cent, so the division is undone by 100:
    // 1,000 at 1.5 turn over 15, and 15 / 1,000 × 100 is 1.5.
    expectNear(mean!.last_px!, (path.turnovers[minute]! / path.volumes[minute]!) * 100, 0.0003)
    expectWithin(mean!.last_px!, deals!.low_px!, deals!.high_px!)
  },

  "a repo's deals and their means have the same moments"({ market, securityOf }) {
    const repo = securityOf('R007.MMCFES')
    const [deals, means] = [1, 2].map((type) =>
      ticksOf(market, market.universe.groupOf(repo, type)!, market.moment(repo).dayIndex).map(
        ({ time }) => time,
      ),
    )
    expect(means).toEqual(deals)
  },

  'the loan prime rate has one bar a month, whose date its quote bears'({ read, source, minute }) {
    const key = 'LPR1Y.MMCFES'
    const date = read(key, 'market_date')
    expectWithin(date % 100, 20, 22)
    // At most five days may lie between the rate's date and today, so the scenarios below need
    // dates shortly after the 20th of a month.
    expectWithin(Math.floor(minute / DAY) - dayOfDate(date), 0, 5)
    expect(read('LPR5Y.MMCFES')).toBeGreaterThan(read(key))
    const bars = candles(source, { prod_code: key, data_count: 13, fields: 'close_px' })[
      key
    ] as number[][]
    // On the market of ten years ago the quote still has a date but no bars are expected, and the
    // remaining checks do not apply.
    if (date < 20200101) return expect(bars).toEqual([])
    // Dropping the last two digits leaves year and month, so thirteen different values mean one
    // bar for each month.
    expect(new Set(bars.map(([time]) => Math.floor(time! / 100))).size).toBe(13)
    // Thirteen monthly bars span one year, and the day of the month may vary by two: from 20261221
    // the earliest allowed is 20251219.
    expect(bars[0]![0]).toBeGreaterThanOrEqual(date - 10_002)
    expect(bars.at(-1)).toEqual([date, read(key)])
    expect(bars.at(-2)![1]).toBe(read(key, 'preclose_px'))
  },

  'an index moves in every minute, also in one that ends where it began'({ market, securityOf }) {
    for (const key of ['000016.XSHG', '000300.XSHG', '000905.XSHG', '399001.XSHE', '399006.XSHE']) {
      const { highs, lows } = market.quote(securityOf(key)).path
      // The slice starts at minute 1, so i + 1 finds the same minute in lows. A result of -1 says
      // that no minute of the first 120 had equal high and low.
      const still = highs.subarray(1, 121).findIndex((high, i) => high === lows[i + 1])
      expect(still, key).toBe(-1)
    }
  },

  'a sector index moves as its members do'({ read, sectors, securityOf }) {
    const worth = (field: string) =>
      sectors.membersOf(securityOf('801080.XBHS')).reduce((sum, member) => {
        // A member without a deal today counts at its previous close in both sums, and so adds no
        // change.
        const [key, isTrading] = [keyOf(member), read(keyOf(member), 'business_amount') > 0]
        return sum + read(key, isTrading ? field : 'preclose_px') * member.floating
      }, 0)
    const change = (worth('last_px') / worth('preclose_px') - 1) * 100
    expectNear(read('801080.XBHS', 'px_change_rate'), change, 0.2)
    expect(read('801080.VEPUHS')).toBe(read('801080.XBHS'))
  },

  'a bond at par yields its coupon, and price and yield give each other back'(at) {
    const today = Math.floor(at.minute / DAY)
    const traded = bondsOf(at).filter((one) => at.market.quote(one).hasPrice)
    expect(traded.length).toBeGreaterThan(50)
    for (const security of traded) {
      const bond = security.bond!()
      // Priced at 100 on the day of issue, a bond must yield its coupon, which ties the formula to
      // a known point.
      expectNear(yieldOfPrice(bond, 100, bond.issued), bond.coupon, 1e-6, security.name)
      const [price, rate] = [at.read(keyOf(security)), at.read(keyOf(security), 'last_px_ytm')]
      const tick = 1 / unitOf(security)
      const years = yearsLeft(bond, today)
      // Price and yield are both rounded. A yield off by one tick shifts the price by up to about
      // as many ticks as years are left, plus one for the price's own rounding. With five years
      // and a tick of 0.0001 that allows 0.0006 here and 0.00012 for the yield below.
      expectNear(netPrice(bond, rate, today), price, tick * (1 + years), security.name)
      expectNear(yieldOfPrice(bond, price, today), rate, tick * (1 + 1 / years), security.name)
    }
  },

  'valuers differ by a basis point or two, and deals lie near them'(at) {
    const today = Math.floor(at.minute / DAY)
    let [deals, farOff, uncleared] = [0, 0, 0]
    for (const security of bondsOf(at)) {
      const values = valuers.map((by) =>
        at.market.models.bonds.valuation(security.bond!(), by, today),
      )
      // The third valuer may have no value for a bond. The count must end above zero, so that this
      // case stays covered.
      if (!values[2]) uncleared++
      for (const value of values) if (value) expectNear(value.yield, values[0]!.yield, 0.02)
      if (!at.market.quote(security).hasPrice) continue
      deals++
      // Single deals may stray more than 12 basis points from the first valuer, as long as they
      // are fewer than 5 in 100.
      if (Math.abs(at.read(keyOf(security), 'last_px_ytm') - values[0]!.yield) > 0.12) farOff++
    }
    expect(uncleared).toBeGreaterThan(0)
    expect(farOff / deals).toBeLessThan(0.05)
  },

  'calls fall with the strike, and parity holds'(at) {
    for (const chain of chainsOf(at)) {
      expectRising(chain.map(({ call }) => -at.read(keyOf(call))))
      const [first] = chain
      // Stands after the strike check on purpose of order: these chains must still fall with the
      // strike, but are left out of parity.
      if (first!.call.market === 'CCFX-O') continue
      const isOnFund = first!.call.type === 'O.ETF'
      const month = at.read<string>(keyOf(first!.call), 'underlying')
      // The first four letters of an option's market name the exchange of its future: XZCE-O gives
      // XZCE.
      const future = `${month}.${first!.call.market.slice(0, 4)}`
      const spot = at.read(isOnFund ? first!.call.underlying! : future)
      const years = (dayOfDate(first!.call.expiry!) - Math.floor(at.minute / DAY)) / 365
      const discount = Math.exp(
        (-at.market.models.curves.of('CNY').at(years, at.minute) / 100) * years,
      )
      for (const { call, put } of chain) {
        // A fund costs its spot price now, while a future is paid at expiry and so is discounted
        // like the strike. With a discount of 0.98 and a strike of 3.9, a price of 4 gives 0.178
        // on a fund and 0.098 on a future.
        const forward = (isOnFund ? spot : spot * discount) - call.strike! * discount
        // A quiet option is some seconds behind its future.
        expectNear(at.read(keyOf(call)) - at.read(keyOf(put)), forward, spot * 0.0015, call.name)
      }
    }
  },

  "an option's price gives back its volatility, and is its inner and time value"(at) {
    for (const option of sampleOf(at, 'XSHO', 1)) {
      const read = (field: string) => at.read(keyOf(option), field)
      // An option lives until 15:00 of its last day, minute 900, so its time runs down within the
      // day too.
      const years = (dayOfDate(option.expiry!) * DAY + 900 - at.minute) / DAY / 365
      const rate = at.market.models.curves.of('CNY').at(years, at.minute) / 100
      const terms = [at.read(option.underlying!), option.strike!, years] as const
      const price = getblackScholes(
        ...terms,
        read('implied_volatility'),
        rate,
        option.call ? 'call' : 'put',
      )
      expectNear(read('last_px'), price, 0.003, option.name)
      expectNear(read('inner_value') + read('time_value'), read('last_px'), 1e-9)
      // A put's delta is negative; the sign is turned so that one range serves both.
      expectWithin(read('delta_index') * (option.call ? 1 : -1), 0, 1)
      expectNear(read('px_change'), read('last_px') - read('prev_settlement'), 1e-9)
    }
  },

  'volatilities keep their levels'({ market, minute }) {
    const levels = {
      USDCNY: [0.03, 0.06],
      EURUSD: [0.07, 0.11],
      copper: [0.15, 0.4],
      'rate CNY': [0.006, 0.012],
    }
    for (const [name, [low = 0, high = 0]] of Object.entries(levels)) {
      for (const years of [0.02, 1, 10]) {
        expectWithin(market.models.surfaces(name).atTheMoney(years, minute), low, high, name)
      }
    }
  },

  'quote, ticks, minutes and day bar agree for a member of every type'({ market, bars }) {
    // Takes the first derived member with a price for each type. A type without one yields an
    // empty array, which flatMap drops.
    const derived = [...market.universe.byTypeCode.values()].flatMap(
      (members) =>
        members.find((one) => (one.pricing || one.parts) && market.quote(one).hasPrice) ?? [],
    )
    expect(derived.length).toBeGreaterThan(150)
    for (const security of derived) {
      const { open, high, low, last, volume, moment } = market.quote(security)
      const quoted = { key: keyOf(security), open, high, low, close: last, volume }
      const ticks = ticksOf(market, security, moment.dayIndex)
      const prices = ticks.map(({ price }) => price)
      expect({
        key: quoted.key,
        open: prices[0],
        high: Math.max(...prices),
        low: Math.min(...prices),
        close: prices.at(-1),
        volume: ticks.reduce((sum, tick) => sum + tick.volume, 0),
      }).toEqual(quoted)
      const joined = bars.join(bars.minuteBars(security, moment.dayIndex, 1))
      // Bars carry more fields than a quote, hence toMatchObject. The key is written in so that a
      // failure names the security.
      expect({ ...joined, key: quoted.key }).toMatchObject(quoted)
      expect({ ...bars.dayBar(security, moment.dayIndex), key: quoted.key }).toMatchObject(quoted)
      const before = bars.dayBar(security, moment.dayIndex - 1)
      if (before) expect(before.close, quoted.key).toBe(market.quote(security).previous)
    }
  },
}

/** Moves every sort of thing that walks by more than any tolerance above. */
function afterPricesWereSet(): StoppedMarket {
  const at = stoppedMarket({ date: 20261222 })
  const factors = {
    '000300.XSHG': 1.03,
    '000016.XSHG': 0.97,
    '600519.XSHG': 1.08,
    'USDCNY.T.FXCFES': 1.02,
    'EURUSD.ZIVE.RDNQ': 0.97,
    'CU888.XSGE': 1.04,
    'RB888.XSGE': 0.95,
    'AU9999.T.AUCFES': 1.03,
    'T9888.CCFX': 0.995,
  }
  for (const [key, factor] of Object.entries(factors)) {
    // What was computed before must not stay.
    for (const security of at.market.universe.ofMarket(at.securityOf(key).market))
      at.market.quote(security)
    // Reads just before it sets, so a factor applies to a price that earlier entries may already
    // have moved.
    at.setPrice(key, at.read(key) * factor)
  }
  return at
}

// The table holds functions, not markets, so nothing is built while tests are being collected, and
// one market's failure to build leaves the other scenarios running.
describe.each([
  ['today', () => stoppedMarket({ date: 20261223 })],
  ['a year ago', () => stoppedMarket({ date: 20251224 })],
  ['ten years ago, with another seed', () => stoppedMarket({ date: 20161222, seed: 5 })],
  ['after prices were set', afterPricesWereSet],
])('%s', (_, create) => {
  let at: StoppedMarket
  beforeAll(() => void (at = create()), 60_000)
  it.each(Object.entries(invariants))('%s', (_, check) => check(at), 60_000)
})

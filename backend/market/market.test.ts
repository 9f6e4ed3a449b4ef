/*
 * Builds simulated markets at chosen dates and times, sets prices or moves the clock, and checks
 * what quotes, candles, trends and fields tell afterwards. Setting a price and moving the clock
 * change a market for good, so tests that do either mostly build their own. Some groups share one
 * market made when the group is declared; among the shares, the test that moves the shared clock
 * has to stay last. Many expectations lean on the calendar, such as which day is a Friday or a
 * contract's last, so dates cannot be changed freely.
 */
import { describe, expect, it } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { findStockCategory } from '@/dictionaries/identity/category'
import { isOlder } from '@/dictionaries/time/order'
import { words } from '@/dictionaries/words'
import { trends } from '../quote/trends'
import { candles } from '../quote/history'
import { detailOf } from '../quote/markets'
import { stoppedMarket } from '../testing/market'
import { limitsOf, unitOf } from './history/closes'
import { isFree, listingIndex } from './history/tradedDays'
import { riskOf, netPrice } from './models/bonds'
import { keyOf, type Security, typeCodeOf } from './security'
import { stepAt } from './steps'
import { dateOfDay } from './time/calendar'
import type { Family } from './universe/family'

/**
 * A Friday: the tests that move the clock on by three days count on arriving at a Monday, and one
 * expects the 24th as the day of the last close.
 */
const date = 20261225

describe('a price that is set', () => {
  const keys = ['600519.XSHG', '000001.XSHG', 'CU888.XSGE', 'USDCNY.T.FXCFES', 'R007.MMCFES']

  it('keeps to the limit at which it was set', () => {
    const { market, read, securityOf, setPrice } = stoppedMarket({ date })
    setPrice('600519.XSHG', read('600519.XSHG', 'up_px'))
    const { path, previous, minute, security } = market.quote(securityOf('600519.XSHG'))
    // limitsOf gives the lower limit first and the upper one second.
    const [, limit] = limitsOf(security, previous)
    // Looks at the highs from the current minute on. The equality asks for two things: the limit
    // is reached, and nothing later in the day exceeds it.
    expect(Math.max(...path.highs.subarray(minute))).toBe(limit)
  })

  it.each([0, 1, 4, 31, 59])('shows at once, %i seconds into a minute', (seconds) => {
    const { market, read, securityOf, setPrice } = stoppedMarket({ date })
    // The shift counts on the clock standing 25 seconds into a minute, so 0 moves it back by 25
    // seconds and 59 on by 34.
    market.clock.set(market.clock.now() + (seconds - 25) * 1000)
    // Adds a security whose deals are rare, where a set price could otherwise wait for the next
    // deal before it shows.
    const dealt = market.universe.all.find((one) => one.kind.deals && market.quote(one).hasPrice)!
    for (const key of [...keys, keyOf(dealt), '10012123.XSHO']) {
      // The second factor works on the price that the first one left, so a security ends at 1.05 ×
      // 0.9, some 0.945 of where it began.
      for (const factor of [1.05, 0.9]) {
        const unit = unitOf(securityOf(key))
        // Rounds to the security's own unit, as a price between two units could not be read back
        // exactly. With a unit of 100, 1785.0525 becomes 1785.05.
        const price = Math.round(read(key) * factor * unit) / unit
        setPrice(key, price)
        expect([key, read(key)]).toEqual([key, price])
      }
    }
  })

  it.each(['600519.XSHG', '000300.XSHG', 'IF888.CCFX'])(
    'in the auction opens the day of %s',
    (key) => {
      const { market, read, setPrice } = stoppedMarket({ date, clock: '09:18' })
      // Whole yuan or points lie on the steps of all three keys, and a rise of 4 per cent stays
      // inside their daily limits.
      const price = Math.round(read(key, 'preclose_px') * 1.04)
      setPrice(key, price)
      // From 09:18 to 09:38, past the auction, so that the open is settled when it is read.
      market.clock.set(market.clock.now() + 20 * 60_000)
      expect(read(key, 'open_px')).toBe(price)
    },
  )

  it('is where the next day goes on', () => {
    const { market, read, setPrice } = stoppedMarket({ date })
    setPrice('000300.XSHG', 6000)
    market.clock.set(market.clock.now() + 3 * 86_400_000)
    // Only the index was set; its future has to follow. One digit in toBeCloseTo allows a drift of
    // less than 5 per cent over the new day.
    for (const key of ['000300.XSHG', 'IF888.CCFX']) expect(read(key) / 6000).toBeCloseTo(1, 1)
  })

  it('is counted among the rising members at once', () => {
    const { sectors, securityOf, read, setPrice } = stoppedMarket({ date })
    const index = '801080.XBHS'
    const before = read(index, 'rise_count')
    const keys = sectors.membersOf(securityOf(index)).map(keyOf)
    // Starts from a member that falls, as one that already rises would leave the count unchanged.
    const falling = keys.find((key) => read(key, 'px_change') < 0)!
    setPrice(falling, read(falling, 'up_px'))
    expect(read(index, 'rise_count')).toBe(before + 1)
  })

  it('moves the curve, and the bonds on it, with a treasury future', () => {
    const { market, read, setPrice } = stoppedMarket({ date })
    // Picks a bond whose kind has no chance of rare deals, which passes over the kind that is made
    // of quotes.
    const bond = keyOf(market.universe.ofMarket('BONDCFES.FBR').find(({ kind }) => !kind.deals)!)
    const before = read(bond, 'last_px_ytm')
    setPrice('T9888.CCFX', read('T9888.CCFX') * 0.99)
    // One per cent of a bond of some six years' duration.
    expect(read(bond, 'last_px_ytm') - before).toBeCloseTo(0.16, 1)
  })

  it('moves what is made of it, and leaves the past alone', () => {
    const { read, setPrice } = stoppedMarket({ date: 20261223 })
    const followers = ['801080.XBHS', 'CAD.3M.S.XLME', 'CU2706.XSGE']
    // Keeps the last price and the open of each follower from before the change, in the order of
    // followers.
    const before = followers.map((key) => [read(key), read(key, 'open_px')])
    for (const key of ['600519.XSHG', 'CU888.XSGE']) setPrice(key, read(key) * 1.05)
    followers.forEach((key, index) => {
      expect(read(key) / before[index]![0]!, key).toBeGreaterThan(1.02)
      // The open lies before the moment of the change and must stay the same to the last digit.
      expect(read(key, 'open_px')).toBe(before[index]![1])
    })
  })
})

describe('shares', () => {
  // Built once for the group. The three tests share it and its clock, which the last of them moves
  // on.
  const { market, read } = stoppedMarket({ date, clock: '15:01', securities: 5500 })
  const { closes, universe } = market
  const shares = universe.listedSoFar.filter(({ region, type }) => region >= 0 && type !== 'ESB')
  const today = market.moment(shares[0]!).dayIndex

  it('reach their limits by the dozen, on bad days the lower one', () => {
    const moods = closes.marketReturnsOf('china')
    for (let day = today - 20; day <= today; day++) {
      // A free share has no limits on that day and would distort the count.
      const ends = shares
        .filter((share) => !isFree(share, day))
        .map((share) =>
          limitsOf(share, closes.previousClose(share, day)).indexOf(closes.closeOf(share, day)),
        )
      // An end is 0 at the lower limit, 1 at the upper and -1 in between, so the two counts leave
      // out shares that closed inside their limits.
      const [down, up] = [0, 1].map((side) => ends.filter((end) => end === side).length)
      expect(down! + up!).toBeGreaterThan(25)
      expect(down! + up!).toBeLessThan(250)
      // Tests the direction just on days when the market moved by more than 1.2. At -1.5, for
      // example, more shares must end at the lower limit than at the upper, or as many.
      if (Math.abs(moods[day]!) > 1.2) expect(up! > down!).toBe(moods[day]! > 0)
    }
  })

  it('mostly stay at a limit once they have got there', () => {
    let [reached, stayed] = [0, 0]
    for (let day = today - 4; day <= today; day++) {
      for (const share of shares) {
        if (isFree(share, day)) continue
        const { previous, prices } = market.path(share, day)
        // The first price of the day that equals either limit; a share that touches both is judged
        // by the one it met first.
        const limit = prices.find((price) => limitsOf(share, previous).includes(price))
        if (!limit) continue
        reached++
        // Counts a share as staying when every price from that first touch to the end of the day
        // is the limit. One step away from it is enough to fail.
        if (prices.subarray(prices.indexOf(limit)).every((price) => price === limit)) stayed++
      }
    }
    expect(stayed / reached).toBeGreaterThan(0.35)
    expect(stayed / reached).toBeLessThan(0.75)
  })

  it('have no limit for their first five days, and are named after them', () => {
    // A function rather than a list, so that names are matched afresh whenever it is called.
    const newOnes = () => shares.filter(({ name }) => /^[NC]/.test(name))
    // Sorting the first letters makes the order of listing irrelevant: one share is on its first
    // day and four are on their second to fifth.
    expect(
      newOnes()
        .map(({ name }) => name[0])
        .toSorted()
        .join(''),
    ).toBe('CCCCN')
    for (const share of newOnes()) expect(read(keyOf(share), 'up_px')).toBe(NO_VALUE)
    const first = newOnes().find(({ name }) => name.startsWith('N'))!
    expect(read(keyOf(first), 'px_change_rate')).toBeGreaterThan(20)
    expect(read(keyOf(first), 'turnover_ratio')).toBeGreaterThan(10)
    market.clock.set(market.clock.now() + 3 * 86_400_000)
    // The value is not used. The read lets the market meet the new day before the name of the same
    // object is looked at.
    read(keyOf(first))
    // Monday is the share's second day of trading, so N has given way to C.
    expect(first.name[0]).toBe('C')
  })
})

it('a mixed fund has no leaps of its own: it holds many shares', () => {
  const { market, securityOf } = stoppedMarket({ date })
  // Asks for the codes 000001 to 000050. Codes without a fund drop out, and so do funds with
  // pricing of their own, whose closes follow from something else.
  const funds = Array.from({ length: 50 }, (_, index) =>
    securityOf(`${String(index + 1).padStart(6, '0')}.OF`),
  ).filter((fund) => fund && !fund.pricing)
  expect(funds.length).toBeGreaterThan(30)
  const today = market.moment(funds[0]!).dayIndex
  // Stops before today, whose close is still to come at this time of day.
  for (let day = today - 250; day < today; day++) {
    const changes = funds.map(
      (fund) => market.closes.closeOf(fund, day) / market.closes.previousClose(fund, day) - 1,
    )
    // The gap between the best and the worst fund of a day, so a move that they share cancels out.
    // Changes of 2 and -1.5 per cent are 0.035 apart and pass.
    const spread = Math.max(...changes) - Math.min(...changes)
    expect(spread, `${day}`).toBeLessThan(0.04)
  }
})

it('a new share moves no index of its members until it has found its price', () => {
  const { market } = stoppedMarket({ date })
  const { closes, universe } = market
  const plates = universe.listedSoFar.filter(({ market, parts }) => market === 'VEPUHS' && parts)
  const today = market.moment(plates[0]!).dayIndex
  let newMembers = 0
  for (const plate of plates) {
    const members = plate.parts!().map(({ member }) => member)
    for (let day = today - 24; day <= today; day++) {
      const growthOf = (one: Security) => closes.closeOf(one, day) / closes.closeOf(one, day - 1)
      // Growth factors of the members that are past their free days; the free ones are what the
      // plate must not feel.
      const others = members.filter((member) => !isFree(member, day)).map(growthOf)
      // Without a free member on that day there is nothing to test.
      if (others.length === members.length) continue
      // Counts pairs of plate and day, not shares: one new share in three plates over five days
      // counts fifteen times.
      newMembers++
      const growth = growthOf(plate)
      // A mean lies between the smallest and the greatest growth of the other members. The 1
      // stands in where there are no others, and then the plate may not move; 1e-4 is left for
      // rounding.
      expect(growth, plate.name).toBeLessThan(Math.max(1, ...others) + 1e-4)
      expect(growth, plate.name).toBeGreaterThan(Math.min(1, ...others) - 1e-4)
      // For the last five days the path within the day is checked as well, since it has to end at
      // the close that the daily series tells.
      if (day > today - 5)
        expect(market.path(plate, day).prices.at(-1)).toBe(closes.closeOf(plate, day))
    }
  }
  expect(newMembers).toBeGreaterThan(100)
})

it('contracts on an index are traded on their last day, and gone on the next', () => {
  // The third Friday of January 2027, the last day of the contracts 2701.
  const { market, read } = stoppedMarket({ date: 20270115, clock: '14:00' })
  const listed = () => [
    market.universe.ofMarket('CCFX').some(({ code }) => code === 'IF2701'),
    market.universe.ofMarket('CCFX-O').some(({ code }) => code.startsWith('IO2701')),
  ]
  expect(listed()).toEqual([true, true])
  expect(read('IF888.CCFX')).toBe(read('IF2701.CCFX'))
  // On its last afternoon the future has come to within 0.05 per cent of its index.
  expect(read('IF2701.CCFX') / read('000300.XSHG')).toBeCloseTo(1, 3)
  // Moves on to 21:00 of the same day. Trading is over, but the main contract must still be
  // measured as the old month is.
  market.clock.set(market.clock.now() + 7 * 3_600_000)
  expect(read('IF888.CCFX', 'px_change')).toBe(read('IF2701.CCFX', 'px_change'))
  // Seven of the 72 hours have passed already; the remaining 65 lead to Monday at 14:00.
  market.clock.set(market.clock.now() + (3 * 24 - 7) * 3_600_000)
  expect(read('IF888.CCFX')).toBe(read('IF2702.CCFX'))
  expect(read('IF888.CCFX', 'px_change')).toBe(read('IF2702.CCFX', 'px_change'))
  expect(listed()).toEqual([false, false])
})

it('a main contract changes with the next session, and is measured as its new month is', () => {
  const { market, read } = stoppedMarket({ date: 20261231, clock: '15:01' })
  // The settlement is compared too, so that a changed main contract is measured from its new
  // month's settlement and not from that of the month it left.
  const of = (code: string) =>
    ['last_px', 'amount', 'prev_settlement'].map((field) => read(`${code}.XSGE`, field))
  const [closed, month] = [of('CU888'), of('CU2702')]
  expect(closed).toEqual(month)
  // No night leads over the new year.
  market.clock.set(market.clock.now() + 6 * 3_600_000)
  // At 21:01 the main contract is still the old one, since the change waits for a session and not
  // for an hour of the clock.
  expect(of('CU888')).toEqual(closed)
  // 3.6 days after Thursday 21:01 is Monday at about 11:25, within the first session of the year.
  market.clock.set(market.clock.now() + 3.6 * 86_400_000)
  expect(of('CU888')).toEqual(of('CU2703'))
})

describe('futures', () => {
  const { market, securityOf } = stoppedMarket({ date })

  function returnsOf(key: string): number[] {
    const security = securityOf(key)
    // Counts back from the security's current day, where 0 would be today.
    const close = (back: number) =>
      market.closes.closeOf(security, market.moment(security).dayIndex - back)
    // 700 daily log returns, newest first. They start with yesterday's close over the one before,
    // because today's has not come about yet.
    return Array.from({ length: 700 }, (_, back) => Math.log(close(back + 1) / close(back + 2)))
  }

  // Expects two lists of one length, in which the same position means the same day.
  const dot = (a: number[], b: number[]) => a.reduce((sum, value, i) => sum + value * b[i]!, 0)

  it.each([
    ['AU888.XSGE', 'AG888.XSGE', 0.5, 0.8],
    ['RB888.XSGE', 'I9888.XDCE', 0.5, 0.8],
    ['J9888.XDCE', 'JM888.XDCE', 0.5, 0.8],
    ['RB888.XSGE', 'M9888.XDCE', -0.15, 0.15],
  ])('%s and %s correlate between %f and %f', (first, second, low, high) => {
    const [a, b] = [returnsOf(first), returnsOf(second)]
    // Correlation without taking off the means, which are tiny beside the daily swings and hardly
    // shift the result.
    const correlation = dot(a, b) / Math.sqrt(dot(a, a) * dot(b, b))
    expect(correlation).toBeGreaterThan(low)
    expect(correlation).toBeLessThan(high)
  })
})

it.each([20261225, 20270104])('options that trade on %i have been listed', (day) => {
  const { market } = stoppedMarket({ date: day })
  const options = market.universe.all.filter(({ call }) => call !== undefined)
  // An option is early when its listing lies after the current day of its own calendar.
  const early = options.filter((option) => listingIndex(option) > market.moment(option).dayIndex)
  expect(options.length).toBeGreaterThan(300)
  // Comparing names rather than a count makes a failure show which options are at fault.
  expect(early.map(({ name }) => name)).toEqual([])
})

it('an auction has prices on the steps of its market', () => {
  const { market } = stoppedMarket({ date: 20261224, clock: '09:10' })
  // quote is handed over as a bare function, so it has to work without its object.
  const quotes = market.universe.ofMarket('XHKG-M.ES').map(market.quote)
  const settling = quotes.filter(({ status, hasPrice }) => status === 'OCALL' && hasPrice)
  expect(settling.length).toBeGreaterThan(100)
  // A remainder of 0 drops out of the filter, which leaves the prices that miss their step.
  const off = settling.filter(({ security, last }) => last % stepAt(security, last))
  expect(off.map(({ security }) => security.name)).toEqual([])
})

it('the last minute of a share has the one price of its auction', () => {
  const { source } = stoppedMarket({ date, clock: '15:30' })
  const params = { candle_period: 1, data_count: 3, get_type: 'offset' }
  const fields = 'open_px,high_px,low_px,close_px'
  const rows = candles(source, { ...params, prod_code: '600519.XSHG', fields })['600519.XSHG']!
  // The first column is the time. A set of the other four has size 1 when open, high, low and
  // close are equal.
  const prices = rows.map((row) => new Set(row.slice(1)))
  expect(prices.map(({ size }) => size)).toEqual([1, 1, 1])
  // The last bar is flat like the two before it, but at a new price, which the closing auction has
  // found.
  expect(prices[2]).not.toEqual(prices[1])
})

describe('bonds', () => {
  const { market, source } = stoppedMarket({ date })
  const interbank = market.universe.ofMarket('BONDCFES.FBR')

  it('have terms that fit their names, and are alive', () => {
    const issuers: [RegExp, string][] = [
      [/^\d\d附息国债/, '中华人民共和国财政部'],
      [/^\d\d国开/, '国家开发银行'],
    ]
    for (const { name, bond } of interbank) {
      const { issuer, issued, matures } = bond!()
      // The year of issue is the beginning of the name: 20250315 gives 25, so the name must start
      // with 25.
      expect(String(dateOfDay(issued)).slice(2, 4)).toBe(name.slice(0, 2))
      expect(dateOfDay(matures), name).toBeGreaterThan(date)
      // Works in both directions: a name of this pattern needs this issuer, and a bond of this
      // issuer needs a name of this pattern.
      for (const [pattern, wanted] of issuers) expect(issuer === wanted).toBe(pattern.test(name))
    }
  })

  it('have no bar before their issue', () => {
    const young = interbank[0]!
    const rows = candles(source, { prod_code: keyOf(young), fields: 'close_px' })[keyOf(young)]!
    expect(rows.length).toBeGreaterThan(0)
    expect(rows[0]![0]).toBeGreaterThanOrEqual(dateOfDay(young.bond!().issued))
  })

  it('are priced as a textbook prices them', () => {
    // Five years of 365 days with a yearly coupon of 5, valued on the day of issue, so that no
    // accrued interest blurs the figures.
    const bond = { issued: 0, matures: 1825, years: 5, coupons: 5, coupon: 5 }
    expect(netPrice(bond, 6, 0)).toBeCloseTo(95.7876, 4)
    // At a yield of zero nothing is discounted, and the price is the plain sum of five coupons of
    // 5 and the 100 paid back.
    expect(netPrice(bond, 0, 0)).toBeCloseTo(125, 9)
    const { duration, modifiedDuration, convexity } = riskOf(bond, 6, 0)
    expect(duration).toBeCloseTo(4.5347, 4)
    // The modified duration is the duration divided by one plus the yield: 4.5347 / 1.06 is 4.278.
    expect(modifiedDuration).toBeCloseTo(4.278, 3)
    expect(convexity).toBeCloseTo(23.44, 1)
  })
})

it('lists no further types that terminals take for shares of Shanghai, as all that they do not know', () => {
  const { universe } = stoppedMarket({ date }).market
  const markets = new Set(universe.families.map(({ market }) => market))
  const types = [...markets].flatMap((market) => universe.ofMarket(market).map(typeCodeOf))
  // A type for which the dictionary finds no category counts as unknown.
  const isUnknown = (type: string) => !findStockCategory(type, 0)
  // The list is exact and sorted. A new type that the dictionary lacks fails here, and so does one
  // of these once it gets a category.
  expect([...new Set(types)].filter(isUnknown).sort()).toEqual(
    words(`
      BONDCFES.FBCI FXCFES.FSQJ GLMM.BIR.AMERICA GLMM.BIR.ASIA GLMM.BIR.EUROPE GLMM.BIR.OTHER
      MMCFES.CIRS MMCFES.CIRSQ MMCFES.CIRSRC QPLRVT.QPLRVT
    `),
  )
})

describe('a family', () => {
  const family: Family = {
    market: 'TEST',
    type: 'T',
    kind: 'moneyRate',
    category: 309,
    // Accepts digits followed by Y and refuses the rest. The price is the number less 2, so 2Y
    // costs 0 and 1Y costs -1, the two cases that a test for truth or for a positive price would
    // get wrong.
    memberOf: (code) =>
      /^\d+Y$/.test(code)
        ? {
            code,
            name: code,
            pricing: () => ({
              price: () => parseInt(code) - 2,
              groups: { 3: () => 7 },
              fields: { business_term: code, doubled: (_, last) => last * 2 },
            }),
          }
        : undefined,
    // Names codes rather than securities; the members come about when the block is asked for, in
    // this order.
    blockOf: (block) => (block === 'CURVE.TEST' ? ['2Y', '1Y'] : undefined),
  }

  it('makes members on demand, at zero and below, and lists them in blocks alone', () => {
    const { market, source, read } = stoppedMarket({ date }, [family])
    const members = market.universe.ofBlock('CURVE.TEST')!.map(keyOf)
    expect(members.map((key) => read(key))).toEqual([0, -1])
    expect([read('1Y.TEST', 'business_term'), read('1Y.TEST', 'doubled')]).toEqual(['1Y', -2])
    // The business type chooses the group, so the bar must show the fixed 7 of group 3 and not the
    // price of -1.
    const ask = { prod_code: '1Y.TEST', fields: 'close_px', data_count: 1, business_type: 3 }
    expect(candles(source, ask)['1Y.TEST']).toEqual([[date, 7]])
    expect(market.universe.find('other.TEST')).toBeUndefined()
    // Members have been made by now, yet the detail of the market still lists none of them.
    expect(detailOf(source, { finance_mic: 'TEST' }).data.market_detail_prod_grp).toEqual([])
  })
})

describe('fields', () => {
  const { read } = stoppedMarket({ date })

  it("count Shibor's change in basis points, a repo's in per cent", () => {
    for (const [key, unit] of [
      ['CNYSHIBOR1W.MMCFES', 100],
      ['R007.MMCFES', 1],
    ] as const) {
      // Rates are in per cent, so 100 turns a change into basis points: from 1.50 to 1.52 is 2.
      const change = (read(key) - read(key, 'preclose_px')) * unit
      // A change of zero would agree with any unit and prove nothing.
      expect(change).not.toBe(0)
      expect(read(key, 'px_change')).toBeCloseTo(change, 6)
      expect(read<{ px_change: number }[]>(key, 'business_data_grp')[1]!.px_change).toBeCloseTo(
        change,
        6,
      )
    }
  })

  it('count the deals of a repo in hundreds', () => {
    const { read } = stoppedMarket({ date })
    const deals = read<Record<string, number>[]>('R007.MMCFES', 'business_data_grp')[1]!
    expect(deals.business_amount! * 100).toBe(read('R007.MMCFES', 'business_amount'))
  })

  it('tell when a side opened and had its extremes', () => {
    const { source, read } = stoppedMarket({ date })
    const key = 'USDCNY.Q.FXCFES'
    const bid = read<Record<string, number>[]>(key, 'business_data_grp')[2]!
    expect(bid).toMatchObject({ open_timestamp: 93_000_000, business_last_closedate: 20261224 })
    const ask = { prod_code: key, fields: 'high_px,low_px', candle_period: 1, data_count: 281 }
    const minutes = candles(source, { ...ask, business_type: 2 })[key] as number[][]
    // Finds the first bar that bears the extreme and turns its clock into a timestamp of hours,
    // minutes, seconds and milliseconds: 202612250931 leaves 931, which becomes 93100000.
    const firstWith = (column: number, price?: number) =>
      (minutes.find((bar) => bar[column] === price)![0]! % 10_000) * 100_000
    expect(bid.high_timestamp).toBe(firstWith(1, bid.high_px))
    expect(bid.low_timestamp).toBe(firstWith(2, bid.low_px))
  })

  it('name the day of the close that they compare with, however long ago it traded', () => {
    const { source, read } = stoppedMarket({ date })
    for (const key of ['IRS7R7Y.T.MMCFES', 'IRS7R1Y.T.MMCFES']) {
      const ask = { prod_code: key, fields: 'close_px', candle_period: 6, data_count: 9 }
      const bars = candles(source, { ...ask, business_type: 1 })[key] as number[][]
      // The last bar before today, which for a swap that seldom deals may lie well before
      // yesterday. Its date and its close must both appear in the group.
      const [day, close] = bars.filter(([day]) => day! < date).at(-1)!
      const deals = read<Record<string, number>[]>(key, 'business_data_grp')[1]!
      expect(deals).toMatchObject({ business_last_closedate: day, preclose_px: close })
    }
  })

  it("give an index the same mean as its last minute's", () => {
    const { source, read } = stoppedMarket({ date })
    const key = '801040.XBHS'
    const [, mean] = trends(source, { prod_code: key, fields: 'avg_px' }, true)[key]!.at(-1)!
    expect(read(key, 'avg_px')).toBe(mean)
  })

  it.each(['CU888.XSGE', '10012123.XSHO'])(
    'hold %s to its settlement and its open interest',
    (key) => {
      const { source, read } = stoppedMarket({ date })
      const range = read(key, 'high_px') - read(key, 'low_px')
      // The amplitude is measured from the settlement: a range of 800 on 80,000 is 1 per cent.
      expect(read(key, 'amplitude')).toBeCloseTo((range / read(key, 'prev_settlement')) * 100, 2)
      const ask = { prod_code: key, fields: 'amount', data_count: 1 }
      // The last row of the minutes and of the days must both carry the open interest that the
      // quote tells.
      for (const table of [trends(source, ask, true), candles(source, ask)]) {
        expect(table[key]!.at(-1)![1]).toBe(read(key, 'amount'))
      }
    },
  )

  it('change an index that nobody settles from the close before', () => {
    const change = read('610002.CCI', 'last_px') - read('610002.CCI', 'preclose_px')
    expect(read('610002.CCI', 'px_change')).toBeCloseTo(change, 9)
  })

  it("measure a future's limits from its settlement", () => {
    const middle = (read('CU888.XSGE', 'up_px') + read('CU888.XSGE', 'down_px')) / 2
    // An exact match, so both limits have to lie equally far from the settlement even after
    // rounding.
    expect(middle).toBe(read('CU888.XSGE', 'prev_settlement'))
  })

  it('let an index trade more than a part of it, and about as usual', () => {
    // Ordered from the narrowest index to the widest, so turnover has to rise along the list.
    const turnovers = ['000016', '000010', '000001'].map((code) => {
      expect(Math.abs(read(`${code}.XSHG`, 'vol_ratio') - 1)).toBeLessThan(0.4)
      return read(`${code}.XSHG`, 'business_balance')
    })
    expect(turnovers).toEqual([...turnovers].sort((a, b) => a - b))
  })

  it('value an index, but not the dollar', () => {
    expect(read('000300.XSHG', 'pe_rate')).toBeGreaterThan(5)
    expect(read('000300.XSHG', 'dyn_pb_rate')).toBeLessThan(10)
    expect(read('USDIND.GL-USDIND', 'pe_rate')).toBe(NO_VALUE)
  })
})

it.each([
  ['15:03', '300750.XSHE', 'ENDTR', false, 1500],
  ['15:10', '300750.XSHE', 'POSMT', true, 1511],
  ['15:10', '600519.XSHG', 'ENDTR', false, 1500],
  ['15:40', '688981.XSHG', 'ENDTR', true, 1530],
])('at %s %s is %s', (clock, key, status, hasLateTrades, lastMinute) => {
  const { read, source } = stoppedMarket({ date, clock })
  expect(read(key, 'trade_status')).toBe(status)
  expect(read(key, 'business_amount_am') > 0).toBe(hasLateTrades)
  // Minutes bear the time at which they end: at 15:10 a late session is in the minute 1511, while
  // at 15:40 the last one remains 1530.
  expect(trends(source, { prod_code: key }, true)[key]!.at(-1)![0]).toBe(date * 10_000 + lastMinute)
})

it('tells no quote that is older than the one before', () => {
  const { market, read } = stoppedMarket({ date, clock: '00:00' })
  // A later entry replaces an earlier one of the same type, which leaves one security for each
  // type.
  const ofEachType = new Map(
    market.universe.listedSoFar.map((one) => [typeCodeOf(one), keyOf(one)]),
  )
  const told = new Map<string, { market_date: number; data_timestamp: number }>()
  for (let minute = 0; minute < 24 * 60; minute += 10) {
    for (const key of ofEachType.values()) {
      const [market_date, data_timestamp] = [read(key, 'market_date'), read(key, 'data_timestamp')]
      const quote = { market_date, data_timestamp }
      // The first quote of a security is compared with itself and passes.
      const before = told.get(key) ?? quote
      if (isOlder(quote, before)) expect.fail(JSON.stringify([key, before, quote]))
      told.set(key, quote)
    }
    // Ten minutes on; 144 such rounds cover the day from midnight, including the change of
    // sessions.
    market.clock.set(market.clock.now() + 600_000)
  }
})

it('ends a contract with its last day, however long the market runs', () => {
  const { market, read } = stoppedMarket({ date })
  // Finds the contract of each market that expires first. reduce has no starting value and would
  // throw for a market without dated contracts.
  const ending = ['XSHO', 'XSGE.FC.REBAR'].map((code) =>
    market.universe
      .ofMarket(code)
      .filter(({ expiry }) => expiry)
      .reduce((first, next) => (next.expiry! < first.expiry! ? next : first)),
  )
  // Shows that the contracts still trade now, so that the zero below comes from their end and not
  // from a lack of deals.
  for (const contract of ending) expect(read(keyOf(contract), 'business_amount')).toBeGreaterThan(0)
  // Seven whole weeks, which lands on a Friday again, after the last day of both contracts.
  market.clock.set(market.clock.now() + 49 * 86_400_000)
  for (const contract of ending) {
    expect(read(keyOf(contract)), contract.name).toBe(NO_VALUE)
    expect(read(keyOf(contract), 'business_amount')).toBe(0)
  }
})

it('nobody can trade a future on the evening after its last day', () => {
  // The evening of the 15th already belongs to the next trading day, for which the January
  // contract no longer exists.
  const { read } = stoppedMarket({ date: 20270115, clock: '21:30' })
  // Tells status and bids together, because a stopped contract must lose both while its neighbour
  // keeps them.
  const tell = (key: string) => [read(key, 'trade_status'), read<string>(key, 'bid_grp') !== '']
  expect(['CU2701.XSGE', 'CU2702.XSGE'].map(tell)).toEqual([
    ['STOPT', false],
    ['TRADE', true],
  ])
})

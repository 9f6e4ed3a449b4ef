/*
 * Checks figures that the quote back end gives in more than one place against each other:
 * snapshots, bars, ticks, fund flow, reports and the option calculator. The record of identities
 * maps a sentence to a check, and a check gets a market stopped at one moment and reads what it
 * needs from that. The block at the end builds a market for each of its moments and runs the whole
 * record on it. The tests between them stop the market at a moment of their own, and two of them
 * call a check by its sentence, so a reworded key must be changed there too.
 */
import { mean as sampleMean, sampleCorrelation } from 'simple-statistics'
import { beforeAll, describe, expect, it } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { words } from '@/dictionaries/words'
import { listingIndex } from '../market/history/tradedDays'
import { isContract, keyOf, typeCodeOf, type Security } from '../market/security'
import { dayOfDate } from '../market/time/calendar'
import { dateOfIndex } from '../market/time/rules'
import { earningsOf } from '../reports/accounts'
import { indicatorValue } from '../reports/indicators'
import { stoppedMarket, type StoppedMarket } from '../testing/market'
import { extendedTable } from './extras/extendedHours'
import { presentFlow } from './extras/fundFlow'
import { optionPrice } from './extras/optionPrice'
import { quoteFields } from './fields'
import { candles, exRightsTable } from './history'
import { findAsked, ownKey, snapshotTable } from './source'
import { ticks } from './ticks'

/** What the back end answers in one place and again in another. Each of these is asked at every moment below. */

type Row = Record<string, number>

/** The bars of a security as records, the oldest first. */
function barsOf({ source }: StoppedMarket, prod_code: string, params: object): Row[] {
  // The caller's params are spread after these fields, so a caller that names its own fields
  // replaces the list, as the check of spreads around zero does.
  const fields = 'preclose_px,open_px,high_px,low_px,close_px,business_amount,settlement'
  const table = candles(source, { prod_code, fields, ...params })
  // Rows are bare arrays. The names are taken from the answer and not from the request, because
  // the answer also has a time column that was not asked for, read below as min_time.
  return (table[prod_code] as number[][]).map((row) =>
    Object.fromEntries(row.map((value, index) => [table.fields[index]!, value])),
  )
}

/** What the dates of a longer bar share, by the code of its period. */
const spans: Record<number, (date: number) => number> = {
  // Days count from 1 January 1970, a Thursday, so adding 3 makes a week begin on Monday: Sunday
  // the 4th is day 3 and gives 6 / 7, week 0, while Monday the 5th is day 4 and gives 7 / 7, week
  // 1.
  7: (date) => Math.floor((dayOfDate(date) + 3) / 7),
  // Dates are numbers such as 20261225, which gives 202612 here and 2026 for the year.
  8: (date) => Math.floor(date / 100),
  9: (date) => Math.floor(date / 10_000),
}

/**
 * A check has to hold at every moment listed at the end, in a session as well as outside one.
 * Where a figure exists only at some hours, the check therefore compares with NO_VALUE or the
 * trade status instead of assuming a price.
 */
const identities: Record<string, (at: StoppedMarket) => void> = {
  'what is only quoted has traded nothing, and not an amount that is no number'(at) {
    const names = Object.keys(quoteFields)
    // Takes the first member without volume from each type; a type that has none yields an empty
    // array, which flatMap drops.
    const quoted = [...at.market.universe.byTypeCode.values()].flatMap(
      (members) => members.find(({ kind }) => !kind.volume) ?? [],
    )
    const keys = ['VHSI.XHKG-I', ...quoted.map(keyOf)]
    const table = snapshotTable(at.source, findAsked(at.source, keys), names)
    // Number.isNaN is true for the number NaN alone, so texts pass. Comparing the list of names
    // with an empty one makes a failure show which fields are at fault.
    for (const key of keys)
      expect(
        names.filter((_, column) => Number.isNaN(table[key]![column])),
        key,
      ).toEqual([])
  },

  'the orders of all sizes bring in what was bought, and lead out the rest'(at) {
    for (const key of ['600519.XSHG', '300750.XSHE', '00700.XHKG-M']) {
      const flow = presentFlow(at.source, key)!
      const sizes = [flow.super_grp, flow.large_grp, flow.medium_grp, flow.little_grp]
      // The names cross over: what the order sizes count as coming in is what the quote counts as
      // business_amount_out, and the other way round.
      for (const [side, volume] of [
        ['amount_in', 'business_amount_out'],
        ['amount_out', 'business_amount_in'],
      ] as const) {
        const sum = sizes.reduce((all, size) => all + size[side], 0)
        // Four sums rounded to whole numbers can be off by a half each, together 4 × 0.5 = 2.
        expect(Math.abs(sum - at.read(key, volume)), `${key} ${side}`).toBeLessThanOrEqual(2)
      }
    }
  },

  "a bond's yields count a hundredth of the yuan that its net prices count"(at) {
    const bond = 'CN260008.T.BONDCFES'
    // The first entry of the group is passed over; the second and third belong to the business
    // types 1 and 2 that the bars are asked for below.
    const [, yields, prices] = at.read<Record<string, number>[]>(bond, 'business_data_grp')
    const [ofYields, ofPrices] = [1, 2].map((business_type) =>
      barsOf(at, bond, { business_type, data_count: 3 }).at(-1)!,
    )
    // Without this, a bond that had not traded would pass the next line as 0 = 100 × 0.
    expect(yields!.business_amount).toBeGreaterThan(0)
    expect(yields!.business_amount).toBe(100 * prices!.business_amount!)
    expect(ofYields!.business_amount).toBe(yields!.business_amount)
    expect(ofPrices!.business_amount).toBe(prices!.business_amount)
  },

  'weeks, months and years are made of their days, also across an ex-rights day'(at) {
    const key = '600000.XSHG'
    const rights = exRightsTable(at.source, { en_prod_code: key })['600000.SS']!
    // The latest row with a bonus, so that adjusted and unadjusted bars really differ within the
    // days compared.
    const [date] = rights.findLast(([, bonus]) => Number(bonus) > 0)!
    for (const candle_mode of [0, 1, 2]) {
      const until = { date: Number(date) + 1, candle_mode }
      // 260 bars are more than a year of trading has. With fewer, the first day found for the
      // year's bar might not be the year's first, and its opening price would not match.
      const days = barsOf(at, key, { ...until, data_count: 260 })
      for (const [candle_period, spanOf] of Object.entries(spans)) {
        const whole = barsOf(at, key, { ...until, candle_period, data_count: 1 })[0]!
        // Both sides go through the same function, so it does not matter which day of its span a
        // longer bar is dated by.
        const own = days.filter(({ min_time }) => spanOf(min_time!) === spanOf(whole.min_time!))
        expect(whole, `mode ${candle_mode}, period ${candle_period}`).toMatchObject({
          open_px: own[0]!.open_px,
          high_px: Math.max(...own.map(({ high_px }) => high_px!)),
          low_px: Math.min(...own.map(({ low_px }) => low_px!)),
          close_px: own.at(-1)!.close_px,
        })
      }
    }
  },

  'an American share has prices of the evening once it has come, and its worth before the opening'(
    at,
  ) {
    const key = 'AAPL.XNAS'
    const [status, last] = [at.read<string>(key, 'trade_status'), at.read(key, 'last_px')]
    const { fields, [key]: row } = extendedTable(at.source, [key]) as Record<string, unknown[]>
    const evening = row![fields!.indexOf('post_last_px')]
    // Compares two truths, so it fails both when the evening price is missing after the close and
    // when it is there too early.
    expect(evening === NO_VALUE).toBe(status !== 'ENDTR')
    expect(at.read(key, 'data_timestamp')).toBeGreaterThan(0)
    // Two digits in toBeCloseTo allow a difference below 0.005.
    expect(at.read(key, 'market_value') / at.read(key, 'total_shares')).toBeCloseTo(last, 2)
  },

  'a pair has one previous close, and changes alike, in both of its tables'(at) {
    for (const pair of ['USDJPY', 'EURUSD', 'GBPUSD'])
      for (const field of ['preclose_px', 'px_change_rate'])
        expect(at.read(`${pair}.T.FXCFES`, field), pair).toBe(at.read(`${pair}.ZIVE.RDNQ`, field))
  },

  'a deep option moves with its index'(at) {
    const index = at.read('000300.XSHG') - at.read('000300.XSHG', 'preclose_px')
    const calls = at.market.universe.ofMarket('CCFX-O.O.IO').filter(({ call }) => call)
    // The nearest expiry comes first and then the lowest strike, which gives the call deepest in
    // the money. Such a call moves almost one for one with its index.
    const [deepest] = calls.toSorted((a, b) => a.expiry! - b.expiry! || a.strike! - b.strike!)
    const moved = at.read(keyOf(deepest!), 'px_change')
    // A thousandth of the index: at 4000 points the two moves may differ by less than 4.
    expect(Math.abs(moved - index)).toBeLessThan(at.read('000300.XSHG') / 1000)
  },

  'an option on goods is settled as its future is, and so changes with it'(at) {
    for (const type of ['XSGE-O.O.CU', 'XZCE-O.O.CF', 'XDCE-O.O.M']) {
      const options = at.market.universe.ofMarket(type)
      // A call less a put of the same strike and month follows the future one for one, by put-call
      // parity. The check therefore needs the first call and the first put of the list to share
      // both.
      const [call, put] = [true, false].map((isCall) => options.find((one) => one.call === isCall)!)
      // The underlying is read without its exchange, which comes from the front of the type code:
      // XSGE-O.O.CU gives XSGE.
      const future = `${at.read<string>(keyOf(call!), 'underlying')}.${type.split('-')[0]}`
      const [bought, sold, whole] = [keyOf(call!), keyOf(put!), future].map((key) =>
        at.read(key, 'px_change'),
      )
      // A quiet option is some seconds behind its future.
      expect(Math.abs(bought! - sold! - whole!), type).toBeLessThan(at.read(future) * 0.0015)
    }
  },

  'a fund costs now more and now less than its worth, which moves as its index does'(at) {
    const funds = ['EM.ETF', 'EM.LOF'].flatMap((type) =>
      at.market.universe.ofMarket(`XSHG.${type}`),
    )
    // Funds without a premium must go first, as NO_VALUE would otherwise be counted on one of the
    // two sides.
    const premiums = funds
      .map((fund) => at.read(keyOf(fund), 'premium_rate'))
      .filter((premium) => premium !== NO_VALUE)
    for (const sign of [1, -1])
      expect(premiums.filter((premium) => premium * sign > 0).length).toBeGreaterThan(10)

    const [fund, index] = ['159919.XSHE', '000300.XSHG']
    const change = at.read(index) / at.read(index, 'preclose_px')
    // With the index 1% above its previous close, both ratios are 1.01; four digits allow them to
    // differ by less than 0.00005.
    expect(at.read(fund, 'iopv') / at.read(fund, 'debt_fund_value')).toBeCloseTo(change, 4)
    expect(Math.abs(at.read(fund, 'premium_rate'))).toBeLessThan(0.2)
  },

  'the main month is one that traders choose, and nobody is busy with fibreboard'(at) {
    const seasons = { 'RB888.XSGE': [1, 5, 10], 'M9888.XDCE': [1, 5, 9], 'AP888.XZCE': [1, 5, 10] }
    for (const [key, choices] of Object.entries(seasons)) {
      const main = at.securityOf(key)
      // The list also holds the continuous contracts, which have no expiry; only the real months
      // are to be compared.
      const months = at.market.universe.ofMarket(typeCodeOf(main)).filter(({ expiry }) => expiry)
      const busiest = months.toSorted((a, b) => b.kind.volume - a.kind.volume)[0]!
      // The last two digits of a code are its month, whether the year before them has one digit or
      // two: 2705 and 705 both give 5.
      expect(choices, busiest.name).toContain(Number(busiest.code.slice(-2)))
      expect(at.read(key)).toBe(at.read(keyOf(busiest)))
    }
    const usual = (key: string) => at.securityOf(key).kind.volume
    expect(usual('RB888.XSGE') / usual('FB888.XDCE')).toBeGreaterThan(1000)
    expect(usual('ES001.CMES') / usual('HE001.CMES')).toBeGreaterThan(10)
    expect(usual('CAD.3M.IQ.XLME') / usual('COD.3M.IQ.XLME')).toBeGreaterThan(10)
  },

  'the stock markets of the world move together'(at) {
    // Changes are kept by date because the markets have different holidays. Paired by position,
    // one missing day would shift all the days before it.
    const changesOf = (key: string) =>
      new Map(
        barsOf(at, key, { data_count: 500 }).map(
          (bar) => [bar.min_time!, bar.close_px! / bar.preclose_px! - 1] as const,
        ),
      )
    const [home, ...others] = ['SPX.GL-AMER', 'GDAXI.GL-GDAXI', 'HSI.XHKG-I'].map(changesOf)
    for (const other of others) {
      const dates = [...home!.keys()].filter((date) => other.has(date))
      const [own, theirs] = [home!, other].map((all) => dates.map((date) => all.get(date)!))
      expect(sampleCorrelation(own!, theirs!)).toBeGreaterThan(0.2)
    }
  },

  'the yuan of a repo or a rate swap are its principal, and most is lent overnight'(at) {
    const lent = (key: string) => at.read(key, 'business_balance')
    for (const key of ['R007.MMCFES', 'IRS7R5Y.T.MMCFES'])
      expect(lent(key), key).toBe(at.read(key, 'business_amount'))
    for (const days of ['002', '004', '007', '028']) {
      const key = `204${days}.XSHG`
      // One unit of volume stands for 100 yuan of principal here, whereas the interbank keys above
      // count the yuan themselves.
      expect(lent(key), key).toBe(at.read(key, 'business_amount') * 100)
      expect(lent(key), key).toBeLessThan(lent('204001.XSHG'))
    }
  },

  'what is never dealt has a previous close of these days'(at) {
    // The five-year term is only quoted and the three-year one is dealt. The dealt one serves as
    // the measure, within a tenth, of whether the other's previous close is up to date.
    const [quoted, dealt] = ['5Y', '3Y'].map((term) =>
      at.read(`USDCNYFWD${term}.T.FXCFES`, 'preclose_px'),
    )
    expect(Math.abs(quoted! / dealt! - 1)).toBeLessThan(0.1)
  },

  'an index trades what its members do, whoever made it'(at) {
    const indices = `000001.XSHG 000002.XSHG 399106.XSHE 399001.XSHE 399006.XSHE 000688.XSHG 000300.XSHG
      000016.XSHG HSI.XHKG-I 801080.XBHS`
    for (const key of words(indices)) {
      const members = at.sectors.membersOf(at.securityOf(key)).map(keyOf)
      for (const field of ['business_amount', 'business_balance']) {
        const sum = members.reduce((all, member) => all + at.read(member, field), 0)
        // The tolerance is 4% of the sum. It also means that an index must show 0 as long as its
        // members have traded nothing.
        expect(Math.abs(at.read(key, field) - sum), `${key} ${field}`).toBeLessThanOrEqual(sum / 25)
      }
    }
  },

  'an index moves as its members do on the whole'(at) {
    const { closes, moment } = at.market
    const changeOf = (one: Security, day: number) =>
      closes.closeOf(one, day) / closes.previousClose(one, day) - 1
    for (const key of ['000001.XSHG', '399006.XSHE', '000300.XSHG', 'HSI.XHKG-I']) {
      const index = at.securityOf(key)
      const members = at.sectors.membersOf(index)
      // One set of weights serves all 60 days, so the weighted sum only approximates the index;
      // hence a correlation and not an equality.
      const worths = members.map((member) => member.floating * member.base)
      const today = moment(index).dayIndex
      const days = Array.from({ length: 60 }, (_, back) => today - back)
      const own = days.map((day) => changeOf(index, day))
      // The sum is not divided by the total weight, since a constant positive factor leaves a
      // correlation as it is.
      const theirs = days.map((day) =>
        members.reduce((sum, member, i) => sum + worths[i]! * changeOf(member, day), 0),
      )
      expect(sampleCorrelation(own, theirs), key).toBeGreaterThan(0.9)
    }
  },

  'what an index trades goes on without a step where its members are no longer summed'(at) {
    for (const key of ['000001.XSHG', '000300.XSHG', '885001.XBHS']) {
      const days = barsOf(at, key, { data_count: 16 }).map((bar) => bar.business_amount!)
      // Of the 16 bars, the first ten are compared with the five that follow. The last one is left
      // out because its day may still be running.
      const mean = (from: number, to?: number) => sampleMean(days.slice(from, to))
      // The logarithm treats a rise and a fall by the same factor alike: 0.35 allows the later
      // mean to be between about 0.70 and 1.42 times the earlier one.
      expect(Math.abs(Math.log(mean(-6, -1) / mean(0, -6))), key).toBeLessThan(0.35)
    }
  },

  'an index of goods trades what its contracts do, and its mean price is its own'(at) {
    for (const [key, names] of [
      ['GJS.DRAQ-I', 'AU888.XSGE AG888.XSGE'],
      ['606001.CCI', 'AU888.XSGE AG888.XSGE'],
      ['608010.CCI', 'T9888.CCFX'],
      ['YZYL.DRAQ-I', 'M9888.XDCE Y9888.XDCE P9888.XDCE OI888.XZCE RM888.XZCE'],
    ] as const) {
      const contracts = words(names)
      for (const field of ['business_amount', 'business_balance']) {
        const sum = contracts.reduce((all, one) => all + at.read(one, field), 0)
        expect(Math.abs(at.read(key, field) / sum - 1), `${key} ${field}`).toBeLessThan(0.01)
      }
      // A mean price outside the day's range would show that amount and balance are not in the
      // index's own units.
      expect(at.read(key, 'wavg_px'), key).toBeGreaterThanOrEqual(at.read(key, 'low_px'))
      expect(at.read(key, 'wavg_px'), key).toBeLessThanOrEqual(at.read(key, 'high_px'))
    }
  },

  "a variety's index trades and holds what its months do"(at) {
    for (const key of ['CU000.XSGE', 'M9000.XDCE', 'WH000.XZCE']) {
      const index = at.securityOf(key)
      const letters = key.slice(0, key.startsWith('M') ? 1 : 2)
      // The pattern keeps out options and other varieties that begin with the same letter. CU000
      // itself fits it, though, so the filter below needs the expiry as well, or the index would
      // be added to its own months.
      const isMonth = new RegExp(`^${letters}\\d{3,4}$`)
      const months = at.market.universe
        .ofMarket(typeCodeOf(index))
        .filter(({ code, expiry }) => expiry && isMonth.test(code))
      expect(months.length).toBeGreaterThan(3)
      const sumOf = (read: (one: Security) => number) =>
        months.reduce((sum, month) => sum + read(month), 0)
      const held = (one: Security) => at.read(keyOf(one), 'amount')
      // Positions and volumes are whole numbers, so these sums must match exactly, with no
      // tolerance.
      expect(held(index), key).toBe(sumOf(held))
      const { dayIndex } = at.market.moment(index)
      const traded = (one: Security) => at.market.path(one, dayIndex).volumes.at(-1)!
      expect(traded(index), key).toBe(sumOf(traded))
    }
  },

  "a variety's index changes as its months do"(at) {
    for (const variety of ['CU', 'AL', 'RB', 'IF']) {
      const key = `${variety}000.${variety === 'IF' ? 'CCFX' : 'XSGE'}`
      // Months without a change yet are dropped further down the chain, because NO_VALUE would
      // otherwise become the smallest or the largest of them.
      const months = at.market.universe
        .ofMarket(typeCodeOf(at.securityOf(key)))
        .filter(({ expiry, code }) => expiry && code.startsWith(variety))
        .map((month) => at.read(keyOf(month), 'px_change_rate'))
        .filter((change) => change !== NO_VALUE)
      const change = at.read(key, 'px_change_rate')
      // A mean of the months lies between their extremes, give or take 0.06 points for rounding:
      // months from -0.50 to 0.20 allow an index above -0.56 and below 0.26.
      expect(change, key).toBeGreaterThan(Math.min(...months) - 0.06)
      expect(change, key).toBeLessThan(Math.max(...months) + 0.06)
    }
  },

  'goods are settled on the mean price of their day, which lies inside it'(at) {
    for (const key of ['CU888.XSGE', 'RB888.XSGE', 'SR888.XZCE', 'CU000.XSGE', 'WH000.XZCE']) {
      // The last bar is left out, as its settlement is 0 until the day is over, which would fall
      // below the low.
      for (const bar of barsOf(at, key, { data_count: 30 }).slice(0, -1)) {
        const day = `${key} ${bar.min_time}`
        expect(bar.settlement, day).toBeGreaterThanOrEqual(bar.low_px!)
        expect(bar.settlement, day).toBeLessThanOrEqual(bar.high_px!)
      }
    }
  },

  "a company's quarters add up to the twelve months that its price is compared with"(at) {
    for (const key of ['600519.XSHG', '000333.XSHE', '300750.XSHE']) {
      const subject = { source: at.source, security: at.securityOf(key) }
      // The comparison takes NO_VALUE for a number above any price. Before there is a last price,
      // the previous close is the one that the ratios rest on.
      const price = at.read(key, 'last_px') < NO_VALUE ? at.read(key) : at.read(key, 'preclose_px')
      const now = at.read(key, 'eps')
      const lastYear = price / at.read(key, 'static_pe_rate')
      const aYearAgo = now / (1 + Number(indicatorValue('28677', subject)) / 100)
      // Twelve months are last year, less the part of it up to the same quarter, plus this year so
      // far. With 4 for last year, 1.5 now and growth of 25%, a year ago it was 1.5 / 1.25 = 1.2,
      // so the sum is 4 - 1.2 + 1.5 = 4.3.
      const months = lastYear - aYearAgo + now
      expect(months / at.read(key, 'eps_ttm'), key).toBeCloseTo(1, 2)
      expect(Number(earningsOf(subject).epsnewest) / lastYear, key).toBeCloseTo(1, 2)
    }
    const share = { source: at.source, security: at.securityOf('600519.XSHG') }
    const [year, multiple] = [earningsOf(share).forecastepsoneyear, indicatorValue('21337', share)]
    const shown = at.read('600519.XSHG') < NO_VALUE ? 'last_px' : 'preclose_px'
    expect((Number(year) * Number(multiple)) / at.read('600519.XSHG', shown)).toBeCloseTo(1, 2)
    // Beijing's panel says "市盈[动]".
    const ofBeijing = keyOf(at.market.universe.ofMarket('NEEQ.LXJJ')[0]!)
    expect(at.read(ofBeijing, 'pe_rate')).toBe(at.read(ofBeijing, 'dynamic_pe_rate'))
  },

  'the changes of a quote follow from its prices, for a member of every type'(at) {
    const names = words(`
      last_px open_px high_px low_px preclose_px prev_settlement px_change_rate amplitude up_px down_px
    `)
    const members = [...at.market.universe.byTypeCode.values()].flatMap(
      (all) => all.find((one) => at.market.quote(one).hasPrice) ?? [],
    )
    // Guards against passing on an empty or short list, as a type in which nobody has a price is
    // dropped silently above.
    expect(members.length).toBeGreaterThan(150)
    const table = snapshotTable(at.source, members.map(ownKey), names)
    for (const member of members) {
      const values = table[keyOf(member)] as number[]
      // The values are taken by position, so this order must stay that of the names asked for
      // above.
      const [last, open, high, low, close, settled, rate, amplitude, most, least] = values as [
        number,
        number,
        number,
        number,
        number,
        number,
        number,
        number,
        number,
        number,
      ]
      // Contracts measure their change from the previous settlement, everything else from the
      // previous close. Without a base there is nothing to divide by, and the member is skipped.
      const base = isContract(member) ? settled : close
      if (!base) continue
      // The base of a spread can be negative. Dividing by its size keeps the sign of the move:
      // from -50 to -40 is +20%, not -20%.
      const percentOf = (difference: number) => (difference / Math.abs(base)) * 100
      const what = `${keyOf(member)} ${values.join()}`
      // Terminals round the rate again, to two decimals.
      const tolerance = member.call === undefined ? 1e-6 : 0.0051
      expect(Math.abs(rate - percentOf(last - base)), what).toBeLessThan(tolerance)
      // Rounding to two decimals shifts a value by up to 0.005; the rest leaves room for
      // floating-point error.
      expect(Math.abs(amplitude - percentOf(high - low)), what).toBeLessThan(0.0051)
      expect(Math.min(open, last), what).toBeGreaterThanOrEqual(low)
      expect(Math.max(open, last), what).toBeLessThanOrEqual(high)
      expect(high, what).toBeLessThanOrEqual(most)
      // Some members have an upper limit but no lower one.
      if (least !== NO_VALUE) expect(low, what).toBeGreaterThanOrEqual(least)
    }
  },

  'every book goes on step by step, also where the steps grow'(at) {
    for (const share of at.market.universe.ofMarket('XHKG-M')) {
      const offers = at.read<string>(keyOf(share), 'offer_grp').split(',')
      // The book is one flat list with four entries to a level, the price first. Empty levels have
      // the price 0 and are dropped next, or they would count as repeated.
      const prices = offers.filter((_, index) => index % 4 === 0).map(Number)
      const shown = prices.filter((price) => price > 0)
      // A step too small for its price range would round two neighbouring levels to the same
      // price, and the set would be smaller than the list.
      expect(new Set(shown).size, share.name).toBe(shown.length)
    }
  },

  'a tape has as many deals as its quote counts'(at) {
    for (const prod_code of ['600519.XSHG', '300750.XSHE', '510300.XSHG']) {
      const table = ticks(at.source, { prod_code, fields: 'business_count' }, (all) => all)
      const deals = table[prod_code] as number[][]
      // A row begins with its time, so the one field asked for is in second place.
      const sum = deals.reduce((all, [, count]) => all + count!, 0)
      expect(sum, prod_code).toBe(at.read(prod_code, 'business_count'))
    }
  },

  'on a day on both sides of zero, a spread has cost what its deals have'(at) {
    const fields = 'high_px,low_px,business_balance'
    const days = ['TQRM-SPD', 'TQRM-DIS']
      .flatMap((market) => at.market.universe.ofMarket(market))
      .map(keyOf)
      .flatMap((key) => barsOf(at, key, { data_count: 30, fields }).map((bar) => ({ key, bar })))
      .filter(({ bar }) => bar.low_px! < 0 && bar.high_px! > 0)
    expect(days.length).toBeGreaterThan(3)
    for (const { key, bar } of days) {
      const asked = { prod_code: key, date: bar.min_time!, fields: 'business_balance' }
      const deals = ticks(at.source, asked, (all) => all)[key] as number[][]
      const sum = deals.reduce((all, [, money]) => all + money!, 0)
      const difference = Math.abs(sum - bar.business_balance!)
      // Allows one unit of rounding for each deal.
      expect(difference, `${key} ${bar.min_time}`).toBeLessThanOrEqual(deals.length)
    }
  },

  'an index costs as many times its earnings as its members do together'(at) {
    for (const key of ['000300.XSHG', '801080.XBHS', 'HSI.XHKG-I']) {
      const members = at.sectors.membersOf(at.securityOf(key)).map(keyOf)
      const worth = (member: string) => at.read(member, 'market_value')
      const all = members.reduce((sum, one) => sum + worth(one), 0)
      // Earnings are added up, not ratios. Members worth 100 and 300 at 10 and 30 times their
      // earnings earn 10 each, so the index stands at 400 / 20 = 20, while the weighted mean of
      // the ratios would be 25.
      const earned = members.reduce(
        (sum, one) => sum + worth(one) / at.read(one, 'static_pe_rate'),
        0,
      )
      expect(at.read(key, 'pe_rate') / (all / earned), key).toBeCloseTo(1, 2)
    }
    expect(at.read('000011.XSHG', 'pe_rate')).toBe(NO_VALUE)
  },

  'the calculator says of a listed option what its chain does'(at) {
    const { source, market } = at
    for (const list of words('XSHO CCFX-O.O.IO XSGE-O.O.CU')) {
      // In the middle of its last chain.
      const option = market.universe
        .ofMarket(list)
        .filter(({ call }) => call)
        .at(-6)!
      const field = (name: string) => at.read(keyOf(option), name)
      const [, exchange] = option.underlying!.split('.')
      const prod_code = at.read<string>(keyOf(option), 'underlying')
      // The calculator gets the option's own implied volatility, strike and dates, so any
      // difference from the listed value comes from the two calculations and not from their
      // inputs.
      const { data } = optionPrice(source, {
        prod_code,
        hq_type_code: exchange,
        op_type: 0,
        qsp_option_spot_px: at.read(`${prod_code}.${exchange}`),
        exercise_price: option.strike,
        start_date: market.moment(option).date,
        end_date: option.expiry,
        qsp_option_riskfree_rate: 0.016,
        qsp_option_vol0: field('implied_volatility'),
        qsp_option_e_vol_type: 0,
      }) as { data: Record<string, number> }
      expect(Math.abs(data.qsp_option_price_value! / field('theo_price') - 1), list).toBeLessThan(
        0.05,
      )
      for (const greek of ['delta_index', 'gamma_index', 'vega_index', 'rho_index'])
        expect(Math.abs(data[greek]! / field(greek) - 1), `${list} ${greek}`).toBeLessThan(0.1)
    }
  },

  "a year's extremes are those of its adjusted bars"(at) {
    const shares = at.market.universe.ofMarket('XSHG.ESA.M').slice(0, 25).map(keyOf)
    const others =
      'CU888.XSGE 000300.XSHG 00700.XHKG-M USDCNY.T.FXCFES EURSEK.ZIVE.RDNQ CNYTHB.T.FXCFES R007.MMCFES'
    // Takes one option in 300 to keep the number of bars asked for small.
    const options = at.market.universe.ofMarket('XSGE-O').filter((_, i) => i % 300 === 0)
    for (const key of [...shares, ...words(others), ...options.map(keyOf)]) {
      const security = at.securityOf(key)
      // Goes back 244 trading days, but not past the listing: a share listed 30 days ago starts at
      // its first day.
      const start_date = dateOfIndex(
        security,
        Math.max(listingIndex(security), at.market.moment(security).dayIndex - 244),
      )
      const bars = barsOf(at, key, { get_type: 'range', start_date, candle_mode: 1 })
      const extremes = [at.read(key, 'w52_high_px'), at.read(key, 'w52_low_px')]
      expect(extremes, key).toEqual([
        Math.max(...bars.map(({ high_px }) => high_px!)),
        Math.min(...bars.map(({ low_px }) => low_px!)),
      ])
    }
  },

  "a share's change over days is that of its adjusted bars, and a new one's that since its issue"(
    at,
  ) {
    // 61 bars are today and the 60 days before it, so the longest span below reaches exactly the
    // first of them.
    const market = barsOf(at, '000001.XSHG', { data_count: 61 })
    const { dayIndex } = at.market.moment(at.securityOf('000001.XSHG'))
    const shares = at.market.universe.ofMarket('XSHG.ESA.M')
    const young = shares.filter(
      (share) => listingIndex(share) > dayIndex - 20 && at.read(keyOf(share)) > 0,
    )
    for (const key of [...shares.slice(0, 25), ...young].map(keyOf)) {
      const bars = barsOf(at, key, { data_count: 61, candle_mode: 1 })
      for (const days of [5, 20, 60]) {
        // The days are counted on the index, not on the share. A share that was suspended has
        // fewer bars, and its own fifth bar back could be much older.
        const then = market.at(-1 - days)!.min_time!
        // The last bar on or before that date. A share listed later has none, and its change
        // counts from the previous close of its first bar.
        const base = bars.findLast(({ min_time }) => min_time! <= then)?.close_px
        const change = (bars.at(-1)!.close_px! / (base ?? bars[0]!.preclose_px!) - 1) * 100
        const shown = at.read(key, `px_change_rate_${days}days`)
        if (shown !== NO_VALUE) expect(Math.abs(shown - change), `${key} ${days}`).toBeLessThan(0.2)
      }
      const [streak, today] = [at.read(key, 'updown_days'), at.read(key, 'px_change')]
      if (today !== NO_VALUE) expect(Math.sign(streak), key).toBe(Math.sign(today))
    }
  },

  'a contract is settled when its day is over'(at) {
    for (const key of ['CU888.XSGE', 'IF888.CCFX', 'SR888.XZCE']) {
      const [before, today] = barsOf(at, key, { data_count: 2 })
      expect(before!.settlement, key).toBe(at.read(key, 'prev_settlement'))
      const settlement = at.read(key, 'settlement')
      expect(settlement === NO_VALUE, key).toBe(at.read<string>(key, 'trade_status') !== 'ENDTR')
      // Until the day is over, the bar has 0 where the quote has NO_VALUE.
      expect(today!.settlement, key).toBe(settlement === NO_VALUE ? 0 : settlement)
    }
  },
}

it('after its match, an auction has been dealt at the opening price', () => {
  const key = '600519.XSHG'
  // The same day is built three times: after trading has begun, just after the match, and while
  // orders are still being gathered.
  const [open, dealt, settling] = ['09:31', '09:26', '09:24'].map((clock) =>
    stoppedMarket({ date: 20261225, clock }),
  )
  // The first volume of the day's path is that of the auction.
  const [auction] = open!.market.path(
    open!.securityOf(key),
    open!.market.moment(open!.securityOf(key)).dayIndex,
  ).volumes
  const [, matched] = settling!.read<string>(key, 'bid_grp').split(',').map(Number)
  expect(matched! / auction!).toBeGreaterThan(0.8)
  // A minute before the match some orders are still to come, so the matched volume is close to the
  // final one but below it.
  expect(matched! / auction!).toBeLessThan(1)
  expect(dealt!.read(key, 'trade_status')).toBe('OCALL')
  expect(dealt!.read(key, 'business_amount')).toBe(auction)
  expect(dealt!.read(key)).toBe(open!.read(key, 'open_px'))
  expect(dealt!.read(key, 'business_balance') / auction!).toBeCloseTo(dealt!.read(key), 4)
  // The time is written as hours, minutes, seconds and milliseconds: 09:25:00.000, the moment of
  // the match, although the clock stands at 09:26.
  expect(dealt!.read(key, 'data_timestamp')).toBe(92_500_000)
})

it('while orders come in before the opening, no share is fast', () => {
  const at = stoppedMarket({ date: 20261225, clock: '09:20' })
  const shares = at.market.universe.ofMarket('XSHG.ESA').map(keyOf)
  const rising = shares.filter((key) => Number(at.read(key, 'px_change_rate')) > 0)
  // Makes sure that there are shares with a change, for which a speed of 0 says something.
  expect(rising.length).toBeGreaterThan(20)
  const speeds = rising.flatMap((key) => [1, 3, 5].map((n) => at.read(key, `min${n}_chgpct`)))
  expect(new Set(speeds)).toEqual(new Set([0]))
})

it('over a night the market becomes that of the new day', () => {
  const at = stoppedMarket({ date: 20261225 })
  const bonds = at.market.universe.ofMarket('BONDCFES.FBR')
  const next = bonds.toSorted((a, b) => a.bond!().matures - b.bond!().matures)[0]!
  // Read once before the clock moves, so that anything kept from the old day would show up in the
  // reads after it.
  at.read(keyOf(next))
  // Sets the clock to ten o'clock on the new day, in milliseconds.
  at.market.clock.set(dayOfDate(20270603) * 86_400_000 + 10 * 3_600_000)
  expect(next.bond!().matures).toBeLessThan(dayOfDate(20270603))
  expect(at.read(keyOf(next))).toBe(NO_VALUE)
  identities['the main month is one that traders choose, and nobody is busy with fibreboard']!(at)
  identities["a variety's index trades and holds what its months do"]!(at)
})

it('after half a day, an index has been about as busy as on whole ones', () => {
  const at = stoppedMarket({ date: 20261224, clock: '14:00' })
  // The logarithm allows a ratio between about 0.67 and 1.49, where half a day set against whole
  // ones would give something near 0.5.
  expect(Math.abs(Math.log(at.read('HSI.XHKG-I', 'vol_ratio')))).toBeLessThan(0.4)
})

it("a new month's contracts do not move their index", () => {
  const at = stoppedMarket({ date: 20270104, clock: '10:40' })
  identities["a variety's index changes as its months do"]!(at)
})

describe.each([
  ['in the morning', { date: 20261225, clock: '10:30' }],
  ['in the evening', { date: 20261224, clock: '22:45' }],
  ['before New York opens', { date: 20261224, clock: '22:20' }],
  ['after the close, with another seed', { date: 20260612, clock: '15:20', seed: 7 }],
])('%s', (_, moment) => {
  let at: StoppedMarket
  // Built in the hook, so a market is made only when its group runs. All checks of the group share
  // it, and one that moved the clock would change the moment for those after it.
  beforeAll(() => void (at = stoppedMarket(moment)))
  it.each(Object.entries(identities))('%s', (_name, check) => check(at))
})

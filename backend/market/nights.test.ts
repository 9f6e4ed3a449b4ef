/*
 * Compares markets that start on different dates, or one market before and after its clock is
 * moved, to show that answers depend on the day and not on when a market began. Helpers choose the
 * keys and the last day of each security, and the tests then compare quotes, closes, bars and
 * holdings for those keys. Where two markets look back, the day index comes from the earlier one
 * and serves both, so that the same days are compared.
 */
import { expect, it } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { findAsked, snapshotTable } from '../quote/source'
import { stoppedMarket, type StoppedMarket } from '../testing/market'
import { thirdWednesday } from './models/lastDays'
import { dayOfDate } from './time/calendar'
import { calendarFor } from './time/rules'
import {
  companyNameOf,
  isContract,
  isConvertible,
  isFuture,
  isOption,
  keyOf,
  typeCodeOf,
  type Security,
} from './security'

const fields = ['last_px', 'preclose_px', 'business_amount', 'business_data_grp']

/** Bonds of the state change most: each day has other benchmarks. */
const ofState = ({ type, bond }: Security) =>
  type === 'FBR' && ['GZ', 'GK'].includes(bond!().bondClass)

/**
 * The word boundary lets only a whole "R" or "RW" at the start of the type count, so "RWX" would
 * not match.
 */
const isWarrant = ({ type }: Security) => /^RW?\b/.test(type)

const isLondonMetal = ({ market }: Security) => market === 'XLME'

/** Some of each type, and the bonds of the state with their further records. */
function keysOf({ market }: StoppedMarket): string[] {
  const { all } = market.universe
  const isFirst = (one: Security, index: number) =>
    !index || typeCodeOf(one) !== typeCodeOf(all[index - 1]!)
  // Every fortieth alone could miss a short run of one type, so the first of each run is added.
  const some = all.filter((one, index) => index % 40 === 0 || isFirst(one, index)).map(keyOf)
  const bonds = all.filter(ofState).map(keyOf)
  const further = ['.Q.', '.DQ.'].flatMap((ending) =>
    bonds.map((key) => key.replace('.T.', ending)),
  )
  return [...some, ...bonds, ...further]
}

function answersOf(at: StoppedMarket, keys: string[]) {
  return snapshotTable(at.source, findAsked(at.source, keys), fields)
}

// Without new shares, which come with the next start.
it('a market that has run for weeks answers as one that was started that day', () => {
  const old = stoppedMarket({ date: 20270222, securities: 1 })
  // The answers are thrown away: asking now lets the old market work things out for the earlier
  // day, which must not show through later.
  answersOf(old, keysOf(old))
  const fresh = stoppedMarket({ date: 20270331, securities: 1 })
  old.market.clock.set(fresh.market.clock.now())
  // Moving the clock changes no list by itself; the universe turns when a moment is next asked
  // for, so a read has to come before the keys are gathered.
  old.read('CU888.XSGE')

  const keys = keysOf(fresh)
  expect(keysOf(old)).toEqual(keys)
  expect(answersOf(old, keys)).toEqual(answersOf(fresh, keys))
})

it('a price set by hand on a later day moves all records of a bond', () => {
  const at = stoppedMarket({ date: 20270222, securities: 1 })
  const key = at.market.universe.all.find(ofState)!.code
  const read = () => [
    at.read(`${key}.BONDCFES`, 'last_px_ytm'),
    at.read(`${key.replace('.T', '.Q')}.BONDCFES`),
  ]
  // A read on the first day comes before the clock moves, so that the price is set in a market
  // that has already answered for another day.
  read()
  at.market.clock.set(dayOfDate(20270223) * 86_400_000 + 11 * 3_600_000)
  const [rate, quoted] = read()
  at.setPrice(`${key}.BONDCFES`, at.read(`${key}.BONDCFES`) + 1)
  const [newRate, newQuoted] = read()
  // A bond's yield falls when its price rises, and the quoted record has to follow by the same 1,
  // within 0.05.
  expect(newRate).toBeLessThan(rate!)
  expect(newQuoted! - quoted!).toBeCloseTo(1, 1)
})

/** The last day on which something is listed: its own, or that of the month in its code. */
function lastDayOf(one: Security): number {
  if (one.expiry) return dayOfDate(one.expiry)
  const bond = one.bond?.()
  // Only the longest ones leave early.
  if (bond) return bond.years > 10 ? bond.listed.until : bond.matures - 1
  const [, year, month] = /[._](2\d)(\d\d)\b/.exec(one.code) ?? []
  // Months are counted from year 0 with January as 0: "2701" gives 24000 + 324 + 1 - 1 = 24324. A
  // code without a month never ends, so it must stay in every later list.
  return year ? thirdWednesday(2000 * 12 + Number(year) * 12 + Number(month) - 1) : Infinity
}

it.each([
  ['pairs', 'TQRM-SPD', /2701-/, 20270115],
  ['metals in London', 'XLME', /\.2701\./, 20270120],
])('%s trade until their month is delivered, and not while the market runs on', (...row) => {
  const [, market, month, lastDay] = row
  const at = stoppedMarket({ date: lastDay, securities: 1 })
  const keys = at.market.universe
    .ofMarket(market)
    .map(keyOf)
    .filter((key) => month.test(key))
  const tell = () =>
    keys.map((key) => ['trade_status', 'last_px', 'bid_grp'].map((field) => at.read(key, field)))
  // Without enough matching keys the loop and the comparisons below would pass on nothing.
  expect(keys.length).toBeGreaterThan(2)
  for (const [status, price] of tell()) {
    expect(status).toBe('TRADE')
    expect(price).not.toBe(NO_VALUE)
  }
  at.market.clock.set(dayOfDate(20270305) * 86_400_000 + 14 * 3_600_000)
  expect(tell()).toEqual(keys.map(() => ['STOPT', NO_VALUE, '']))
  // What is held must be the same on two days after the end, so it may not go on moving once
  // trading has stopped.
  const held = () => keys.map((key) => at.read(key, 'amount'))
  const atTheEnd = held()
  at.market.clock.set(dayOfDate(20270309) * 86_400_000 + 11 * 3_600_000)
  expect(held()).toEqual(atTheEnd)
  const { indexAt } = calendarFor(at.securityOf(keys[0]!))
  const weekAfter = indexAt(dayOfDate(lastDay) + 7)
  expect(keys.map((key) => at.bars.dayBar(at.securityOf(key), weekAfter))).toEqual(
    keys.map(() => null),
  )
})

it('until its last day nothing leaves the lists or becomes something else, whenever the market starts', () => {
  const dates = [20261229, 20270104, 20270121, 20270323]
  const starts = dates.map((date) => stoppedMarket({ date, securities: 400 }))
  // Slicing off the first start shifts the index by one, so `starts[index]` is the start just
  // before `later`: 20261229 is compared with 20270104 first.
  for (const [index, later] of starts.slice(1).entries()) {
    const then = starts[index]!
    const tell = (at: StoppedMarket, key: string) => {
      const one = at.securityOf(key)
      const { dayIndex } = then.market.moment(then.securityOf(key))
      const closes = [1, 30].map((ago) => at.market.closes.closeOf(one, dayIndex - ago))
      return [companyNameOf(one), one.id, one.listed, one.strike, ...closes]
    }
    const listed = new Set(later.market.universe.all.map(keyOf))
    // What ends before the later start may be gone by then; what ends on that very day must still
    // be listed.
    const keys = then.market.universe.all
      .filter((one) => lastDayOf(one) >= dayOfDate(dates[index + 1]!))
      .map(keyOf)
    expect(keys.filter((key) => !listed.has(key))).toEqual([])
    const some = keys.filter((_, place) => place % 10 === 0)
    for (const key of some) expect(tell(later, key), key).toEqual(tell(then, key))
  }
})

it.each([
  ['bonds of the state, when others are watched', 20261224, 20270125, ofState, 200],
  ['futures, when traders have moved on', 20261231, 20270104, isFuture, 600],
  ['metals in London, when a month has been delivered', 20270120, 20270121, isLondonMetal, 300],
  ['warrants, when a month has ended', 20261231, 20270104, isWarrant, 50],
  ['options, when their underlying has moved', 20261231, 20270104, isOption, 1000],
  ['convertibles, after a month', 20261224, 20270125, isConvertible, 5],
  ['futures, when a month has ended', 20270115, 20270118, isFuture, 600],
])('the past stays as it was: %s', (_what, date, later, includes, least) => {
  const [then, now] = [date, later].map((date) => stoppedMarket({ date, securities: 200 }))
  const pastOf = ({ market, bars }: StoppedMarket, key: string) => {
    const security = market.universe.find(key)!
    const { dayIndex } = then!.market.moment(then!.securityOf(key))
    return [1, 2, 3].map((ago) => [
      bars.dayBar(security, dayIndex - ago),
      isContract(security) && market.interestOf(security, dayIndex - ago),
    ])
  }
  const keys = then!.market.universe.all.filter(includes).map(keyOf)
  // Some have left the list by the later date and cannot be compared; `least` makes sure that
  // enough remain for the test to mean something.
  const kept = keys.filter((key) => now!.market.universe.find(key))
  expect(kept.length).toBeGreaterThan(least)
  for (const key of kept) expect(pastOf(now!, key), key).toEqual(pastOf(then!, key))
})

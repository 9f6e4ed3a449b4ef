/*
 * Checks the calendars of shares, bonds, new issues and economic figures against the market they
 * are drawn from. Markets with a stopped clock make the expected days and times fixed, and tests
 * that compare two dates build a second market. The expected values come partly from the market's
 * own data, such as ex-rights days and accrued interest, and partly from written dates whose
 * weekday or season matters.
 */
import { expect, it } from 'vitest'
import { accruedInterest } from '../market/models/bonds'
import { calendarOf, dateOfDay, dayOfDate } from '../market/time/calendar'
import { stoppedMarket } from '../testing/market'
import { bondCalendar, economicCalendar, newShares, shareCalendar } from './calendars'

const { source, market } = stoppedMarket({ date: 20261225 })

const entriesOn = (DateTime: number, section: string) =>
  shareCalendar(source)({ DateTime: String(DateTime) }).data[section]!.datas

it('names the shares that go ex-rights on a day, the day before and weeks ahead', () => {
  const { days } = calendarOf('china')
  const share = market.universe.find('600000.XSHG')!
  const right = market.closes.exRightsUntil(share, 5600).at(-1)!
  // The numbers are trading days, not calendar days, taken off the index of the ex-rights day. The
  // 20 has to agree with PROPOSED_BEFORE in the calendar.
  for (const [section, before] of Object.entries({ div4: 0, div5: 1, div7: 20 })) {
    const entries = entriesOn(dateOfDay(days[right.dayIndex - before]!), section)
    // The text speaks of ten shares, so cash of 0.35 a share is looked for as 3.50.
    expect(entries, section).toContainEqual(
      expect.objectContaining({
        zqdm: '600000',
        nr: expect.stringContaining((right.cash * 10).toFixed(2)),
      }),
    )
  }
})

it('has no share that pays when none goes ex-rights, and nothing at all on a Sunday', () => {
  expect(entriesOn(20261224, 'div4')).toEqual([])
  const { data } = shareCalendar(source)({ DateTime: '20261220' })
  expect(Object.values(data).flatMap(({ datas }) => datas)).toEqual([])
})

it('names a share that was new on a day the same way ever after', () => {
  // A listing on 24 December must read the same from a market whose clock stands in January, since
  // it depends on the day asked for and not on today.
  const later = stoppedMarket({ date: 20270111 }).source
  const { data } = shareCalendar(later)({ DateTime: '20261224' })
  expect(data.div10!.datas).toHaveLength(1)
  expect(entriesOn(20261224, 'div10')).toEqual(data.div10!.datas)
})

it('has interest of bonds alone that pay it then, on working days', () => {
  // The page size lifts the default of 20 rows, which could cut off the later days.
  const { data } = bondCalendar(source)({ pageSize: 9999 })
  expect(new Set(data.map(({ type }) => type))).toEqual(new Set(['付息', '评级', '登记']))
  // Sunday is 0 and Saturday 6, so the remainder by 6 is 0 for both. A date written with dashes is
  // parsed as UTC, hence getUTCDay.
  expect(data.filter(({ date }) => new Date(date).getUTCDay() % 6 === 0)).toEqual([])
  for (const { date, secuCode } of data.filter(({ type }) => type === '付息')) {
    const bond = market.universe.byGilCode.get(secuCode)!.bond!()
    expect(bond.coupons).toBeGreaterThan(1)
    let due = dayOfDate(Number(date.replaceAll('-', '')))
    const { indexAt } = calendarOf('china')
    const dayIndex = indexAt(due)
    // Walks back from the day of payment to the day on which the coupon was due, known by having
    // the maturity's day of the month.
    while (dateOfDay(due) % 100 !== dateOfDay(bond.matures) % 100) due--
    // Payment must come on the first trading day from the due day on. If a coupon is due on a
    // Saturday and paid on Monday, the day before it is Friday, whose index is one less than
    // Monday's.
    expect(indexAt(due - 1), `${secuCode} on ${date}`).toBe(dayIndex - 1)
    // Interest starts again from 0 on a due day, except at maturity, which is left out here.
    if (due < bond.matures) expect(accruedInterest(bond, due)).toBe(0)
    expect(accruedInterest(bond, due - 1)).toBeGreaterThan(0)
  }
})

it('offers no share for subscription that is traded already', () => {
  const offered = newShares(source)().data.div1.flatMap(({ data }) => data)
  // Without this check an empty offer would pass the next line unnoticed.
  expect(offered).not.toEqual([])
  expect(offered.filter(({ zqdm }) => market.universe.find(`${zqdm}.XSHG`))).toEqual([])
})

it('publishes each economic figure on its own day, at its time, and names it as the one before in the next month', () => {
  const on = (date: number, clock = '23:50') =>
    economicCalendar(stoppedMarket({ date, clock, securities: 20 }).source)().data
  const named = (name: string, rows: ReturnType<typeof on>) =>
    rows.find(({ indexName }) => indexName === name)!

  const thursday = on(20261217, '14:10')
  expect(thursday.map(({ indexName }) => indexName)).toContain('初请失业金人数')
  // Times are HH:MM with leading zeros, so comparing them as text gives their order. A figure
  // still to come has an empty value.
  for (const { time, publishValue } of thursday) expect(!!publishValue).toBe(time <= '14:10')
  expect(on(20261220)).toEqual([])
  // The 9th of May is a Saturday.
  const [april, may] = [on(20260409), on(20260511)].map((rows) => named('CPI同比', rows))
  // April's figure falls due on Thursday the 9th. May's is due on Saturday and comes on Monday the
  // 11th, yet it must look back from the 9th to find the same April value.
  expect(may!.preValue).toBe(april!.publishValue)
  expect(on(20261225).filter(({ country }) => country === '美国')).toEqual([])
  // Summer time moves what comes from abroad.
  const timeOf = (date: number, name: string) => named(name, on(date))!.time
  expect([20260601, 20261201].map((date) => timeOf(date, 'ISM制造业PMI'))).toEqual([
    '22:00',
    '23:00',
  ])
  expect([20260604, 20261203].map((date) => timeOf(date, '初请失业金人数'))).toEqual([
    '20:30',
    '21:30',
  ])
  expect([20260624, 20261124].map((date) => timeOf(date, 'IFO商业景气指数'))).toEqual([
    '16:00',
    '17:00',
  ])
})

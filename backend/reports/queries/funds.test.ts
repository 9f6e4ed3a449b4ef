/*
 * Checks the net values, dividends and yields that the fund queries answer on a market stopped on
 * 25 December 2026. Most tests compare neighbouring rows of a trend, since the change, the
 * percentage and the adjustment have to agree with one another whatever the values are.
 */
import { expect, test } from 'vitest'
import { stoppedMarket } from '../../testing/market'
import { foundingOf } from '../funds/houses'
import { dashed } from '../indicators'
import { answerQuery } from '.'

const { source, securityOf } = stoppedMarket({ date: 20261225 })

type Row = Record<'infodate' | 'redate' | 'describe' | 'type', string> &
  Record<'pdgr' | 'change' | 'changepct' | 'annualization' | 'profit', number>
/**
 * The fields come last, so a test can replace the default fund with its own GilCode.
 */
const ask = (subject: string, fields: object = {}) =>
  answerQuery(source, {
    ApiName: `FT.Fundamentals.Fund.${subject}`,
    GilCode: '000001.OF',
    ...fields,
  }).data.rows as Row[]

test('a dividend lowers the net value, is no loss, and is undone by both adjustments', () => {
  const { redate, describe } = ask('DividendRecord').at(-1)!
  // The text states the cash for ten units, so 1.5元 means 0.15 a unit. The lookahead skips the 10
  // that stands before 份.
  const cash = Number(/[\d.]+(?=元)/.exec(describe)![0]) / 10
  expect(cash).toBeGreaterThan(0)
  const step = (SubscriptionWay: string) => {
    const [before, day] = ask('MarketTrend', { EndDate: redate, SubscriptionWay }).slice(-2)
    // What the net value moved beyond the stated change. From 1.20 to 1.06 with 0.15 paid, the
    // change is 0.01 and this gives -0.15, the dividend; adjusted values should give 0.
    return day!.pdgr - before!.pdgr - day!.change
  }
  expect(step('No')).toBeCloseTo(-cash, 6)
  for (const way of ['Front', 'Back']) expect(step(way)).toBeCloseTo(0, 6)
  const newest = (SubscriptionWay: string) => ask('MarketTrend', { SubscriptionWay }).at(-1)!.pdgr
  // Forward adjustment leaves the newest value alone and alters the past; backward adjustment does
  // the reverse.
  expect(newest('Front')).toBe(newest('No'))
  expect(newest('Back')).toBeGreaterThan(newest('No'))
})

test('a change in per cent is that of the net values beside it, however they are adjusted', () => {
  for (const SubscriptionWay of ['No', 'Front', 'Back']) {
    const [before, day] = ask('MarketTrend', { SubscriptionWay }).slice(-2)
    expect(day!.changepct).toBeCloseTo((day!.pdgr / before!.pdgr - 1) * 100, 1)
  }
})

test('a fund begins at one yuan, and no row precedes the begin date or the founding', () => {
  // 20 December 2026 is a Sunday, so the first row is Monday's.
  expect(ask('MarketTrend', { BeginDate: '2026-12-20' })[0]!.infodate).toBe('2026-12-21')
  const founded = dashed(foundingOf(securityOf('000001.QPLRVT')))
  const [first] = ask('MarketTrend', { BeginDate: '1906-12-25' })
  // The founding need not be a trading day, so only its month is compared exactly.
  expect([first!.infodate >= founded, first!.infodate.slice(0, 7)]).toEqual([
    true,
    founded.slice(0, 7),
  ])
  expect(first!.pdgr).toBeCloseTo(1, 3)
  expect(ask('DividendRecord')[0]!.redate > founded).toBe(true)
})

test('a month changes by the same amount, wherever the answer begins', () => {
  const november = (BeginDate: string) =>
    ask('MarketTrend', { BeginDate, TimePeriod: 'Month' }).find(
      ({ infodate }) => infodate === '2026-11-30',
    )
  // The spread turns a missing row into an object, so two missing rows cannot pass as equal.
  expect(november('2026-11-18')).toEqual({ ...november('2026-01-01'), type: '净值' })
})

test('a money-market fund tells yields beside its one yuan', () => {
  const row = ask('MarketTrend', { GilCode: '003001.OF' }).at(-1)!
  expect(row.pdgr).toBe(1)
  expect(row.type).not.toBe('净值')
  // Income on ten thousand units over 365 days, in per cent, is 3.65 times the daily figure: 0.4 a
  // day makes 1.46.
  expect(row.profit * 3.65).toBeCloseTo(row.annualization, 0)
})

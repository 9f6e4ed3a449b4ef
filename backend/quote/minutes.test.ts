/*
 * Runs a stopped clock through some minutes of a day and notes the total volume that the live
 * quote shows in each. It then compares these totals with the sum of the day's single deals and
 * with the points of the minute chart. All three must agree, minute by minute.
 */
import { expect, it } from 'vitest'
import { minuteIndex, timeAfter, tradingDay } from '@/dictionaries/time/sessions'
import { lateSection } from '../market/time/lateSession'
import { timestampOf } from '../market/time/moments'
import { hoursOn } from '../market/time/rules'
import { ticksOf } from '../market/trading/ticks'
import { stoppedMarket } from '../testing/market'
import { trends } from './trends'

/**
 * In milliseconds; it does not divide a minute evenly, so looks fall at shifting offsets within
 * the minutes.
 */
const LOOK_EVERY = 700

it.each([
  ['600519.XSHG', '10:28', 3],
  ['600519.XSHG', '11:28', 95],
  ['300750.XSHE', '14:55', 12],
  ['300750.XSHE', '15:28', 2],
  ['00700.XHKG-M', '11:58', 65],
  ['IF888.CCFX', '14:57', 4],
  ['CU888.XSGE', '10:13', 20],
  ['000300.XSHG', '13:00', 3],
])(
  'a minute of %s has one volume live, in deals and in a chart, from %s on',
  (key, clock, minutes) => {
    const { source, securityOf } = stoppedMarket({ date: 20261223, clock })
    const { market } = source
    const security = securityOf(key)
    const { dayIndex } = market.moment(security)
    const { sections } = hoursOn(security, dayIndex)
    const day = tradingDay(security.kind.hasLateSession ? [...sections, lateSection] : sections)
    /** As terminals count: a full minute begins the next one, but for a close. */
    const minuteOf = (time: number) => minuteIndex(day, Math.floor(timestampOf(time) / 100_000)) + 1

    /** What had been traded by the end of each minute. */
    const live = new Map<number, number>()
    // Starts at the full minute, so that the first one is watched from its beginning.
    const from = Math.floor(market.clock.now() / 60_000) * 60_000
    for (let now = from; now < from + minutes * 60_000; now += LOOK_EVERY) {
      market.clock.set(now)
      const { time, volume, lateVolume } = market.quote(security)
      // Later looks overwrite earlier ones, which leaves the last total seen in each minute.
      live.set(minuteOf(time), volume + lateVolume)
    }
    // Guards against a quote that stands still, with which the loop below would prove little.
    expect(live.size).toBeGreaterThan(1)

    const points = trends(source, { prod_code: key, fields: 'business_amount' }, true)[key]!
    const deals = ticksOf(market, security, dayIndex)
    for (const [minute, volume] of live) {
      // Volumes are running totals, so every deal up to and including the minute counts.
      const dealt = deals.filter(({ time }) => minuteOf(time) <= minute)
      const traded = dealt.reduce((sum, deal) => sum + deal.volume, 0)
      const end = timeAfter(day, minute)
      const point = points.find(([time]) => Number(time) % 10_000 === end)
      expect([traded, point![1]], `until ${end}`).toEqual([volume, volume])
    }
  },
)

/*
 * Checks where a trading day stands at a given moment, and which clock minute a count of trading
 * minutes leads to. `momentOf` turns market time into a day, a status and the time traded; the
 * last test goes the other way, through `spansOf`, `minuteAfter` and `stampOf`.
 */
import { expect, it } from 'vitest'
import { dayOfDate } from './calendar'
import { momentOf, spansOf, minuteAfter, stampOf } from './moments'
import { tradeRules, type RuleName } from './rules'

/**
 * Times are HHMM numbers, so hours and minutes are taken apart first: 930 gives 9 × 60 + 30 = 570
 * minutes.
 */
const at = (date: number, time: number) =>
  dayOfDate(date) * 86_400_000 + (Math.floor(time / 100) * 60 + (time % 100)) * 60_000

// The minutes are those traded so far, without breaks: a share at 13:01 has 120 from the morning
// and 1 more. At 8:30 it still shows the day before, since the new one begins 45 minutes ahead of
// the 9:30 opening.
it.each<[rule: RuleName, date: number, time: number, day: number, status: string, minutes: number]>(
  [
    ['share', 20261225, 830, 20261224, 'ENDTR', 240],
    ['share', 20261225, 850, 20261225, 'START', 0],
    ['share', 20261225, 920, 20261225, 'OCALL', 0],
    ['share', 20261225, 930, 20261225, 'TRADE', 0],
    ['share', 20261225, 1200, 20261225, 'BREAK', 120],
    ['share', 20261225, 1301, 20261225, 'TRADE', 121],
    ['share', 20261227, 1000, 20261225, 'ENDTR', 240],
    // Friday evening is Monday's trading day, and so is the night behind it.
    ['longNightFuture', 20261225, 2130, 20261228, 'TRADE', 30],
    ['longNightFuture', 20261226, 100, 20261228, 'TRADE', 240],
    ['longNightFuture', 20261226, 1000, 20261228, 'BREAK', 330],
    ['longNightFuture', 20261228, 900, 20261228, 'TRADE', 330],
    // No night leads over a holiday.
    ['eveningFuture', 20260930, 2130, 20260930, 'ENDTR', 345],
    ['eveningFuture', 20261008, 930, 20261008, 'TRADE', 30],
    // The eves of some holidays end early.
    ['hongKong', 20261224, 1100, 20261224, 'TRADE', 90],
    ['hongKong', 20261224, 1430, 20261224, 'ENDTR', 150],
    ['america', 20261127, 1330, 20261127, 'ENDTR', 210],
    // Christmas in Europe and America is none in Tokyo.
    ['europe', 20261225, 1000, 20261224, 'ENDTR', 510],
    ['worldFuture', 20261225, 1000, 20261224, 'ENDTR', 1380],
    ['asia', 20261225, 1000, 20261225, 'TRADE', 60],
    ['northbound', 20261225, 1000, 20261224, 'ENDTR', 240],
    ['hongKong', 20261225, 1000, 20261224, 'ENDTR', 150],
    ['america', 20261224, 840, 20261223, 'ENDTR', 390],
    ['america', 20261224, 850, 20261224, 'PRETR', 0],
  ],
)('%s on %i at %i is %i, %s', (rule, date, time, day, status, minutes) => {
  const moment = momentOf(tradeRules[rule], at(date, time))
  expect(moment).toMatchObject({ date: day, status, elapsed: minutes * 60_000 })
})

it('stamps minutes of a night with the date and time on the clock', () => {
  const rule = tradeRules.longNightFuture
  const { dayIndex } = momentOf(rule, at(20261228, 1000))
  // After 330 minutes the night is just full, so the stamp is its close at 2:30 on Saturday;
  // minute 331 falls on Monday at 9:01.
  const stamps = [0, 1, 330, 331].map((minutes) =>
    stampOf(minuteAfter(spansOf(rule, dayIndex), minutes)),
  )
  expect(stamps).toEqual([202612252100, 202612252101, 202612260230, 202612280901])
})

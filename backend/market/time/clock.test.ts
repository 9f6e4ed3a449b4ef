/*
 * Sets a faked system time and checks which market time a clock shows for it. Without options a
 * clock replays the latest opened day from 10:30 until Shanghai trades, then keeps to the real
 * time; options or `set` rule that switch out. The last test covers how dates asked for by the
 * real calendar are turned into the market's.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { stampOf } from './moments'
import { dateOfDay } from './calendar'
import { createClock, daysMeant, type ClockOptions } from './clock'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const HOUR = 3_600_000
/**
 * The fixed offset makes the cases independent of the computer's own time zone.
 */
const atRealTime = (time: string) => vi.setSystemTime(new Date(`${time}+08:00`))
const shown = ({ now }: ReturnType<typeof createClock>) => stampOf(Math.floor(now() / 60_000))

it.each([
  ['a morning before the opening', '2026-12-28T09:29', 202612251030],
  ['the opening', '2026-12-28T09:30', 202612280930],
  ['the last minute of a morning', '2026-12-28T11:29', 202612281129],
  ['the noon break', '2026-12-28T11:30', 202612281030],
  ['an evening', '2026-12-28T15:00', 202612281030],
  ['a night', '2026-12-29T00:10', 202612281030],
  ['a weekend', '2026-12-27T20:00', 202612251030],
  ['a holiday', '2027-01-01T10:00', 202612311030],
])('has something to show at %s', (_, real, market) => {
  atRealTime(real)
  expect(shown(createClock({}))).toBe(market)
})

it('gets to the real time when Shanghai trades again, and never goes back', () => {
  const start = Date.parse('2026-12-31T00:00+08:00')
  // The five days hold a trading day, a holiday and a weekend. Starts 7 hours apart fall on a
  // different hour of the day each time.
  for (let begun = 0; begun < 5 * 24; begun += 7) {
    vi.setSystemTime(start + begun * HOUR)
    const clock = createClock({})
    for (let [before, hours] = [clock.now(), 1]; hours < 5 * 24; hours++) {
      vi.setSystemTime(start + (begun + hours) * HOUR)
      const now = clock.now()
      // More than an hour passes when the clock jumps from the replayed day to the real time; less
      // would mean that it had gone back.
      expect(now - before).toBeGreaterThanOrEqual(HOUR)
      before = now
    }
    // Market time is Beijing's clock read as if it were UTC, hence the 8 hours.
    expect(clock.now()).toBe(Date.now() + 8 * HOUR)
  }
})

it.each<[string, ClockOptions]>([
  ['time', { clock: '14:00' }],
  ['date', { date: 20261223 }],
  ['speed', { speed: 2 }],
])('stays with a %s that it was given', (_, options) => {
  atRealTime('2026-12-28T09:00')
  const clock = createClock(options)
  const began = clock.now()
  // This passes 9:30, where a clock without options would jump to the real time.
  vi.advanceTimersByTime(HOUR)
  expect(clock.now() - began).toBe(HOUR * clock.speed)
})

it('stays where it was set, whatever it showed before', () => {
  atRealTime('2026-12-28T10:00')
  const clock = createClock({})
  clock.set(clock.now() - 24 * HOUR)
  vi.advanceTimersByTime(4 * HOUR)
  expect(shown(clock)).toBe(202612271400)
})

// In the first case the end becomes the market's day. The beginning, 30 days before the real
// today, would lie after that, so it moves to 30 days before the market's.
it.each<[string, asked: [number, number], meant: [number, number]]>([
  ['up to today', [20281124, 20281224], [20261125, 20261225]],
  ['that it has come to', [20260101, 20281224], [20260101, 20261225]],
  ['that is over', [20261001, 20261101], [20261001, 20261101]],
  ['of the future', [20281101, 20281201], [20281101, 20281201]],
])('takes a range %s as a terminal means it', (_, asked, meant) => {
  atRealTime('2028-12-24T10:00')
  const clock = createClock({ date: 20261225 })
  expect(daysMeant(clock, ...asked).map(dateOfDay)).toEqual(meant)
})

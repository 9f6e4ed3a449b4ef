/*
 * Pins the market status at given moments, for markets with hours of their own, with sections
 * handed in, and with a clock in another time zone. `now` is passed wherever a key is, so the
 * results do not depend on when the tests run.
 */
import { expect, it } from 'vitest'
import { GetMarketStatus, MarketStatus } from './tradingStatus'

const { Closed, BeforeOpen, Trading, AfterClose } = MarketStatus

/** 2024-05-06 was a Monday. */
const at = (day: number, time: number) =>
  new Date(2024, 4, 5 + day, Math.floor(time / 100), time % 100)

/**
 * 2630 is 02:30 of the next morning, counted on past 24 hours; the night session stands first, as
 * it opens the trading day.
 */
const night = [
  { open_time: 2100, close_time: 2630 },
  { open_time: 900, close_time: 1130 },
  { open_time: 1330, close_time: 1500 },
]

// With a close at 1500 and 40 minutes of late data, 1540 still counts as Trading and 1541 is
// AfterClose.
it.each([
  ['600000.XSHG', 3, 924, BeforeOpen],
  ['600000.XSHG', 3, 925, Trading],
  ['600000.XSHG', 3, 1200, Trading],
  ['600000.XSHG', 3, 1540, Trading],
  ['600000.XSHG', 3, 1541, AfterClose],
  ['600000.XSHG', 6, 1000, Closed],
  ['00700.XHKG-M', 3, 1630, Trading],
  ['00700.HK', 3, 1631, AfterClose],
  ['USDCNY.FXCFES', 7, 1200, Trading],
  ['A50.FTSE', 3, 500, Trading],
  ['A50.FTSE', 3, 501, Closed],
  ['A50.FTSE', 6, 200, Closed],
  // Night sessions of the trading day that follows
  ['AU2412.XSGE', 1, 2200, Trading],
  ['AU2412.XSGE', 2, 100, Trading],
  ['AU2412.XSGE', 2, 830, Trading],
  ['AU2412.XSGE', 2, 1545, AfterClose],
  ['AU2412.XSGE', 2, 2000, BeforeOpen],
  ['AU2412.XSGE', 6, 100, Trading],
  ['AU2412.XSGE', 6, 2200, Closed],
  ['AU2412.XSGE', 1, 100, BeforeOpen],
])('%s on day %i at %i', (key, day, time, status) => {
  // Each row gets these sections, yet 600000.XSHG is BeforeOpen at 924, after their 900: its hours
  // do not come from them.
  expect(GetMarketStatus(key, { now: at(day, time), sectionsOf: () => night })).toBe(status)
})

it('reads the hours of US shares on their own clock', () => {
  const status = (time: string) => GetMarketStatus('AAPL.XNAS', { now: new Date(time) })
  // New York is four hours behind UTC in May, so 13:29Z is 09:29 there.
  expect(status('2024-05-07T13:29:00Z')).toBe(BeforeOpen)
  expect(status('2024-05-07T21:31:00Z')).toBe(AfterClose)
  // Still Friday 22:00 in New York, though Saturday in UTC, hence AfterClose and not Closed.
  expect(status('2024-05-11T02:00:00Z')).toBe(AfterClose)
})

it.each([
  // New York trades from Sunday evening to Friday afternoon.
  ['CL001.XNYM', '2024-05-08T03:00:00Z', Trading],
  ['CL001.XNYM', '2024-05-10T20:30:00Z', Trading],
  ['CL001.XNYM', '2024-05-11T05:00:00Z', Closed],
  ['CL001.XNYM', '2024-05-12T21:30:00Z', Closed],
  ['CL001.XNYM', '2024-05-12T23:00:00Z', Trading],
  ['CL001.XNYM', '2024-05-13T07:00:00Z', Trading],
  ['CAD.3M.S.XLME', '2024-05-13T01:00:00Z', Trading],
])('knows the hours of %s without its sections: %s', (key, time, status) => {
  expect(GetMarketStatus(key, { now: new Date(time) })).toBe(status)
})

it('reads sections on the clock of their market', () => {
  const status = (time: string) =>
    GetMarketStatus('DJI.GL-AMER', {
      now: new Date(time),
      sectionsOf: () => [{ open_time: 930, close_time: 1600 }],
      // Minutes from UTC: 13:00Z becomes 09:00, before the open at 930, and 14:00Z becomes 10:00,
      // after it.
      offsetOf: () => -240,
    })
  expect(status('2024-05-07T13:00:00Z')).toBe(BeforeOpen)
  expect(status('2024-05-07T14:00:00Z')).toBe(Trading)
})

it('is closed for no security', () => {
  expect(GetMarketStatus()).toBe(Closed)
})

/*
 * Checks, on fake timers, when `watchResets` reports markets: after a new trading day, and after
 * the clock turns to the real time.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { createMarket } from '..'
import { dayOfDate } from './calendar'
import { watchResets } from './resets'

afterEach(() => vi.useRealTimers())

it('tells of the new day of a market whose securities are made on demand', () => {
  vi.useFakeTimers()
  const market = createMarket({ clock: '07:50', date: 20261224, speed: 0, securities: 20 })
  const told: string[] = []
  const stop = watchResets(market, (markets) => told.push(...markets))
  expect(market.universe.find('USDCNYATM1W.XBFXOPV')).toBeDefined()
  // The watch looks once in 500 ms. This look notes the late security's first date; without it the
  // leap to 8:05 would have nothing to differ from.
  vi.advanceTimersByTime(600)
  expect(told).toEqual([])
  market.clock.set(dayOfDate(20261224) * 86_400_000 + (8 * 60 + 5) * 60_000)
  vi.advanceTimersByTime(600)
  stop()
  expect(told).toContain('XBFXOPV')
})

it('has every market begin anew when the clock leaps to the real time', () => {
  vi.useFakeTimers({ now: new Date('2026-12-28T12:59+08:00') })
  const told: string[][] = []
  const stop = watchResets(createMarket({ securities: 20 }), (markets) => told.push(markets))
  vi.advanceTimersByTime(59_000)
  expect(told).toEqual([])
  vi.advanceTimersByTime(60_000)
  stop()
  // One look gathers the markets into a single call, though their dates need not have changed.
  expect(told).toHaveLength(1)
  expect(told[0]).toEqual(expect.arrayContaining(['XSHG', 'XSHE', 'XHKG-M', 'CCFX']))
})

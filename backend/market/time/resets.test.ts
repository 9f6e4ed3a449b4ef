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
  vi.advanceTimersByTime(600)
  expect(told).toEqual([])
  market.clock.set(dayOfDate(20261224) * 86_400_000 + (8 * 60 + 5) * 60_000)
  vi.advanceTimersByTime(600)
  stop()
  expect(told).toContain('XBFXOPV')
})

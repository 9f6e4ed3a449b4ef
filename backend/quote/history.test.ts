/*
 * Checks that preparing a long history gives way to other work, and that candles then builds no
 * path itself.
 */
import { setImmediate } from 'node:timers/promises'
import { expect, it, vi } from 'vitest'
import { stoppedMarket } from '../testing/market'
import { candles, prepareCandles } from './history'

it.each([
  ['years of days', { candle_period: 6 }],
  ['months', { candle_period: 8 }],
  ['the days behind a date', { date: 20240102, search_direction: 2 }],
])('lets other calls through while %s are worked out, and then has them all', async (_, asked) => {
  const { source } = stoppedMarket({ date: 20261225 })
  const prod_code = 'EURUSD25P3M.XBFXOPV'
  const params = { prod_code, fields: 'close_px', data_count: 500, ...asked }
  // The immediate fires only when the event loop turns, so it wins only if the preparation pauses
  // before it is done.
  const first = await Promise.race([prepareCandles(source, params), setImmediate('another call')])
  expect(first).toBe('another call')
  await prepareCandles(source, params)
  // Set up after the preparation, whose own building must not count.
  const build = vi.spyOn(source.market, 'buildPath')
  expect(candles(source, params)[prod_code]!.length).toBeGreaterThan(200)
  expect(build).not.toHaveBeenCalled()
})

// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { REDAROR_EVENT_ID } from '@/chart_engine'
import { openBars } from '@/chart_engine/samples/barChart'
import { dailyPacket } from '@/chart_engine/samples/dailyBars'
import { stubCanvas } from '@/chart_engine/samples/testCanvas'
import type { EngineChart, EngineEvents } from '../frame/useEngineChart'
import { noRange } from './rangeState'
import { useRangeView } from './useRangeView'

afterEach(() => vi.useRealTimers())

test.each([
  ['fills the width', false, 18],
  ['keeps the width of its bars where their number is locked', true, 160],
])('a short history %s, and the next one has a whole page', (_, isLocked, slots) => {
  vi.useFakeTimers()
  stubCanvas()
  const { facade: engine, chart } = openBars()
  engine.SetIsLockKlineCount(isLocked)
  // Only the event that runs `fit` is connected; `follow` never runs here.
  const listen = ({ RECV_HISTROY_DATA }: EngineEvents) =>
    engine.AddEventCallback({
      event: REDAROR_EVENT_ID.RECV_HISTROY_DATA,
      callback: RECV_HISTROY_DATA!,
    })
  // `onScopeDispose` needs an active scope, which a component would otherwise provide.
  const view = effectScope().run(() =>
    useRangeView({ engine, listen } as unknown as EngineChart, {
      state: () => noRange,
      range: () => undefined,
    }),
  )!
  const slotsOf = (bars: number) => {
    // As in `clear` of the feed, this comes before the new data and releases a range still held
    // for the short history. Without it the 500 bars could inherit the narrow page.
    view.expect(false)
    engine.SetData(dailyPacket(bars))
    return chart.viewport.count
  }
  // The order counts: 18 bars come first, and the long history after them must return to 160
  // slots.
  expect([slotsOf(18), slotsOf(500)]).toEqual([slots, 160])
})

import type { KLineChartContainer } from '../kline/klineChartContainer'
import type { ChartEventId, ChartOption } from '../types'
import { dailyPacket } from './dailyBars'
import { userOf, type At } from './pointer'
import { openChart } from './testCanvas'

/** A drawn chart of 500 days for tests of what the user does: 160 bars are in view, from the 340th. */
export function openBars(more: Partial<ChartOption> = {}) {
  const facade = openChart({
    Type: '历史K线图',
    Symbol: '600000.XSHG',
    Windows: [{}, { Index: 'VOL' }, { Index: 'MACD' }],
    Border: { Right: 56, Bottom: 25 },
    DragDownload: { Day: { Enable: true } },
    KLine: { DragMode: 2 },
    SelectRectRightMenu: true,
    IsApiPeriod: true,
    ...more,
  })
  const packet = dailyPacket(500)
  facade.SetData(packet)
  const chart = facade.REDarorContainer as unknown as KLineChartContainer
  chart.DrawStart()
  return {
    facade,
    chart,
    packet,
    user: userOf(chart),
    /** A place on the middle of a bar. */
    at: (index: number, y = 150): At => [
      chart.Frame.GetXFromIndex(index - chart.viewport.offset),
      y,
    ],
    /** The payloads of an event from now on. */
    told(event: ChartEventId): unknown[][] {
      const calls: unknown[][] = []
      facade.AddEventCallback({ event, callback: (...payload) => calls.push(payload) })
      return calls
    },
  }
}

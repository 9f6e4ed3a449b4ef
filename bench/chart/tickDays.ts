/*
 * Builds a chart of one or more days of currency ticks, 15,000 a day, all in view. The same array
 * of rows fills the chart and then takes each new tick, of which only the changed tail goes to the
 * engine.
 */
import { BuildMinuteCoordinate, REDaror } from '@/chart_engine'
import type { TickItem } from '@/chart_engine/ticks/types'
import { buildChartOption } from '@/components/quotes/charts/frame/chartOption'
import { putRow } from '@/components/quotes/charts/fx/history/putRow'
import { shareSections } from '@/dictionaries/time/sessions'
import type { MeasuredChart } from './chartAdapters'

const TICKS_A_DAY = 15_000
const symbol = 'USDCNY.T.FXCFES'
const lines = ['dealPrice', 'buyPrice', 'sellPrice'].map((id) => ({ id, isShow: true }))

/** Every third second, on a line that is as rough in a day as in a month. */
function tickAt(day: number, i: number, share: number) {
  const seconds = 3 * i
  // Gives six digits: for i = 14,999 the 44,997 seconds become 122957.
  const time = [seconds / 3600, (seconds / 60) % 60, seconds % 60]
    .map((part) => String(Math.floor(part)).padStart(2, '0'))
    .join('')
  const dealPrice = 7 + Math.sin(share * 9) / 50 + Math.sin(i * i) / 1000
  const sides = { buyPrice: dealPrice - 0.002, sellPrice: dealPrice + 0.002 }
  // Days are added to the number itself, so they must stay within the month.
  return { date: 20261201 + day, time, dealPrice, ...sides } satisfies TickItem
}

/** So many days of an interbank currency, all in view. Each tick is a new row. */
export const tickDays =
  (days: number) =>
  (host: HTMLElement): MeasuredChart => {
    const chart = REDaror.Init(host)
    chart.SetOption(buildChartOption({ trendOrKline: 'FOREIGNHISTORYTICK', symbol, splitType: 2 }))
    const length = days * TICKS_A_DAY
    const rows = Array.from({ length }, (_, i) =>
      tickAt(Math.floor(i / TICKS_A_DAY), i % TICKS_A_DAY, i / length),
    )
    const packet = {
      symbol,
      px_precision: 4,
      yclose: 7,
      MultiTickDataOptions: lines,
      data: rows,
    }
    chart.SetData(packet, shareSections, BuildMinuteCoordinate(shareSections))
    // Goes on where the last day ended: 15,000 gives 123000, three seconds after its last row.
    let next = TICKS_A_DAY
    return {
      tick() {
        // putRow answers the index from which rows are sent.
        chart.UpdateLastData(rows.slice(putRow(rows, tickAt(days - 1, next++, 1))))
        chart.REDarorContainer!.DrawStart()
      },
      // Has to exist, because chart.ts scrolls every chart before it measures.
      scroll: () => {},
      visible: () => chart.REDarorContainer!.viewport.count,
      dispose: () => chart.dispose(),
    }
  }

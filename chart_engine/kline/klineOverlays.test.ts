// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { OverlayKLinePaint } from '../paint/overlayKLinePaint'
import { openBars } from '../samples/barChart'
import { dailyPacket } from '../samples/dailyBars'
import { stubCanvas } from '../samples/testCanvas'
import { ChartStyleResource as style } from '../style/resource'
import type { KLineDataPacket } from '../types'

let bars: ReturnType<typeof openBars>
const overlay = (symbol: string): KLineDataPacket => ({ ...dailyPacket(500, 8), symbol })

beforeEach(() => {
  stubCanvas()
  bars = openBars()
})
afterEach(() => bars.facade.dispose())

test("overlays wear the colours of a new skin, unless theirs is the caller's", () => {
  const wear = (...Color: string[]) => {
    // The style is shared by the whole module, so each test about colours sets its own list before
    // it lays overlays.
    style.OverlaySymbol.Color = Color
    bars.chart.ReloadResource()
  }
  wear('navy', 'brown')
  // A takes navy and C brown: the pink of B uses up no place in the list. That is why two colours
  // are enough for three overlays, and why C turns orange with the new skin.
  for (const [symbol, Color] of [['A'], ['B', 'pink'], ['C']] as [string, string?][])
    bars.chart.OverlaySymbol(symbol, { Color }, overlay(symbol))
  wear('skyblue', 'orange')
  expect(bars.chart.OverlayChartPaint).toMatchObject(
    ['skyblue', 'pink', 'orange'].map((Color) => ({ Color })),
  )
})

test('overlays that are laid anew, in any order, keep their colours', () => {
  style.OverlaySymbol.Color = ['navy', 'brown', 'teal']
  const { chart } = bars
  for (const symbol of ['A', 'B']) chart.OverlaySymbol(symbol, {}, overlay(symbol))
  chart.ClearOverlaySymbol()
  // C comes before A, yet must not get navy: the colour of A stays its own while A is away, which
  // leaves teal.
  for (const symbol of ['B', 'C', 'A']) chart.OverlaySymbol(symbol, {}, overlay(symbol))
  // The new one has taken what was free.
  expect(chart.OverlayChartPaint).toMatchObject(
    ['brown', 'navy', 'teal'].map((Color) => ({ Color })),
  )
})

test('overlays stand in the order of their places, whichever comes first', () => {
  const { chart } = bars
  for (const [Place, symbol] of [
    [2, 'C'],
    [0, 'A'],
    [1, 'B'],
  ] as const)
    chart.OverlaySymbol(symbol, { Place }, overlay(symbol))
  expect(chart.OverlayChartPaint).toMatchObject(['A', 'B', 'C'].map((Symbol) => ({ Symbol })))
})

test("an overlay's new price redraws the newest bar alone", () => {
  const packet = overlay('A')
  // The newest row is held back, so that the first update appends it and the second, with the same
  // date, replaces it. Only the latter can leave the other bars as they are drawn.
  bars.chart.OverlaySymbol('A', {}, { ...packet, data: packet.data!.slice(0, -1) })
  const wish = vi.spyOn(bars.chart.redraw, 'wish')
  for (const replace of [false, true])
    bars.chart.UpdateOverlayLastData({ ...packet, data: packet.data!.slice(-1) }, replace)
  expect(wish.mock.calls.map(([level]) => level)).toEqual(['full', 'light'])
})

test('over prices below 0 a rise stays one, and the axis tells it', () => {
  const { facade, chart, packet } = bars
  // Columns 1 to 5 are lowered by 100; the date in front and the columns from 6 on stay. Below 0 a
  // plain quotient turns its sign: from -80 to -76 is a rise of 4, but 4 / -80 is -5 percent.
  const data = packet.data!.map((row) =>
    row.map((value, i) => (i > 0 && i < 6 ? Number(value) - 100 : value)),
  )
  facade.SetData({ ...packet, data })
  facade.OverlaySymbol('A', {}, overlay('A'))
  chart.Draw()
  const { Max, Min } = (chart.OverlayChartPaint[0] as OverlayKLinePaint).GetMaxMin()!
  expect(Max).toBeGreaterThan(Min)
  const lines = chart.Frame.main.HorizontalInfo.map(({ Value, Message }) => [
    parseFloat(Message.find(Boolean)!),
    Value,
  ])
  expect(lines.length).toBeGreaterThan(1)
  // Sorted by the number in their labels, not by position, so the check below fails if a higher
  // label stands at a lower value.
  const [lower, upper] = lines.toSorted(([a = 0], [b = 0]) => a - b)
  expect(upper![1]).toBeGreaterThan(lower![1]!)
})

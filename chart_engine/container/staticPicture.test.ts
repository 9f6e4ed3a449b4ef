// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { BuildMinuteCoordinate } from '../intraday/minuteCoordinate'
import { openBars } from '../samples/barChart'
import { dailyPacket } from '../samples/dailyBars'
import { minuteDay } from '../samples/minuteDays'
import { openChart, stubCanvas } from '../samples/testCanvas'
import { ChartStyleResource as style } from '../style/resource'
import type { Pen } from '../types'
import { drawNewest, drawWhole, framesOf, type Container } from './staticPicture'

type Rectangle = [x: number, y: number, width: number, height: number]

/**
 * The right and bottom edges are left out, so rectangles side by side never share a point: one at
 * 10 with a width of 5 holds 10 to 14, not 15.
 */
const holds = ([left, top, width, height]: Rectangle, x: number, y: number) =>
  left <= x && x < left + width && top <= y && y < top + height

/** A pen that fills rectangles alone, and knows the colour of every point. */
function fillingPen() {
  // Each fill is kept with the clips in force at that moment, since a point gets the colour only
  // where all of them overlap.
  const filled: { color: unknown; areas: Rectangle[] }[] = []
  const saved: Rectangle[][] = []
  let clips: Rectangle[] = []
  let path: Rectangle
  const known: Record<string, unknown> = {
    measureText: () => ({ width: 10 }),
    save: () => saved.push(clips),
    restore: () => (clips = saved.pop()!),
    rect: (...area: Rectangle) => (path = area),
    // Makes a new array instead of pushing, or the lists that save has put aside would grow too.
    clip: () => (clips = [...clips, path]),
    fillRect: (...area: Rectangle) =>
      filled.push({ color: known.fillStyle, areas: [...clips, area] }),
    // Wiping counts as a fill without colour, so it hides what was filled there before.
    clearRect: (...area: Rectangle) => filled.push({ color: null, areas: [...clips, area] }),
  }
  // Whatever isn't known reads as a function that does nothing, so lines and texts leave no trace.
  // Assigned properties land in `known`, where fillRect finds fillStyle.
  const pen = new Proxy(known, { get: (own, name: string) => own[name] ?? (() => undefined) })
  const colorAt = (x: number, y: number) =>
    filled.findLast(({ areas }) => areas.every((area) => holds(area, x, y)))?.color ?? null
  return { pen: pen as unknown as Pen, colorAt }
}

test.each([
  ['wide bars', 0, 0],
  ['many bars a pixel', 20, 0],
  ['older bars', 0, 200],
])('a live tick leaves the picture as a whole draw makes it: %s', (_name, zoomSteps, back) => {
  stubCanvas()
  style.SetColorLookup((variable) => variable)
  const { chart, facade, user } = openBars()
  facade.SetData(dailyPacket(6000))
  chart.ChangeSelectedFrame(2)
  for (let i = 0; i < zoomSteps; i++) user.key('ArrowDown')
  chart.scroll(-back)
  chart.DrawStart()

  const { pen, colorAt } = fillingPen()
  // The slot of the newest bar, or the last visible slot when that bar is scrolled out of view.
  const slot = Math.min(chart.mainLength - chart.viewport.offset, chart.viewport.count) - 1
  const newest = Math.round(chart.Frame.GetXFromIndex(slot))
  const picture = () =>
    [1, newest - 2, newest - 1, newest, newest + 1].map((x) =>
      Array.from({ length: chart.canvasSize.height }, (_unused, y) => colorAt(x, y)),
    )
  drawWhole(chart, pen)
  const whole = picture()
  // Makes sure that the column at the left edge was painted at all, so that two empty pictures
  // can't pass as equal.
  expect(whole[0]).toContain(style.FrameSelectBarColor)
  // Paints over the same pen: what it wipes it has to restore, and the rest must stay.
  drawNewest(chart, pen)
  expect(picture()).toEqual(whole)
})

test("the last minute's volume is seen on the right edge, where the day ends", () => {
  stubCanvas()
  style.SetColorLookup((variable) => variable)
  const sections = [{ open_time: 930, close_time: 1130 }]
  const packet = minuteDay({ sections })
  packet.minute!.at(-1)!.vol = 1e6
  const Border = { Left: 30, Right: 30, Top: 30, Bottom: 20 }
  const facade = openChart({ Type: '分钟走势图', Symbol: packet.symbol, Border })
  facade.SetData([packet], sections, BuildMinuteCoordinate(sections))
  const chart = facade.REDarorContainer as unknown as Container
  chart.DrawStart()

  const { pen, colorAt } = fillingPen()
  const { ChartBorder: border } = framesOf(chart)[1]!
  // drawNewest clears its strip first, so the second round can't pass on colour left by the first.
  for (const draw of [drawWhole, drawNewest]) {
    draw(chart, pen)
    // The right edge itself lies within the window's clip only because that is a hairline wider
    // than the window.
    const color = colorAt(border.GetRight(), Math.round(border.GetBottom()) - 1)
    expect([style.UpBarColor, style.DownBarColor, style.UnchagneBarColor]).toContain(color)
  }
})

// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { openBars } from '../samples/barChart'
import { stubCanvas } from '../samples/testCanvas'
import type { Pen } from '../types'

// The pointer stands one pixel below the top of the title, so a label centred on it would begin
// above that edge.
test('the price at the upper edge of a window leaves the buttons of its title free', () => {
  stubCanvas()
  const { chart, user, at } = openBars()
  for (const { Frame } of chart.Frame.SubFrame) {
    const { ChartBorder } = Frame
    user.mouse('mousemove', at(400, ChartBorder.GetTopTitle() + 1))
    const boxes: number[][] = []
    const pen = Object.assign(document.createElement('canvas').getContext('2d')!, {
      fillRect: (...box: number[]) => boxes.push(box),
    })
    chart.ChartCorssCursor!.Draw(pen as Pen)
    // Boxes that start left of the window's right edge or are at most one pixel high are dropped,
    // which leaves the label on the right axis.
    const besideWindow = boxes.filter(
      ([left, , , height]) => left! >= ChartBorder.GetRight() && height! > 1,
    )
    expect(besideWindow.map(([, top]) => top)).toEqual([ChartBorder.GetTopTitle()])
  }
})

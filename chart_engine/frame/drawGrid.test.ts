import { expect, test } from 'vitest'
import { gridLine } from '../axis/axisSplitOperator'
import { Subject } from '../data/subject'
import type { Pen, Viewport } from '../types'
import { drawGridTexts } from './drawGrid'
import { KLineFrame } from './klineFrame'

/** A window from y = 100 to 200 for the values 0 to 100, with 15 pixels of canvas below it. */
function textsOf(lines: Partial<Pick<KLineFrame, 'HorizontalInfo' | 'VerticalInfo'>>) {
  const viewport: Viewport = { offset: 0, count: 10, rightGap: 0 }
  const frame = new KLineFrame({
    canvasSize: { width: 500, height: 215 },
    viewport,
    subject: new Subject(),
  })
  Object.assign(frame.ChartBorder, { Left: 60, Top: 100, Bottom: 15, TitleHeight: 0 })
  Object.assign(frame, { HorizontalMin: 0, HorizontalMax: 100, ...lines })
  const written: [baseline: string, y: number][] = []
  const pen = {
    textBaseline: '',
    measureText: () => ({ width: 10 }),
    fillText: (_text: string, _x: number, y: number) => written.push([pen.textBaseline, y]),
  }
  drawGridTexts(pen as unknown as Pen, frame)
  return written
}

test.each([
  [100, 107],
  [97, 107],
  [50, 150],
  [4, 193],
  [0, 193],
])('the label of %i stays inside its window', (value, y) => {
  expect(textsOf({ HorizontalInfo: [gridLine(value, ['label', null])] })).toEqual([['middle', y]])
})

test('dates are whole in a narrow lower edge', () => {
  expect(textsOf({ VerticalInfo: [gridLine(5, ['2026-08', null])] })).toEqual([['top', 201]])
})

/*
 * Checks where the labels of a grid are written and which pixels a title clears, without a real
 * canvas. Small objects stand in for the pen and record the calls, while the window is a real
 * KLineFrame whose border and range are set directly.
 */
import { expect, test, vi } from 'vitest'
import { gridLine } from '../axis/axisSplitOperator'
import { Subject } from '../data/subject'
import type { CoordinateInfo, Pen, Viewport } from '../types'
import { drawGridTexts, drawTitleGround } from './drawGrid'
import { KLineFrame } from './klineFrame'

function openWindow() {
  const viewport: Viewport = { offset: 0, count: 10, rightGap: 0 }
  return new KLineFrame({
    canvasSize: { width: 500, height: 215 },
    viewport,
    subject: new Subject(),
    Frame: { SubFrame: [] },
  })
}

/** A window from y = 100 to 200 for the values 0 to 100, with 15 pixels of canvas below it. */
function textsOf(lines: Partial<Pick<KLineFrame, 'HorizontalInfo' | 'VerticalInfo'>>) {
  const frame = openWindow()
  Object.assign(frame.ChartBorder, { Left: 60, Top: 100, Bottom: 15, TitleHeight: 0 })
  Object.assign(frame, { HorizontalMin: 0, HorizontalMax: 100, ...lines })
  const written: [baseline: string, y: number, text: string][] = []
  // The baseline is noted at the moment of writing, since the drawing code changes it on the same
  // object between texts.
  const pen = {
    textBaseline: '',
    // Every text is equally wide, so whether labels collide depends on their places alone.
    measureText: () => ({ width: 10 }),
    fillText: (text: string, _x: number, y: number) => written.push([pen.textBaseline, y, text]),
  }
  drawGridTexts(pen as unknown as Pen, frame)
  return written
}

// Values map to y = 200 - value, and a label keeps 7 pixels from either edge: 97 would lie at 103
// and moves to 107, 4 would lie at 196 and moves to 193.
test.each([
  [100, 107],
  [97, 107],
  [50, 150],
  [4, 193],
  [0, 193],
])('the label of %i stays inside its window', (value, y) => {
  expect(textsOf({ HorizontalInfo: [gridLine(value, ['label', null])] })).toEqual([
    ['middle', y, 'label'],
  ])
})

test('dates are whole in a narrow lower edge', () => {
  expect(textsOf({ VerticalInfo: [gridLine(5, ['2026-08', null])] })).toEqual([
    ['top', 201, '2026-08'],
  ])
})

// 13:00 and 15:00 have no room beside each other. The earlier one stays, unless the later is
// marked IsFixed and displaces it.
test('where times lie too close together, the close is told', () => {
  const times = ['09:30', '13:00', '15:00'].map((text, i) => gridLine([0, 0.5, 0.8][i]!, [text]))
  const closing = { ...times[2]!, IsFixed: true }
  const told = (last: CoordinateInfo) =>
    textsOf({ VerticalInfo: [times[0]!, times[1]!, last] }).map(([, , text]) => text)
  expect(told(times[2]!)).toEqual(['09:30', '13:00'])
  expect(told(closing)).toEqual(['09:30', '15:00'])
})

test('a title is wiped out by whole pixels: parts of one would grow darker with every trade', () => {
  const frame = openWindow()
  Object.assign(frame.ChartBorder, { Left: 62.5, Right: 58.75, Top: 101.25, TitleHeight: 27.5 })
  const pen = { clearRect: vi.fn(), fillRect: vi.fn() }
  drawTitleGround(pen as unknown as Pen, frame)
  // The title lies between 101.25 and 128.75 and is wiped from 102 to 129; across, it runs from 63
  // to the canvas edge at 500, beyond the right border.
  expect(pen.clearRect).toHaveBeenCalledExactlyOnceWith(63, 102, 437, 27)
  expect(pen.fillRect.mock.calls).toEqual(pen.clearRect.mock.calls)
})

import { Feature } from '@/dictionaries/features'
import { drawCustomLines, drawGridLines, drawGridTexts, drawTitleGround } from '../frame/drawGrid'
import type { BaseFrame } from '../frame/windowFrame'
import { hairline } from '../paint/strokes'
import { REDAROR_EVENT_ID as EVENT, type Pen, type SlotRange, type WindowFrame } from '../types'
import { paintOrder } from './paintOrder'
import type { REDarorContainer } from './redarorContainer'

export type Container = REDarorContainer<BaseFrame>

export const framesOf = (chart: Container) => chart.Frame.SubFrame.map(({ Frame }) => Frame)

/** Windows, axes and paints: everything but what follows the pointer. */
export function drawWhole(chart: Container, pen: Pen): void {
  if (chart.HasData) drawEmptyWindows(chart, pen)
  drawPaints(chart, pen, { from: 0, to: chart.viewport.count })
  chart.drawings.Draw(pen)
  for (const frame of framesOf(chart)) drawCustomLines(pen, frame)
  chart.mapEvent.fire(EVENT.ON_CUSTOM_VERTICAL_DRAW, pen, chart)
}

export function drawEmptyWindows(chart: Container, pen: Pen): void {
  for (const frame of framesOf(chart)) {
    drawGridLines(pen, frame)
    drawGridTexts(pen, frame)
  }
}

function drawPaints(chart: Container, pen: Pen, slots: SlotRange) {
  chart.MaskPaint?.Draw(pen)
  let window: WindowFrame | null = null
  for (const paint of paintOrder(chart)) {
    if (paint.ChartFrame !== window) {
      if (window) pen.restore()
      window = paint.ChartFrame
      keepWithin(pen, window)
    }
    paint.Draw(pen, slots)
  }
  if (window) pen.restore()
  if (chart.FeatureType === Feature.QuotePage) chart.exrights.Draw(pen)
  for (const paint of chart.ExtendChartPaint)
    if (!paint.IsDynamic && !paint.IsAnimation) paint.Draw(pen)
}

/**
 * Until the pen is restored, a value outside its window's range doesn't reach into the next window. A line
 * along the edge is seen in its whole width.
 */
function keepWithin(pen: Pen, { ChartBorder: border }: WindowFrame) {
  const edge = hairline()
  const top = border.GetTopTitle() - edge
  pen.save()
  pen.beginPath()
  pen.rect(border.GetLeft(), top, border.GetWidth() + edge, border.GetBottom() + edge - top)
  pen.clip()
}

/** Slots that a repaint of the newest one has to begin before it: lines join there. */
const LEAD = 2

/** Whether there is room before the newest point. */
export const canDrawNewest = (chart: Container): boolean => newestSlot(chart) > LEAD

const newestSlot = ({ mainLength, viewport }: Container) => mainLength - 1 - viewport.offset

/** Draws anew only what a change of the newest point can change; of one that is out of view, the titles alone tell. */
export function drawNewest(chart: Container, pen: Pen): void {
  if (newestSlot(chart) < chart.viewport.count) drawNewestStrip(chart, pen)
  for (const frame of framesOf(chart)) drawTitleGround(pen, frame)
}

/** Draws the strip from the middle of the bar before the newest one to the right edge. */
function drawNewestStrip(chart: Container, pen: Pen) {
  const newest = newestSlot(chart)
  const border = chart.Frame.ChartBorder
  const left = Math.floor(chart.Frame.GetXFromIndex(newest - 1))
  // Where many points share a pixel, all that reach into the strip were wiped out with it.
  const from = Math.min(newest - LEAD, Math.floor(chart.Frame.GetXData(left - 1)))
  const width = border.GetRight() + hairline() - left
  const strip = [left, border.GetTop(), width, border.GetHeight()] as const
  pen.save()
  pen.beginPath()
  pen.rect(...strip)
  pen.clip()
  pen.clearRect(...strip)
  for (const frame of framesOf(chart)) drawGridLines(pen, frame)
  drawPaints(chart, pen, { from, to: chart.viewport.count })
  chart.drawings.DrawFrom(pen, left)
  pen.restore()
}

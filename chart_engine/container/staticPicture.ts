import { Feature } from '@/dictionaries/features'
import { drawCustomLines, drawGridLines, drawGridTexts, drawTitleGround } from '../frame/drawGrid'
import type { BaseFrame } from '../frame/windowFrame'
import { hairline } from '../paint/strokes'
import { REDAROR_EVENT_ID as EVENT, type ChartPainter, type Pen, type SlotRange } from '../types'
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
  for (const paint of paintOrder(chart)) drawInWindow(pen, paint, slots)
  if (chart.FeatureType === Feature.QuotePage) chart.exrights.Draw(pen)
  for (const paint of chart.ExtendChartPaint)
    if (!paint.IsDynamic && !paint.IsAnimation) paint.Draw(pen)
}

/**
 * A value outside its window's range doesn't reach into the next window. A line along the edge is seen
 * in its whole width.
 */
function drawInWindow(pen: Pen, paint: ChartPainter, slots: SlotRange) {
  const border = paint.ChartFrame.ChartBorder
  const edge = hairline()
  const top = border.GetTopTitle() - edge
  pen.save()
  pen.beginPath()
  pen.rect(border.GetLeft(), top, border.GetWidth(), border.GetBottom() + edge - top)
  pen.clip()
  paint.Draw(pen, slots)
  pen.restore()
}

/** Slots that a repaint of the newest one has to begin before it: lines join there. */
const LEAD = 2

/** Whether the newest point is on screen with room before it. */
export function canDrawNewest({ mainLength, viewport }: Container): boolean {
  const newest = mainLength - 1 - viewport.offset
  return newest > LEAD && newest < viewport.count
}

/**
 * Draws anew only what a change of the newest point can change: the strip from the middle of the bar
 * before it to the right edge, and the ground of the titles.
 */
export function drawNewest(chart: Container, pen: Pen): void {
  const newest = chart.mainLength - 1 - chart.viewport.offset
  const border = chart.Frame.ChartBorder
  const left = Math.floor(chart.Frame.GetXFromIndex(newest - 1))
  // Where many points share a pixel, all that reach into the strip were wiped out with it.
  const from = Math.min(newest - LEAD, Math.floor(chart.Frame.GetXData(left - 1)))
  const strip = [left, border.GetTop(), border.GetRight() - left, border.GetHeight()] as const
  pen.save()
  pen.beginPath()
  pen.rect(...strip)
  pen.clip()
  pen.clearRect(...strip)
  for (const frame of framesOf(chart)) drawGridLines(pen, frame)
  drawPaints(chart, pen, { from, to: chart.viewport.count })
  chart.drawings.DrawFrom(pen, left)
  pen.restore()
  for (const frame of framesOf(chart)) drawTitleGround(pen, frame)
}

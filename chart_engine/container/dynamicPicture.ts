/*
 * Draws everything that lies above the static picture, which the caller has to put on the canvas
 * first. Later calls cover earlier ones: dynamic paints, cross, titles, paints meant to follow the
 * titles, animated paints, tools.
 */
import { REDAROR_EVENT_ID as EVENT } from '../types'
import type { Container } from './staticPicture'

/** Whether nothing but the titles lies above the static picture. */
export function hasOnlyTitles(chart: Container): boolean {
  // Has to match what drawDynamicPicture draws: anything added there needs its condition here, or
  // drawChart takes the canvas to hold nothing but titles above the picture.
  return (
    !chart.cursor.isOnChart &&
    !chart.ExtendChartPaint.some(({ IsDynamic }) => IsDynamic) &&
    !chart.animation.isRunning &&
    !chart.tools.some((tool) => tool.Draw && !tool.isIdle)
  )
}

/** Draws what follows the pointer above the static picture. */
export function drawDynamicPicture(chart: Container, by: 'Draw' | 'DrawDynamicInfo'): void {
  const pen = chart.Canvas
  const dynamic = chart.ExtendChartPaint.filter(({ IsDynamic }) => IsDynamic)
  for (const paint of dynamic) if (!paint.DrawAfterTitle) paint.Draw(pen)
  chart.ChartCorssCursor?.Draw(pen)
  drawTitles(chart, by)
  for (const paint of dynamic) if (paint.DrawAfterTitle) paint.Draw(pen)
  if (chart.animation.isRunning)
    for (const paint of chart.ExtendChartPaint) if (paint.IsAnimation) paint.Draw(pen)
  for (const tool of chart.tools) tool.Draw?.(pen)
}

function drawTitles(chart: Container, by: 'Draw' | 'DrawDynamicInfo') {
  const results = chart.TitlePaint.filter(({ IsDynamic }) => IsDynamic).map((title) => {
    const isIndicator = title.ClassName === 'DynamicChartTitlePainting'
    title.CursorIndex = chart.CursorIndex
    title.OnDrawEvent = chart.GetEventCallback(
      isIndicator ? EVENT.ON_INDEXTITLE_DRAW : EVENT.ON_TITLE_DRAW,
    )
    return title.Draw(chart.Canvas, chart)
  })
  // Pointer moves stop here, with the titles drawn but DRAW_INDEX_TITLE not fired.
  if (by === 'DrawDynamicInfo') return
  chart.mapEvent.fire(
    EVENT.DRAW_INDEX_TITLE,
    results.filter((result) => result !== null),
  )
}

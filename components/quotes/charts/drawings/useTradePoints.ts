/*
 * Draws a screen's trade points as custom pictures on the engine's chart and hands mouse events on
 * those icons back to the screen. Each point becomes one drawing record that carries the point's
 * id, and the icon events are emitted with the id and the mouse event that the engine supplies.
 */
import type { DrawPictureRecord } from '@/chart_engine'
import { MARKER_FONT, TRADE_GLYPHS } from '@/chart_engine/drawings/marks'
import { MARKER_CLASS } from '@/chart_engine/drawings/tools'
import type { EngineChart } from '../frame/useEngineChart'
import type { ChartEmit, ChartProps, TradePoint } from '../hub/types'

export type TradePointEvent = 'onPointsClick' | 'onPointsMove'

/**
 * Type 0 takes the first glyph and any other number the second, while the record's Type keeps the
 * number as given.
 */
const recordOf = ({ type, price, date, time, color, id }: TradePoint): DrawPictureRecord => ({
  ClassName: MARKER_CLASS,
  FrameID: 0,
  Value: [{ YValue: price, DateTime: { Date: date, Time: time } }],
  LineColor: color,
  Text: TRADE_GLYPHS[type === 0 ? 0 : 1],
  FontOption: MARKER_FONT,
  Type: type,
  Id: id,
  IsSale: true,
})

/** Marks the trades that the screen names. Each appears as soon as its bar is loaded. */
export function useTradePoints(
  props: Readonly<ChartProps>,
  chart: EngineChart,
  emit: ChartEmit<TradePointEvent>,
) {
  chart.keep(
    () => props.salePointsData?.map(recordOf),
    (engine, records) => {
      // The records are the complete list of points, so what was drawn before is cleared first.
      engine.ClearCustomChartDrawPicture()
      engine.CreateChartDrawPictureByStorage(records)
    },
  )
  chart.listen({
    ON_CUSTOM_ICON_MOUSEDOWN: (id: string, event: MouseEvent) => emit('onPointsClick', id, event),
    ON_CUSTOM_ICON_MOUSEMOVE: (id: string | undefined, event: MouseEvent) =>
      emit('onPointsMove', id, event),
  })
}

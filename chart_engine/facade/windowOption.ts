import type { IndicatorContainer } from '../container/indicatorContainer'
import type { KLineFrame } from '../frame/klineFrame'
import { ScriptIndicator } from '../indicators/scriptIndicator'
import { GetDevicePixelRatio } from '../pixel'
import type { WindowOption } from '../types'

type Container<F extends KLineFrame> = IndicatorContainer<F>

/** Gives a window the indicator and the buttons of its entry; an unknown indicator leaves it empty. */
export function setWindow<F extends KLineFrame>(
  container: Container<F>,
  entry: WindowOption,
  window: number,
): void {
  const item = container.Frame.SubFrame[window]
  const indicator = indicatorOf(container, entry)
  if (!item || !indicator) return
  const { Frame } = item
  container.WindowIndex[window] = indicator
  Frame.ModifyIndex = entry.Modify ?? Frame.ModifyIndex
  Frame.ChangeIndex = entry.Change ?? Frame.ChangeIndex
  Frame.CloseIndex = entry.Close ?? Frame.CloseIndex
  if (typeof entry.TitleHeight === 'number')
    Frame.ChartBorder.TitleHeight = entry.TitleHeight * GetDevicePixelRatio()
}

/** An entry's own script, or an indicator of the table. The user's parameters win over those of the entry. */
function indicatorOf<F extends KLineFrame>(container: Container<F>, entry: WindowOption) {
  const { Index = '', Args, StringFormat, FloatPrecision } = entry
  const own = entry.Script ? entry : entry.API
  if (own?.Script) return new ScriptIndicator(own.Name ?? '', own.Script, own.Args ?? [])
  const definition = container.definitionOf(Index)
  if (!definition) return null
  const isChosen = container.CustomIndexParamsData.has(Index)
  return ScriptIndicator.From({
    ...definition,
    ...(Args && !isChosen && { Args }),
    ...(StringFormat && { StringFormat }),
    ...(FloatPrecision !== undefined && { FloatPrecision }),
  })
}

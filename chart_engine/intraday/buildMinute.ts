import { indicatorOf } from '../facade/buildKLine'
import {
  setAxes,
  setBorder,
  setCommon,
  setCursor,
  setIndexParameters,
  isOff,
} from '../facade/optionSteps'
import type { ChartOption } from '../types'
import { MinuteChartContainer } from './minuteChartContainer'

/** Builds the chart of one or more trading days. */
export function CreateMinuteChartContainer(
  canvas: HTMLCanvasElement,
  option: ChartOption,
): MinuteChartContainer {
  const container = new MinuteChartContainer(canvas)
  const line = option.MinuteLine ?? {}
  setCommon(container, option)
  setIndexParameters(container, option)
  container.IsShowVolBar = container.IsDrawTrendVolumn = !isOff(line.IsShowVolBar)
  container.IsShowTooltip = !isOff(option.Minute?.IsShowTooltip)
  container.IsShowLead = !isOff(line.IsShowLead)
  container.IsShowBeforeData = option.IsShowBeforeData ?? false
  container.DayCount = Math.max(1, option.DayCount ?? 1)

  container.Create(container.IsShowVolBar ? 2 : 1)
  container.priceLine.IsDrawArea = !isOff(line.IsDrawAreaPrice)
  container.averageLine.IsShow = !isOff(line.IsDrawAverageLine) && !isOff(line.IsShowAveragePrice)
  if (line.SplitType) container.priceAxis.SplitType = line.SplitType
  const { IsShowName, IsShowDate } = option.MinuteTitle ?? {}
  container.title.IsShowName = !isOff(IsShowName)
  if (IsShowDate !== undefined) container.title.IsShowDate = IsShowDate
  setCursor(container, option)
  setBorder(container, option)
  for (const entry of option.Windows ?? []) {
    const indicator = indicatorOf(container, entry)
    if (indicator) container.setIndicator(indicator, entry)
  }
  setAxes(container, option)
  container.ChangeCoordinateType(option.CoordinateType ?? 0)
  for (const { Symbol } of option.Overlay ?? []) container.OverlaySymbol(Symbol)
  if (option.Language) container.SetLanguage(option.Language)
  return container
}

/*
 * Turns the options of a minute chart into a ready container. General settings come first, then
 * the windows are created, and after that the parts inside them are set up. Overlays and the
 * language come last, once the chart is complete.
 */
import {
  setAxes,
  setBorder,
  setCommon,
  setCursor,
  setIndexParameters,
  isOff,
} from '../facade/optionSteps'
import { setWindow } from '../facade/windowOption'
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
  container.IsShowVolBar = !isOff(line.IsShowVolBar)
  container.IsShowTooltip = !isOff(option.Minute?.IsShowTooltip)
  container.IsShowLead = !isOff(line.IsShowLead)
  container.IsShowBeforeData = option.IsShowBeforeData ?? false
  // Zero or a negative count becomes 1.
  container.DayCount = Math.max(1, option.DayCount ?? 1)

  const { Windows = [] } = option
  // Price takes window 0 and volume, if shown, window 1. With volume and two entries in Windows,
  // four windows are created and the entries fill 2 and 3.
  const firstIndicator = container.IsShowVolBar ? 2 : 1
  container.Create(firstIndicator + Windows.length)
  container.priceLine.IsDrawArea = !isOff(line.IsDrawAreaPrice)
  container.averageLine.IsShow = !isOff(line.IsDrawAverageLine) && !isOff(line.IsShowAveragePrice)
  // Any other value leaves the axis as the container set it.
  if (line.SplitType === 1 || line.SplitType === 2) container.priceAxis.SplitType = line.SplitType
  if (option.SplashTitle) container.ChartSplashPaint.SplashTitle = option.SplashTitle
  const { IsShowName, IsShowDate } = option.MinuteTitle ?? {}
  container.title.IsShowName = !isOff(IsShowName)
  // Left out, the title keeps its own setting.
  if (IsShowDate !== undefined) container.title.IsShowDate = IsShowDate
  setCursor(container, option)
  setBorder(container, option)
  Windows.forEach((entry, i) => setWindow(container, entry, firstIndicator + i))
  setAxes(container, option)
  container.ChangeCoordinateType(option.CoordinateType ?? 0)
  for (const entry of option.ExtendChart ?? [])
    if (entry.Name === 'BarragePaint') container.StartAnimation(entry)
  for (const entry of option.Overlay ?? []) container.OverlaySymbol(entry.Symbol, entry)
  if (option.Language) container.SetLanguage(option.Language)
  return container
}

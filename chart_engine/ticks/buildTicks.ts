/*
 * Returns a builder for one chart class, which makes the container and then applies the option in
 * steps. The common settings go in before `Create`; tooltip, cursor, border, axes and language
 * follow it.
 */
import { isOff, setAxes, setBorder, setCommon, setCursor } from '../facade/optionSteps'
import type { ChartOption } from '../types'
import type { TickLinesContainer } from './tickLinesContainer'

/** Builds a chart with several price lines. Charts of one class may go by different names. */
export const buildTicks =
  <Chart extends TickLinesContainer<never>>(
    Kind: new (canvas: HTMLCanvasElement) => Chart,
    className?: string,
  ) =>
  (canvas: HTMLCanvasElement, option: ChartOption): Chart => {
    const container = new Kind(canvas)
    if (className) container.ClassName = className
    setCommon(container, option)
    container.Create()
    const board = option.KLineInfoBoard
    // Only an explicit false is passed on, and it is written into the board object of the caller's
    // option. Left undefined, the board keeps its own setting.
    if (board && option.IsGlobalShowTooltipBoard === false) board.IsGlobalShowTooltipBoard = false
    if (option.MinuteLine?.SplitType) container.priceAxis.SplitType = option.MinuteLine.SplitType
    container.IsShowTooltip = !isOff(option.Minute?.IsShowTooltip)
    setCursor(container, option)
    setBorder(container, option)
    setAxes(container, option)
    if (option.Language) container.SetLanguage(option.Language)
    return container
  }

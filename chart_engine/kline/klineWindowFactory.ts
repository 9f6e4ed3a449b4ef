import { KLineDateAxisSplitOperator } from '../axis/klineDateAxis'
import { KLinePriceAxisSplitOperator } from '../axis/klinePriceAxis'
import { ValueAxisSplitOperator } from '../axis/valueAxis'
import type { KLineFrame } from '../frame/klineFrame'
import { GetDevicePixelRatio } from '../pixel'
import { TITLE_ROW } from '../title/klineTitle'

/** Free space above the highest and below the lowest value, in CSS pixels. */
const PRICE_MARGIN = 12
const VALUE_MARGIN = 2

/** Weights of the windows' heights. */
const MAIN_HEIGHT = 30
export const WINDOW_HEIGHT = 10

/** Gives a frame the space and the axes of the main window, or of one below it; answers the weight of its height. */
export function dressWindow(frame: KLineFrame, isMain: boolean): number {
  const ratio = GetDevicePixelRatio()
  const border = frame.ChartBorder
  border.TitleHeight = TITLE_ROW * ratio
  border.TopSpace = (isMain ? PRICE_MARGIN : VALUE_MARGIN) * ratio
  border.BottomSpace = isMain ? border.TopSpace : 0
  const Axis = isMain ? KLinePriceAxisSplitOperator : ValueAxisSplitOperator
  frame.YSplitOperator = new Axis(frame)
  frame.XSplitOperator = new KLineDateAxisSplitOperator(frame)
  return isMain ? MAIN_HEIGHT : WINDOW_HEIGHT
}

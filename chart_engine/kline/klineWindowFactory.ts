import { KLineDateAxisSplitOperator } from '../axis/klineDateAxis'
import { KLinePriceAxisSplitOperator } from '../axis/klinePriceAxis'
import { ValueAxisSplitOperator } from '../axis/valueAxis'
import type { WindowItem } from '../frame/frameSet'
import type { KLineFrame } from '../frame/klineFrame'
import { GetDevicePixelRatio } from '../pixel'
import { TITLE_ROW } from '../title/klineTitle'

/** Free space above the highest and below the lowest value, in CSS pixels. */
const PRICE_MARGIN = 12
const VALUE_MARGIN = 2

/** Weights of the windows' heights. */
const MAIN_HEIGHT = 30
const WINDOW_HEIGHT = 10

/** Gives a frame the space and the axes of the main window, or of an indicator's. */
export function klineWindow(
  frame: KLineFrame,
  isMain: boolean,
  height = isMain ? MAIN_HEIGHT : WINDOW_HEIGHT,
): WindowItem<KLineFrame> {
  const ratio = GetDevicePixelRatio()
  const border = frame.ChartBorder
  border.TitleHeight = TITLE_ROW * ratio
  border.TopSpace = (isMain ? PRICE_MARGIN : VALUE_MARGIN) * ratio
  border.BottomSpace = isMain ? border.TopSpace : 0
  const Axis = isMain ? KLinePriceAxisSplitOperator : ValueAxisSplitOperator
  frame.YSplitOperator = new Axis(frame)
  frame.XSplitOperator = new KLineDateAxisSplitOperator(frame)
  return { Frame: frame, Height: height, OverlayIndex: [] }
}

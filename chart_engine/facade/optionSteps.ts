/*
 * Copies parts of a chart option onto a container, one concern per function. `setCommon` and
 * `setIndexParameters` need only the container, while `setBorder`, `setAxes` and `setCursor`
 * change objects that must exist already, so a builder calls them after making its windows. In
 * most steps a missing value leaves the container's default alone; `setCommon` instead writes a
 * default of its own.
 */
import { Feature } from '@/dictionaries/features'
import type { REDarorContainer } from '../container/redarorContainer'
import { toParameters } from '../container/indicators/settings'
import { GetDevicePixelRatio } from '../pixel'
import type { BaseFrame } from '../frame/windowFrame'
import { IntervalMenu } from '../selection/intervalMenu'
import type { ChartOption } from '../types'

/** Steps that the builders of all chart kinds share. Lengths of an option are CSS pixels. */
type Container = REDarorContainer<BaseFrame>

const SIDES = ['Left', 'Right', 'Top', 'Bottom'] as const

/** False and 0 both mean no; a missing value means nothing. */
export const isOff = (value: unknown): boolean => value === false || value === 0

export function setBorder({ Frame }: Container, { Border }: ChartOption): void {
  for (const side of SIDES) {
    const length = Border?.[side]
    // Stored in canvas pixels: a left border of 60 becomes 120 at ratio 2. A length of 0 passes
    // the number test and does remove the border.
    if (typeof length === 'number') Frame.ChartBorder[side] = length * GetDevicePixelRatio()
  }
}

export function setAxes({ Frame }: Container, option: ChartOption): void {
  option.Frame?.forEach((entry, i) => {
    const item = Frame.SubFrame[i]
    const axis = item?.Frame.YSplitOperator
    // Entries and windows are paired by position. An entry beyond the last window, or one whose
    // window has no axis, is skipped whole, its height included.
    if (!axis) return
    if (entry.SplitCount) axis.SplitCount = entry.SplitCount
    if (entry.StringFormat) axis.StringFormat = entry.StringFormat
    // The axis and its frame each keep a flag for the same text, and both must change together.
    // Index 0 is the left side, 1 the right.
    if (isOff(entry.IsShowLeftText)) axis.IsShowLeftText = item.Frame.IsShowYText[0] = false
    if (isOff(entry.IsShowRightText)) axis.IsShowRightText = item.Frame.IsShowYText[1] = false
    // Zero is a valid height here, whereas a zero `SplitCount` or `BottomSpace` is taken as not
    // given.
    if (entry.Height !== undefined && entry.Height >= 0) item.Height = entry.Height
    if (entry.Custom) axis.Custom = entry.Custom
    if (entry.RightTextFormat) axis.RightTextFormat = entry.RightTextFormat
    if (entry.BottomSpace)
      item.Frame.ChartBorder.BottomSpace = entry.BottomSpace * GetDevicePixelRatio()
  })
}

export function setCursor({ ChartCorssCursor }: Container, option: ChartOption): void {
  const { CorssCursorInfo: info } = option
  if (!info || !ChartCorssCursor) return
  for (const side of ['Left', 'Right', 'Bottom'] as const) {
    const mode = info[side]
    if (typeof mode === 'number') ChartCorssCursor.ShowTextMode[side] = mode
  }
  // Only an explicit false hides the cross; 0 does not, unlike for the texts of the axes.
  if (info.IsShowCorss === false) ChartCorssCursor.IsShowCorss = false
  if (info.RightTextFormat) ChartCorssCursor.StringFormatY.RightTextFormat = info.RightTextFormat
}

export function setIndexParameters(container: Container, { IndexParams }: ChartOption): void {
  for (const [name, stored] of Object.entries(IndexParams ?? {}))
    container.CustomIndexParamsData.set(name, toParameters(stored))
}

/** What every kind takes over from its option before its windows are made. */
export function setCommon(container: Container, option: ChartOption): void {
  container.KLineInfoBoard = option.KLineInfoBoard ?? null
  container.FeatureType = option.FeatureType ?? Feature.QuotePage
  container.EnableScrollUpDown = option.EnableScrollUpDown ?? false
  container.EnableWheel = option.EnableWheel ?? true
  container.DisableMouse = option.DisableMouse ?? false
  container.CorssCursorTouchEnd = option.CorssCursorTouchEnd === true
  // On unless switched off. For K-line charts this is only the starting value, as `buildKLine`
  // lets the K-line's own setting replace it later.
  container.IsShowStatistics = !isOff(option.IsShowStatistics)
  if (option.SelectRectRightMenu || option.IsShowRightMenu)
    container.SelectRectRightMenu = new IntervalMenu(container)
}

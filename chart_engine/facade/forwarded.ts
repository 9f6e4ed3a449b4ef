/**
 * Calls that the facade hands on unchanged to the current chart, with their answer when that chart
 * kind has no such operation.
 */
export const FORWARDED = {
  ChangeSymbol: undefined,
  AppendData: undefined,
  AppendOverlayData: undefined,
  UpdateLastData: undefined,
  UpdateOverlayLastData: undefined,
  AppendGlobalForeignTickData: undefined,
  DeleteGrobalForeignDataOptions: undefined,
  UpdateChartPaintByDataOptions: undefined,
  ChangeHSGChartOptions: undefined,
  ChangeFxLineChartOptions: undefined,
  AddOverlayTrendLine: undefined,
  RemoveOverlayTrendLine: undefined,
  SetMaskByDate: undefined,
  GetXPositionByDate: undefined,
  ChangeDrawAverageLine: undefined,
  SetSplitType: undefined,
  SetIsShowBeforeData: undefined,
  SetSymbolDelayText: undefined,
  SetTradeStatus: undefined,
  SetIsShowLead: undefined,
  SetCallAuctionSize: undefined,
  ZoomTick: undefined,
  ChangeCoordinateType: undefined,
  ChangeGapAmount: undefined,
  SetExrightsInfo: undefined,
  SetLockKlineCount: undefined,
  SetIsLockKlineCount: undefined,
  SetZoomIndex: undefined,
  SetShowMainFrameIndex: undefined,
  DrawEnlargedIndex: undefined,
  ResetEnlargedIndex: undefined,
  UpdateIndexParams: undefined,
  UpdateWindowIndexByIndexArgs: undefined,
  UpdateIndexStyleByArgs: undefined,
  ResetIndexParams: undefined,
  SetIndexParams: undefined,
  StatisticsCurrentRenderData: undefined,
  GetChartStatus: undefined,
  SetVisibleDateRange: false,
  ClearVisibleDateRange: undefined,
  SetToolbarRangeSelection: undefined,
  AddToolbarCustomRangeOption: null,
  SetToolbarCustomRangeOption: null,
  RemoveToolbarCustomRangeOption: false,
  SetDrawPictureOptions: undefined,
  CreateChartDrawPicture: undefined,
  CreateChartDrawPictureByStorage: undefined,
  ClearChartDrawPicture: undefined,
  ClearCustomChartDrawPicture: undefined,
  HideSelectRect: undefined,
  ChangeSelectBorderPosition: undefined,
  ChangeSelectedFrame: undefined,
  AddEventCallback: undefined,
  ReloadResource: undefined,
  ChangePeriod: undefined,
  ChangeRight: undefined,
  ChangeIndex: undefined,
  ChangeIndexWindowCount: undefined,
  OverlaySymbol: undefined,
  DeleteOverlaySymbol: undefined,
  ClearOverlaySymbol: undefined,
  ChangeDayCount: undefined,
  ChangeKLineDrawType: undefined,
} as const

export type ForwardedName = keyof typeof FORWARDED

type AnyOperation = (...args: never[]) => unknown

/** The facade's calls; what they take and answer is up to the chart kind. */
export type Forwarded = Record<ForwardedName, (...args: unknown[]) => unknown>

/** Makes the calls for a facade whose current chart `current` answers. */
export function forwardTo(current: () => object | null): Forwarded {
  const entries = Object.entries(FORWARDED).map(([name, otherwise]) => [
    name,
    (...args: never[]) => {
      const chart = current() as Record<string, AnyOperation | undefined> | null
      const operation = chart?.[name]
      return typeof operation === 'function' ? operation.apply(chart, args) : otherwise
    },
  ])
  return Object.fromEntries(entries) as Forwarded
}

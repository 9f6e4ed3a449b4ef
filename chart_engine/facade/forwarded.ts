/*
 * Gives the facade its pass-through methods without writing each one out. The `FORWARDED` table is
 * the single source: a loop at module load puts one method per entry on the prototype, and mapped
 * types derive the matching signatures from the chart kinds. At a call, the method looks for an
 * operation of the same name on the current chart and falls back to the table's answer.
 */
import type { ChartKinds } from './builders'

/**
 * Calls that the facade hands on unchanged to the current chart, with their answer when that chart
 * kind has no such operation.
 */
const FORWARDED = {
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
  SetKLineInfo: undefined,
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
  GetToolbarRangeOption: undefined,
  GetToolbarCustomRangeOption: undefined,
  AddToolbarCustomRangeOption: null,
  SetToolbarCustomRangeOption: null,
  RemoveToolbarCustomRangeOption: false,
  SetDrawPictureOptions: undefined,
  CreateChartDrawPicture: undefined,
  CreateChartDrawPictureByStorage: undefined,
  CancelChartDrawPicture: undefined,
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

/**
 * A union of all containers, over which `OperationsOf` distributes kind by kind.
 */
type AnyKind = ChartKinds[keyof ChartKinds]
type Operation = (...args: unknown[]) => unknown

/** One alternative for each chart kind that has the operation. */
type OperationsOf<Kind, Name extends string, Otherwise> = Kind extends {
  /**
   * A kind without this name drops out as never. For the others, arguments and answer are inferred
   * separately, so the facade accepts what one of the kinds takes, even if the current chart is of
   * another kind.
   */
  [N in Name]: (...args: infer Args) => infer Answer
}
  ? { args: Args; answer: Answer | Otherwise }
  : never

/** What an operation takes, in any kind that has it. Nothing fits one that no kind has. */
export type ArgumentsOf<Name extends string> = OperationsOf<AnyKind, Name, never>['args']

/**
 * The answer includes the table's fallback, so callers must reckon with it: `SetVisibleDateRange`
 * may give false, `AddToolbarCustomRangeOption` null.
 */
type Forwarded = {
  [Name in ForwardedName]: (
    ...args: ArgumentsOf<Name>
  ) => OperationsOf<AnyKind, Name, (typeof FORWARDED)[Name]>['answer']
}

abstract class ForwardingObject {
  /**
   * Supplied by the subclass. The forwarding methods need nothing else from it.
   */
  abstract REDarorContainer: object | null
}

for (const [name, otherwise] of Object.entries(FORWARDED)) {
  // Properties defined this way are neither enumerable nor writable, so assigning to one of these
  // names on an instance throws in strict mode. A subclass can still define a method of the same
  // name.
  Object.defineProperty(ForwardingObject.prototype, name, {
    value(this: ForwardingObject, ...args: unknown[]) {
      // Read at each call, not once, so the methods follow a change of chart. Before the first
      // chart and after `dispose` it is null, and the fallback is returned.
      const chart = this.REDarorContainer
      const operation = chart?.[name as keyof typeof chart] as Operation | undefined
      // `apply` keeps the chart as `this`; called bare, the operation would lose its own state.
      return typeof operation === 'function' ? operation.apply(chart, args) : otherwise
    },
  })
}

/** The base of whatever has a current chart. */
export const Forwarding = ForwardingObject as abstract new () => ForwardingObject & Forwarded

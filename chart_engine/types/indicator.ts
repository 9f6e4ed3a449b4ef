import type { BarSeries } from './bars'
import type { RequestHost } from './requests'

export interface IndicatorArgument {
  Name: string
  Value: number
}

export interface LineStyle {
  LineWidth?: number | string
  Color?: string
}

/** What an indicator is made from. */
export interface IndicatorDefinition {
  Name: string
  Description: string
  /** Drawn over the prices. */
  IsMainIndex: boolean
  Args: IndicatorArgument[]
  Script: string
  /** The key under which the definition was asked for: "MA6" is named "MA". */
  ID?: string
  StringFormat?: number
  FloatPrecision?: number
  /** Values are fractions of a price step: they are written with a decimal more than prices. */
  IsPriceDifference?: boolean
  /** Each line is an average over a parameter of its own, by which the user knows it. */
  HasAverages?: boolean
  Condition?: { Period?: number[]; Include?: string[] }
  /** The user's line styles by output name. */
  LineStyleTable?: Map<string, LineStyle>
  KLineType?: unknown
  YSpecificMaxMin?: { Max: number; Min: number }
  YSplitScale?: number[]
  TitleFont?: string
  IsShortTitle?: boolean
}

/** How an output is drawn. */
export type OutputKind =
  /** One line through the values. */
  | 'line'
  /** Bars from zero, coloured by the direction of the bar's price. */
  | 'volumeStick'
  /** Bars from zero in one colour, for bonds. */
  | 'bondVolumeStick'
  /** Thin sticks from zero, coloured by sign. */
  | 'colorStick'
  /** Separate dots at the values. */
  | 'dots'
  /** The area between `values` and `second`. */
  | 'band'
  /** One colour, or a gradient of two, behind everything in the window. */
  | 'background'

/** One named output column of an indicator, as long as the series. NaN where there is no value. */
export interface IndicatorOutput {
  Name: string
  /** 0 for lines, whose colour and width the user may set; 1 for everything else. */
  Type: number
  kind: OutputKind
  values: Float64Array
  second?: Float64Array
  /** The colours of a background. */
  Colors?: string[]
  /** 0 for a gradient from top to bottom, any other from left to right. */
  ColorAngle?: number
  /** Set by the script; without it the window gives its lines their colours in turn. */
  Color?: string
  /** Set by the script, in CSS pixels. */
  LineWidth?: number
}

/** The indicator of one window. The class `ScriptIndicator` stands in `chart_engine/indicators/`. */
export interface WindowIndicator {
  Name: string
  /** The key of its definition. */
  ID: string
  Arguments: IndicatorArgument[]
  LineStyleTable?: Map<string, LineStyle>
  FloatPrecision?: number
  IsPriceDifference?: boolean
  HasAverages?: boolean
  StringFormat?: number
  YSpecificMaxMin?: { Max: number; Min: number }
  /** The outputs of the last run; empty when the indicator does not apply or needs data from outside. */
  OutVar: IndicatorOutput[]
  /** The indicator does not apply to the period or the security. */
  IsNotSupported?: boolean
  /** Values are true only when all bars of the security are there. */
  SumsAll?: boolean
  /** Computes `OutVar` from the series. The container makes the paints. */
  ExecuteScript(series: BarSeries, chart: ScriptChart, onLateResult?: () => void): void
}

/** A user's settings of one indicator, as a chart keeps them. */
export interface IndicatorParameters {
  Arguments: IndicatorArgument[]
  LineStyleTable: Map<string, LineStyle>
}

/** A user's settings of one indicator, as the screens store and send them. */
export interface StoredIndicatorParameters {
  paramsList: IndicatorArgument[]
  stylesArgs: { name: string; lineWidth: number | string; color: string }[]
}

/** What a script reads of its chart, beside the bars. */
export interface ScriptChart extends RequestHost {
  Symbol?: string
  Name?: string
  Period: number
  SourceData?: BarSeries | null
  /** The shares in one unit of the bars' volume. */
  PointerToShares?: number
}

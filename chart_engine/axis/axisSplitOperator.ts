import {
  IsBool,
  IsInteger,
  IsNumber,
  IsObjectExist,
  IsPlusNumber,
  IsString,
} from '../format/checks'
import { GetfloatPrecision } from '../format/precision'
import { FormatDateString, FormatTimeString, NumberToString } from '../format/times'
import { FormatValueString, FromatIntegerString } from '../format/values'
import type { BaseFrame } from '../frame/windowFrame'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import type { AxisSplitOperator as Operator, AxisTexts, CoordinateInfo, CustomLine } from '../types'
import type { SplitTable } from './priceSplitTable'
import { PriceSplitTable } from './priceSplitTable'

/** Least distance of two lines, in CSS pixels. */
const LINE_DISTANCE = 20

/** A line with the look of the grid. */
export const gridLine = (
  Value: number,
  Message: CoordinateInfo['Message'],
  other: Partial<CoordinateInfo> = {},
): CoordinateInfo => ({
  Value,
  Message,
  TextColor: style.FrameSplitTextColor,
  LineColor: style.FrameSplitPen,
  LineType: 1,
  ...other,
})

/** What the value axes of all windows share. */
export abstract class AxisSplitOperator<F extends BaseFrame = BaseFrame> implements Operator {
  static FormatValueString = FormatValueString
  static FromatIntegerString = FromatIntegerString
  static FormatTimeString = FormatTimeString
  static FormatDateString = FormatDateString
  static NumberToString = NumberToString
  static IsNumber = IsNumber
  static IsPlusNumber = IsPlusNumber
  static IsInteger = IsInteger
  static IsObjectExist = IsObjectExist
  static IsBool = IsBool
  static IsString = IsString

  SplitCount = 5
  StringFormat = 0
  IsShowLeftText = true
  IsShowRightText = true
  CoordinateType = 0
  RightTextFormat = 0
  Custom: CustomLine[] = []
  FrameSplitData: SplitTable = PriceSplitTable

  constructor(protected readonly Frame: F) {}

  get LanguageID() {
    return this.Frame.subject.LanguageID
  }

  abstract Operator(): void

  textsAt(value: number): AxisTexts {
    return [value.toFixed(this.priceDecimals)]
  }

  protected get priceDecimals(): number {
    return GetfloatPrecision(this.Frame, this.Frame.subject.Symbol)
  }

  /** As many lines as the height has room for: an odd number, so that one is in the middle. */
  protected fittingLines(most: number): number {
    const height = this.Frame.ChartBorder.GetHeightEx()
    const count = Math.floor(height / (LINE_DISTANCE * GetDevicePixelRatio()))
    return Math.max(1, Math.min(most, count % 2 === 0 ? count - 1 : count))
  }

  /** The texts at both ends of a line, as far as the sides are written; one text serves both. */
  protected sides(left: string, right: string | null = left): CoordinateInfo['Message'] {
    return [this.IsShowLeftText ? left : null, this.IsShowRightText ? right : null]
  }
}

/*
 * Sets the price range of an intraday frame and turns it into horizontal lines with their texts.
 * Operator first widens the range that already stands on the frame, then spaces the lines between
 * the new ends, so each later step reads HorizontalMax and HorizontalMin as widened. The range is
 * either symmetric about the previous close or free, depending on SplitType, the market and
 * whether a previous close exists. Lines of fixed prices and of the latest price go into a
 * separate list on the frame.
 */
import { IsIndex, IsUSA } from '@/dictionaries/market/keyTests'
import { percentOf } from '@/dictionaries/market/values'
import { AxisSplitOperator, gridLine } from '../axis/axisSplitOperator'
import { fixedLines, latestPriceLines } from '../axis/customLines'
import { GetfloatPrecision, GetIndexPrecision } from '../format/precision'
import { FormatValueString } from '../format/values'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import type { AxisTexts, CoordinateInfo, ValueRange } from '../types'
import type { MinuteFrame } from './minuteFrame'

const MOST_LINES = 5
/** Free space above and below the prices of American shares, in CSS pixels. */
const MARGIN = 5

/**
 * Centred keeps the previous close in the middle, WithLimits also takes the limit prices into the
 * range, and AsNeeded leaves out the range of the day and lets go of the middle.
 */
const SplitType = { Centred: 0, WithLimits: 1, AsNeeded: 2 }

/** Prices on the left, changes on the right; the previous close is in the middle. */
export class MinutePriceAxisSplitOperator extends AxisSplitOperator<MinuteFrame> {
  SplitType = SplitType.Centred

  get YClose(): number | undefined {
    return this.Frame.subject.base
  }

  Operator(): void {
    const frame = this.Frame
    const count = this.fittingLines(MOST_LINES)
    const decimals = this.decimals()
    // Must run before the range is read below, because it replaces both ends on the frame.
    this.widen(count, 10 ** -decimals)
    const { HorizontalMax: max, HorizontalMin: min } = frame
    // A single line has no step; it is placed at the middle of the range instead, which avoids a
    // division by 0.
    const step = count > 1 ? (max - min) / (count - 1) : 0
    const lines = Array.from({ length: count }, (_, i) =>
      this.line(count > 1 ? min + i * step : (max + min) / 2, decimals),
    )
    frame.HorizontalInfo = [...lines, ...this.previousClose(min, max)]
    // The latest price is the Close of the last point in the data, even if the viewport ends
    // before it.
    frame.CustomHorizontalInfo = [
      ...fixedLines(this.Custom, decimals, this.YClose),
      ...latestPriceLines(
        this.Custom,
        this.Frame.Data?.Data.at(-1)?.Close ?? undefined,
        this.YClose,
        decimals,
        style.FrameLatestPrice,
      ),
    ]
  }

  private decimals(): number {
    const { Symbol, SymbolTypeCode } = this.Frame.subject
    return IsIndex(Symbol, SymbolTypeCode ?? '')
      ? GetIndexPrecision(this.Frame, this.Frame.HorizontalMax)
      : GetfloatPrecision(this.Frame, Symbol)
  }

  /**
   * Keeps neighbouring lines at least one price unit apart. With a unit of 0.01 and 4 steps, least
   * is 0.02, so a range narrower than 0.04 becomes its centre plus and minus 0.02.
   */
  private widen(count: number, unit: number) {
    const data = this.withDayAndLimits()
    const steps = Math.max(1, count - 1)
    const range = this.isFree() ? this.free(data, steps, unit) : this.centred(data)
    const least = (unit * steps) / 2
    const middle = (range.Max + range.Min) / 2
    const isFlat = range.Max - range.Min < 2 * least
    // A free centre is rounded to a whole unit so that the lines of a flat range fall on real
    // prices; a centred one already stands on the previous close.
    const centre = this.isFree() ? Math.round(middle / unit) * unit : middle
    this.Frame.HorizontalMax = isFlat ? centre + least : range.Max
    this.Frame.HorizontalMin = isFlat ? centre - least : range.Min
  }

  private isFree(): boolean {
    // Without a previous close there is nothing to centre on; centred relies on this check when it
    // reads YClose as defined.
    return this.YClose === undefined || this.SplitType === SplitType.AsNeeded || this.isAmerican
  }

  private get isAmerican(): boolean {
    return IsUSA(this.Frame.subject.Symbol)
  }

  private withDayAndLimits(): ValueRange {
    const { HorizontalMax, HorizontalMin } = this.Frame
    const { range, LimitPrice } = this.Frame.subject
    // The range of the whole day counts only while the view starts at the first point; a scrolled
    // view keeps to the frame's own range.
    const isWholeDay = this.SplitType !== SplitType.AsNeeded && this.Frame.viewport.offset === 0
    const others = [
      isWholeDay ? range : null,
      this.SplitType === SplitType.WithLimits ? LimitPrice : null,
    ].filter((other) => other !== null)
    return {
      Max: Math.max(HorizontalMax, ...others.map(({ Max }) => Max)),
      Min: Math.min(HorizontalMin, ...others.map(({ Min }) => Min)),
    }
  }

  private centred({ Max, Min }: ValueRange): ValueRange {
    const base = this.YClose!
    // The larger distance is used on both sides: a base of 10 with prices from 9.9 to 10.3 gives
    // 9.7 to 10.3.
    const half = Math.max(Math.abs(Max - base), Math.abs(base - Min))
    return { Max: base + half, Min: base - half }
  }

  private free({ Max, Min }: ValueRange, steps: number, unit: number): ValueRange {
    if (!this.isAmerican) return onPrices({ Max, Min }, steps, unit)
    // A flat range would give a margin of 0, so it is opened by a tenth of the price on either
    // side.
    if (Max === Min) return { Max: Max * 1.1, Min: Min * 0.9 }
    const height = Math.max(1, this.Frame.ChartBorder.GetHeight())
    // Converts device pixels into price: a range of 2 on a height of 200 with a ratio of 1 gives a
    // margin of 0.05.
    const margin = (MARGIN * GetDevicePixelRatio() * (Max - Min)) / height
    return { Max: Max + margin, Min: Min - margin }
  }

  /** Prices of American shares go where they will: a line of its own marks the previous close. */
  private previousClose(min: number, max: number): CoordinateInfo[] {
    const { YClose } = this
    const isInside = YClose !== undefined && min < YClose && YClose < max
    if (!isInside || !this.isAmerican) return []
    return [gridLine(YClose, [], { LineType: 2, LineColor: style.FrameDotSplitPen })]
  }

  /** A price has its change beside it. */
  override textsAt(value: number, decimals = this.priceDecimals): AxisTexts {
    const base = this.YClose
    const price = value.toFixed(decimals)
    if (base === undefined || this.RightTextFormat === 1) return [price]
    const change = percentOf(value - base, base)
    return [price, `${FormatValueString(change, this.changeDecimals(base), this.LanguageID)}%`]
  }

  /** Where a price moves by less than a hundredth of a percent from line to line, two of them would read the same. */
  private changeDecimals(base: number): number {
    const { HorizontalMax, HorizontalMin } = this.Frame
    const steps = Math.max(1, this.fittingLines(MOST_LINES) - 1)
    const step = percentOf((HorizontalMax - HorizontalMin) / steps, base)
    // A step of 0.005% gives 2.3, hence 3 decimals. The small subtraction keeps rounding noise
    // from adding a decimal to an exact power of ten, and a step of 0, which has no finite
    // logarithm, falls back to 2.
    return step > 0 ? Math.max(2, Math.ceil(-Math.log10(step) - 1e-6)) : 2
  }

  private line(value: number, decimals: number): CoordinateInfo {
    const base = this.YClose
    const texts = this.textsAt(value, decimals)
    if (base === undefined) return gridLine(value, this.sides(...texts))
    const change = Number(value.toFixed(decimals)) - Number(base.toFixed(decimals))
    return gridLine(value, this.sides(...texts), {
      TextColor:
        change > 0 ? style.UpTextColor : change < 0 ? style.DownTextColor : style.UnchagneTextColor,
      ...(change === 0 && { LineType: 2, LineColor: style.FrameDotSplitPen }),
    })
  }
}

/** Makes room for so many steps of whole price units each: between two prices there is nothing to tell. */
function onPrices({ Max, Min }: ValueRange, steps: number, unit: number): ValueRange {
  // From 10.00 to 10.06 in 4 steps of unit 0.01 is 1.5 units a step, rounded up to 2: the lines
  // run from 9.99 to 10.07, each 0.02 apart.
  const step = Math.max(1, Math.ceil((Max - Min) / unit / steps - 1e-6)) * unit
  const centre = Math.round((Max + Min) / 2 / unit) * unit
  const half = (step * steps) / 2
  return { Max: Math.max(Max, centre + half), Min: Math.min(Min, centre - half) }
}

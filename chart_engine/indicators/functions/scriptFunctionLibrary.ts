/*
 * Serves the script functions that need more than ready columns: joining text, laying a longer
 * period's prices over the current bars, chip functions, and functions registered by a host. Has
 * tells whether a name is served here, and Call then dispatches it, host functions first. Bars,
 * period and adjustment are read from the one JSSymbolData given to the constructor. CoverPeriod
 * compares the two periods through GetPeriodInfo, takes the longer bars from barsOf and aligns
 * them with coverTo.
 */
import { BarSeries } from '../../data/barSeries'
import { compareTime } from '../../data/order'
import { IsDayPeriod, IsMinutePeriod } from '../../constants/periods'
import type { BarColumns, PriceBar } from '../../types/bars'
import { customFunctions } from '../script/customNames'
import { ScriptError, type ScriptPosition } from '../script/scriptError'
import type { JSSymbolData } from '../symbolData/jsSymbolData'
import { chipFunctions } from './chips'
import type { ScriptValue } from './define'

interface PeriodInfo {
  Name: string
  Period: number
  /** A period can be laid over those of a lower order. */
  Order: number
}

const periods: PeriodInfo[] = [
  { Name: 'MIN1', Period: 4, Order: 1 },
  { Name: 'MIN5', Period: 5, Order: 2 },
  { Name: 'MIN15', Period: 6, Order: 3 },
  { Name: 'MIN30', Period: 7, Order: 4 },
  { Name: 'MIN60', Period: 8, Order: 5 },
  { Name: 'DAY', Period: 0, Order: 1000 },
  { Name: 'WEEK', Period: 1, Order: 1001 },
  { Name: 'MONTH', Period: 2, Order: 1002 },
  { Name: 'YEAR', Period: 3, Order: 1003 },
]

/** The number by which scripts ask `FINANCE` for the capital in circulation. */
const CIRCULATING_CAPITAL = 7

const coveredColumns: Record<string, keyof BarColumns> = {
  COVER_C: 'Close',
  COVER_O: 'Open',
  COVER_H: 'High',
  COVER_L: 'Low',
  COVER_A: 'Amount',
  COVER_V: 'Vol',
}

/**
 * A non-empty Name decides alone and PeriodID is then ignored. The test is on Name because
 * PeriodID may be 0, which is DAY. An unknown name or number gives null.
 */
export function GetPeriodInfo(query: { Name?: string; PeriodID?: number }): PeriodInfo | null {
  const fits = query.Name
    ? ({ Name }: PeriodInfo) => Name === query.Name
    : ({ Period }: PeriodInfo) => Period === query.PeriodID
  return periods.find(fits) ?? null
}

/** The functions of scripts that need the security's bars in another form, or a host's own code. */
export class ScriptFunctionLibrary {
  constructor(private readonly SymbolData: JSSymbolData) {}

  Has(name: string): boolean {
    return (
      name === 'STRCAT' ||
      name in coveredColumns ||
      name in chipFunctions ||
      customFunctions.has(name)
    )
  }

  /**
   * The last line takes whatever the earlier tests let through as a COVER_ name, so Has should be
   * asked first; any other name ends as null in CoverPeriod.
   */
  Call(name: string, args: ScriptValue[], position: ScriptPosition): ScriptValue {
    if (customFunctions.has(name)) return this.CallCustomFunction(name, args, position)
    if (name === 'STRCAT') return `${args[0] ?? ''}${args[1] ?? ''}`
    if (name in chipFunctions) return this.CallChipFunction(name, args, position)
    return this.CoverPeriod(name, String(args[0]), Number(args[1] ?? 0))
  }

  /**
   * A function registered without Invoke yields the draw-null value instead of an error.
   */
  CallCustomFunction(name: string, Args: ScriptValue[], position: ScriptPosition): ScriptValue {
    const invoke = customFunctions.get(name)?.Invoke
    if (!invoke) return this.SymbolData.GetDrawNull()
    // Ties the host's message to the place of the call in the script.
    const ThrowError = (message: string): never => {
      throw new ScriptError(message, position)
    }
    return invoke({ ...this.SymbolData.Context(name), Args, ThrowError })
  }

  CallChipFunction(name: string, args: ScriptValue[], position: ScriptPosition): ScriptValue {
    const { Data, PointerToShares } = this.SymbolData
    // A plain number instead of a list per bar means there is no capital to work with, and the
    // result is null.
    const capital = this.SymbolData.GetFinanceCacheData(CIRCULATING_CAPITAL, position)
    if (!Data || typeof capital === 'number') return null
    const { High, Low, Close, Vol } = Data.columns
    const volumeAt = (bar: number) => Vol[bar]! * PointerToShares
    // A bar without a capital figure counts as NaN, so calculations with it turn blank and not
    // zero.
    const capitalAt = (bar: number) => capital[bar] ?? NaN
    const bars = { length: Data.length, High, Low, Close, volumeAt, capitalAt }
    return chipFunctions[name]!(bars, args, (words) => {
      throw new ScriptError(`${name}() ${words}`, position)
    })
  }

  /** The prices of a longer period, laid onto the current bars; null where that is not possible. */
  CoverPeriod(name: string, periodName: string, offset = 0): ScriptValue {
    const { Data, Period } = this.SymbolData
    const target = GetPeriodInfo({ Name: periodName })
    const current = GetPeriodInfo({ PeriodID: Period })
    const column = coveredColumns[name]
    // Only an equal or longer period can be laid over the bars: on DAY (1000) WEEK (1001) passes,
    // while MIN60 (5) gives null.
    if (!Data || !target || !current || !column || current.Order > target.Order) return null

    const bars = current === target ? Data.Data : coverTo(Data.Data, this.barsOf(target.Period))
    const values = new Float64Array(Data.length).fill(NaN)
    // The offset counts current bars, not longer ones: with offset 2, position 5 takes the value
    // aligned with bar 3, and positions 0 and 1 stay NaN.
    for (let i = Math.max(0, offset); i < values.length; i++) {
      const value = bars[i - offset]?.[column]
      if (typeof value === 'number') values[i] = value
    }
    return values
  }

  private barsOf(period: number): readonly PriceBar[] {
    const { Data, DayData, SourceData, Period, Right } = this.SymbolData
    // Minute bars are not merged into days here; day bars come from DayData as they are, and
    // longer periods are built from them. Without DayData the list is empty and the result is NaN
    // throughout.
    const isDayTarget = IsDayPeriod(period, true)
    if (IsMinutePeriod(Period, true) && isDayTarget)
      return period === 0 ? (DayData?.Data ?? []) : (DayData?.GetPeriodData(period) ?? [])
    const source = SourceData ?? Data!
    // Adjustment is applied before the bars are merged, and just for targets of a day or longer
    // with Right above 0.
    const isAdjusted = isDayTarget && Right > 0
    const bars = isAdjusted ? source.GetRightDate(Right) : source.Data
    return new BarSeries(bars, { Period, Right }).GetPeriodData(period)
  }
}

/** For each bar the longer one that contains it: the first that does not end before it. */
function coverTo(bars: readonly PriceBar[], longer: readonly PriceBar[]): (PriceBar | undefined)[] {
  // The index moves only forward across the whole map, so both lists must be in ascending time.
  // With longer bars dated 5 and 12, bars dated 4 and 5 get the first, a bar dated 8 gets the
  // second, and one dated 13 gets undefined.
  let next = 0
  return bars.map((bar) => {
    const isBefore = (long: PriceBar) =>
      long.Time === undefined ? long.Date < bar.Date : compareTime(long, bar) < 0
    while (next < longer.length && isBefore(longer[next]!)) next++
    return longer[next]
  })
}

import type {
  BarColumns,
  BarDataType,
  BarSeries as Series,
  ExrightsEntry,
  PriceBar,
} from '../types/bars'
import type { Viewport } from '../types/viewport'
import { alignRows } from './align'
import { growColumns, makeColumns, writeBar } from './barColumns'
import { buildPeriod } from './buildPeriod'
import { adjustPrices } from './exrights'
import { compareTime } from './order'

export interface SeriesOption {
  DataType?: BarDataType
  Symbol?: string
  Right?: number
  Period?: number
  viewport?: Viewport
  /** The security's ex-rights events, for the adjustment of prices. */
  Exrights?: readonly ExrightsEntry[]
}

/**
 * Bars in order of time: as records, which screens read, and as columns of numbers, which painters
 * and indicators read. Both change together, and only here.
 */
export class BarSeries implements Series {
  DataType: BarDataType
  Symbol: string
  Right: number
  Period: number
  viewport: Viewport
  Exrights: readonly ExrightsEntry[]
  columns: BarColumns
  SumsFrom = -1
  version = 0
  private readonly bars: PriceBar[]
  /** The version in which a bar before the newest one changed last. */
  private rebuiltIn = 0

  constructor(bars: readonly PriceBar[], option: SeriesOption = {}) {
    this.bars = [...bars]
    this.DataType = option.DataType ?? 0
    this.Symbol = option.Symbol ?? ''
    this.Right = option.Right ?? 0
    this.Period = option.Period ?? 0
    this.viewport = option.viewport ?? { offset: 0, count: bars.length, rightGap: 0 }
    this.Exrights = option.Exrights ?? []
    this.columns = makeColumns(roomFor(bars.length))
    this.write(0)
    if (this.DataType === 1) this.SumsFrom = closeBefore(this.bars)
  }

  get length(): number {
    return this.bars.length
  }

  get Data(): readonly PriceBar[] {
    return this.bars
  }

  get DataOffset(): number {
    return this.viewport.offset
  }
  set DataOffset(offset: number) {
    this.viewport.offset = offset
  }

  /** The first bar that may have changed since the series was `length` bars long, in that version. */
  ChangedSince(version: number, length: number): number {
    return version < this.rebuiltIn ? 0 : Math.max(0, length - 1)
  }

  ReplaceLast(bar: PriceBar) {
    if (this.length === 0) return this.Append([bar])
    this.bars[this.length - 1] = bar
    this.write(this.length - 1)
  }

  Append(bars: readonly PriceBar[]) {
    const start = this.length
    for (const bar of bars) this.bars.push(bar)
    this.write(start)
  }

  Prepend(bars: readonly PriceBar[]) {
    this.bars.splice(0, 0, ...bars)
    if (this.DataType === 1) this.SumsFrom += bars.length
    this.rebuild()
  }

  /** Puts live bars in their places: those of a known minute replace it, later ones follow. */
  MergeMinuteData(bars: readonly PriceBar[]): boolean {
    let isChanged = false
    for (const bar of bars) {
      let index = this.length - 1
      while (index >= 0 && compareTime(this.bars[index]!, bar) > 0) index--
      const known = this.bars[index]
      if (known && compareTime(known, bar) === 0) {
        if (isSameBar(known, bar)) continue
        this.bars[index] = { ...known, ...bar }
      } else this.bars.splice(index + 1, 0, bar)
      isChanged = true
    }
    if (isChanged) this.rebuild()
    return isChanged
  }

  /** The bars with their prices adjusted: 1 to the newest price, 2 to the oldest. */
  GetRightDate(right: number): PriceBar[] {
    return adjustPrices(this.bars, this.Exrights, right)
  }

  /** The bars put together into a longer period. */
  GetPeriodData(period: number): PriceBar[] {
    return buildPeriod(this.bars, period)
  }

  GetOverlayData(rows: readonly PriceBar[], isApiPeriod = false): PriceBar[] {
    return alignRows(this.bars, rows, isApiPeriod, this.Period)
  }

  GetOverlayMinuteData(rows: readonly PriceBar[], isApiPeriod = false): PriceBar[] {
    return alignRows(this.bars, rows, isApiPeriod, this.Period)
  }

  private rebuild() {
    this.write(0)
    this.rebuiltIn = this.version
  }

  private write(from: number) {
    if (this.length > this.columns.Date.length)
      this.columns = growColumns(this.columns, roomFor(this.length))
    for (let i = from; i < this.length; i++) writeBar(this.columns, i, this.bars[i]!)
    this.version++
  }
}

/** The last bar before the newest day, or the first one of all. */
const closeBefore = (bars: readonly PriceBar[]) =>
  Math.max(
    0,
    bars.findLastIndex(({ Date }) => Date !== bars.at(-1)!.Date),
  )

/** Live bars come one by one: there is room for some before the columns have to grow. */
const roomFor = (length: number) => Math.ceil(length * 1.25) + 64

function isSameBar(a: PriceBar, b: PriceBar): boolean {
  const names = ['Open', 'High', 'Low', 'Close', 'Vol', 'Amount', 'Position'] as const
  return names.every((name) => b[name] === undefined || a[name] === b[name])
}

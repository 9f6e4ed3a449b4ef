import type { PriceBar } from '../../types/bars'
import type { Column } from '../functions/define'

/** One value that holds from its date on. */
export interface DatedValue {
  /** YYYYMMDD. */
  Date: number
  Value: number
}

/** For each bar the latest record on or before its date. */
export function recordsAt(
  bars: readonly PriceBar[],
  records: readonly DatedValue[],
): (DatedValue | undefined)[] {
  const sorted = [...records].sort((a, b) => a.Date - b.Date)
  let next = 0
  return bars.map(({ Date }) => {
    while (next < sorted.length && sorted[next]!.Date <= Date) next++
    return sorted[next - 1]
  })
}

export function fitDatedValues(
  bars: readonly PriceBar[],
  records: readonly DatedValue[],
  compute: (value: number, bar: PriceBar) => number = (value) => value,
): Column {
  const found = recordsAt(bars, records)
  return Float64Array.from(bars, (bar, i) => {
    const record = found[i]
    return record ? compute(record.Value, bar) : NaN
  })
}

/*
 * Lets a test state bars as plain columns, run a script over them and compare the result with
 * ordinary arrays. A script error is thrown, so it fails the test and isn't mistaken for empty
 * output.
 */
import { BarSeries } from '../data/barSeries'
import type { PriceBar } from '../types/bars'
import type { IndicatorArgument } from '../types/indicator'
import { ScriptIndicator } from './scriptIndicator'

type Values = (number | null)[]

/** Day bars with these columns, dated 1, 2, 3, … */
export function seriesOf(columns: Partial<Record<keyof PriceBar, Values>>): BarSeries {
  // The longest column sets the number of bars; shorter ones leave their field undefined in the
  // rest.
  const length = Math.max(...Object.values(columns).map((values) => values.length))
  const bars = Array.from({ length }, (_, i) => ({
    Date: i + 1,
    ...Object.fromEntries(Object.entries(columns).map(([name, values]) => [name, values[i]])),
  }))
  return new BarSeries(bars as PriceBar[])
}

/** What the outputs of a script hold, missing values as null, rounded to 6 decimals. */
export function runScript(
  script: string,
  series: BarSeries,
  args: IndicatorArgument[] = [],
): Record<string, Values> {
  const indicator = new ScriptIndicator('TEST', script, args)
  indicator.ExecuteScript(series, { Symbol: '600000.XSHG', Period: 0 })
  if (indicator.Error) throw indicator.Error
  return Object.fromEntries(
    indicator.OutVar.map(({ Name, values }) => [Name, readable(values, series.length)]),
  )
}

export function readable(values: Float64Array, length: number): Values {
  // Drops whatever lies beyond the bars. Adding 0 turns -0 into 0, which strict comparisons tell
  // apart.
  return Array.from(values.subarray(0, length), (value) =>
    Number.isNaN(value) ? null : Math.round(value * 1e6) / 1e6 + 0,
  )
}

import { type Column, GetFirstVaildIndex, isNumber } from './functions/define'
import { columnFunctions } from './functions/library'

type Series = readonly (number | null | undefined)[]

const columnOf = (series: Series) => Float64Array.from(series, (value) => value ?? NaN)

function compute(name: string, first: Column, ...more: (Column | number)[]) {
  const out = new Float64Array(first.length)
  columnFunctions.get(name)!.fill(out, 0, out.length, first, ...more)
  return Array.from(out)
}

/** What has no value at all is an empty series. */
const orEmpty = (values: number[]) =>
  values.some(isNumber) ? values.map((value) => (isNumber(value) ? value : undefined)) : []

/** Functions of the script language for code that holds plain lists, with null for a missing value. */
export const ArrayFormulaFunctions = {
  ABS: (series: Series) =>
    compute('ABS', columnOf(series)).map((value, i) => (series[i] == null ? null : value)),

  /** How many of the last `period` values are neither 0 nor missing. */
  COUNT: (series: Series, period: number) => orEmpty(compute('COUNT', columnOf(series), period)),

  /** 1 where `a` crosses `b` from below. Once both have begun, a null counts as 0. */
  CROSS(a: Series, b: Series) {
    if (a.length !== b.length) return []
    const other = columnOf(b)
    const start = GetFirstVaildIndex(columnOf(a).map((value, i) => value + other[i]!))
    if (start === a.length) return []
    const filled = (series: Series) =>
      columnOf(series.map((value, i) => (value === null && i > start ? 0 : value)))
    return compute('CROSS', filled(a), filled(b)).map((value, i) => (i > start ? value : undefined))
  },
}

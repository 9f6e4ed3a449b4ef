import type { OutputKind } from '../../types/indicator'

/**
 * The functions of the script language work on columns: one number a bar, NaN where there is none.
 * A value is true when it is a number other than 0.
 */
export type Column = Float64Array

export type ScriptValue = Column | number | string | null

/**
 * What a function takes, one letter an argument:
 * "x" a column (a number stands for a column of it), "s" nothing but a column, "n" a number.
 */
type Takes = string

type Arguments<T extends Takes> = T extends `${infer First}${infer Rest}`
  ? [First extends 'n' ? number : Column, ...Arguments<Rest>]
  : []

/**
 * Fills `out` from position `from` up to `end`. What stands before `from` is the result of the last
 * run, and the arguments have not changed there: a function may go on from it or begin anew at 0.
 * One that changed results before `from` answers the first position that it changed.
 */
type Fill<T extends Takes> = (
  out: Column,
  from: number,
  end: number,
  ...args: Arguments<T>
) => number | void

export interface ColumnFunction {
  takes: Takes
  fill: (out: Column, from: number, end: number, ...args: (Column | number)[]) => number | void
  /** Works position by position, so that numbers alone give a number. */
  pointwise: boolean
  /** Columns of the chart that the function reads; they come before the arguments of the call. */
  reads?: string[]
  /** How an output that is nothing but the function's result is drawn, unless the script says otherwise. */
  drawnAs?: OutputKind
}

export function columnFunction<T extends Takes>(takes: T, fill: Fill<T>): ColumnFunction {
  return { takes, fill: fill as ColumnFunction['fill'], pointwise: false }
}

export function pointwise<T extends Takes>(takes: T, fill: Fill<T>): ColumnFunction {
  return { ...columnFunction(takes, fill), pointwise: true }
}

/** What sums read of the chart: where those over all bars are 0. No script can write this name. */
export const SUMS_FROM = '#SUMS_FROM'

export const isNumber = (value: number) => value === value

export const isTrue = (value: number) => value === value && value !== 0

/** The position of the first number, or `end` when there is none. */
export function GetFirstVaildIndex(x: Column, end = x.length): number {
  let i = 0
  while (i < end && x[i] !== x[i]) i++
  return i
}

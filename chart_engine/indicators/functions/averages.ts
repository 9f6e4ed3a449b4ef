import { columnFunction, GetFirstVaildIndex, isNumber, SUMS_FROM, type Column } from './define'

/**
 * Averages that weigh the value before: `share` of the new value and the rest of the last result.
 * Where the value is missing the last result holds on.
 */
function smooth(out: Column, from: number, end: number, x: Column, share: number) {
  let last = from > 0 ? out[from - 1]! : NaN
  for (let i = isNumber(last) ? from : 0; i < end; i++) {
    const value = x[i]!
    if (isNumber(value)) last = isNumber(last) ? last + share * (value - last) : value
    out[i] = last
  }
}

/** The plain average over N positions, from the position on where N numbers were seen. */
const CalculateAverage = columnFunction('xn', (out, from, end, x, n) => {
  if (!(n >= 1)) return void out.fill(NaN, 0, end)
  const isResumed = from >= n && isNumber(out[from - 1]!)
  let seen = isResumed ? n : 0
  let sum = 0
  for (let i = isResumed ? from - n : 0; i < end; i++) {
    const value = x[i]!
    if (isNumber(value)) {
      seen++
      sum += value
    }
    const gone = i >= n ? x[i - n]! : NaN
    if (isNumber(gone) && (!isResumed || i >= from)) sum -= gone
    if (!isResumed || i >= from) out[i] = seen >= n ? sum / n : NaN
  }
})

/**
 * The sum of N positions, of all of them when N is 0. Missing values count as 0.
 * One of all positions may count from a later one, `zero`, and backwards before it.
 */
const sumUp = columnFunction('nxn', (out, from, end, zero, x, n) => {
  const first = GetFirstVaildIndex(x, end)
  const valueAt = (i: number) => (isNumber(x[i]!) ? x[i]! : 0)
  const isResumed = from > first && isNumber(out[from - 1]!)
  let sum = isResumed ? out[from - 1]! : 0
  if (n === 0 && !isResumed) for (let i = first; i <= zero; i++) sum -= valueAt(i)
  for (let i = isResumed ? from : 0; i < end; i++) {
    sum += valueAt(i)
    if (n > 0 && i - n >= first) sum -= valueAt(i - n)
    out[i] = i >= first + Math.max(n, 1) - 1 ? sum : NaN
  }
})

export const averages = {
  MA: CalculateAverage,
  CalculateAverage,

  EMA: columnFunction('xn', (out, from, end, x, n) => {
    if (!(n >= 1)) return void out.fill(NaN, 0, end)
    smooth(out, from, end, x, 2 / (n + 1))
  }),

  /** The new value counts M times, the last result N − M times. */
  SMA: columnFunction('xnn', (out, from, end, x, n, m) => {
    if (!(n >= m && m > 0)) return void out.fill(NaN, 0, end)
    smooth(out, from, end, x, m / n)
  }),

  /** Like EMA, but begins at position N. */
  EXPMA: columnFunction('xn', (out, _from, end, x, n) => {
    out.fill(NaN, 0, end)
    let last = NaN
    for (let i = Math.max(0, n); i < end; i++) {
      const value = x[i]!
      if (isNumber(value)) last = isNumber(last) ? (2 * value + (n - 1) * last) / (n + 1) : value
      out[i] = last
    }
  }),

  /** Newer values weigh more: 1, 2, … N. */
  WMA: columnFunction('xn', (out, from, end, x, n) => {
    for (let i = from; i < end; i++) {
      let sum = i < n - 1 || n < 1 ? NaN : 0
      for (let k = 0; k < n && isNumber(sum); k++) sum += x[i - k]! * (n - k)
      out[i] = (sum * 2) / (n * (n + 1))
    }
  }),

  /** The weight of the new value comes from a column of its own. */
  DMA: columnFunction('xx', (out, _from, end, x, weights) => {
    let start = 0
    while (start < end && !isNumber(x[start]! + weights[start]!)) start++
    out.fill(NaN, 0, start)
    for (let i = start; i < end; i++) {
      const weight = weights[i]!
      const last = i > start && isNumber(out[i - 1]!) ? out[i - 1]! : 0
      const isWhole = i === start || weight >= 1
      out[i] = isWhole && isNumber(weight) ? x[i]! : weight * x[i]! + (1 - weight) * last
    }
  }),

  SUM: { ...sumUp, reads: [SUMS_FROM] },
}

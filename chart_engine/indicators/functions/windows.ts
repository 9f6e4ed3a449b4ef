import { columnFunction, isNumber, isTrue, type Column } from './define'

type Beats = (value: number, best: number) => boolean

/**
 * The extreme of the last N positions, blank until N are there; of all positions when N is 0.
 * The window is searched again only when its extreme has left it.
 */
function extreme(beats: Beats) {
  return columnFunction('xn', (out, from, end, x, n) => {
    const size = n > 0 ? n : end
    const search = (start: number, stop: number) => {
      let best = start
      for (let i = start + 1; i <= stop; i++) if (isBetter(x, i, best, beats)) best = i
      return best
    }
    let best = search(Math.max(0, from - size), Math.max(0, from - 1))
    for (let i = from; i < end; i++) {
      if (best <= i - size) best = search(i - size + 1, i)
      else if (isBetter(x, i, best, beats)) best = i
      out[i] = i >= n - 1 ? x[best]! : NaN
    }
  })
}

/** Any number is better than none, and of equal values the newer one stays longer. */
function isBetter(x: Column, i: number, best: number, beats: Beats): boolean {
  return isNumber(x[i]!) && !beats(x[best]!, x[i]!)
}

export const windows = {
  HHV: extreme((value, best) => value > best),
  LLV: extreme((value, best) => value < best),

  /** The value N positions before. */
  REF: columnFunction('xn', (out, from, end, x, n) => {
    for (let i = from; i < end; i++) out[i] = i >= n && i - n < end ? x[i - n]! : NaN
  }),

  /**
   * The standard deviation of a sample of N values. The running mean and sum of squares keep their
   * accuracy where prices are high and move little.
   */
  STD: columnFunction('xn', (out, from, end, x, n) => {
    let count = 0
    let mean = 0
    let squares = 0
    for (let i = Math.max(0, from - n); i < end; i++) {
      const value = x[i]!
      if (!isNumber(value)) count = mean = squares = 0
      else if (count < n) {
        const distance = value - mean
        mean += distance / ++count
        squares += distance * (value - mean)
      } else {
        const gone = x[i - n]!
        const before = mean
        mean += (value - gone) / n
        squares += (value - gone) * (value - mean + gone - before)
      }
      if (i >= from) out[i] = count === n && n > 1 ? Math.sqrt(Math.max(0, squares) / (n - 1)) : NaN
    }
  }),

  /** How many of the last N positions are true. */
  COUNT: columnFunction('xn', (out, from, end, x, n) => {
    if (n <= 0) return void out.fill(0, from, end)
    let count = 0
    for (let i = Math.max(0, from - n); i < end; i++) {
      if (isTrue(x[i]!)) count++
      if (i - n >= Math.max(0, from - n) && isTrue(x[i - n]!)) count--
      if (i >= from) out[i] = i >= n - 1 ? count : NaN
    }
  }),
}

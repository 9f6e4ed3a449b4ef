import { columnFunction, GetFirstVaildIndex, isNumber, isTrue } from './define'

/** Distances between bars. */
export const counting = {
  /** How many bars back the values reach a target; while it is out of reach, the last answer holds. */
  SUMBARS: columnFunction('ss', (out, _from, end, x, targets) => {
    const first = GetFirstVaildIndex(x, end)
    out.fill(NaN, 0, first)
    for (let i = first; i < end; i++) {
      const target = targets[i]!
      let sum = 0
      let position = i
      while (position >= first && sum < target) {
        if (isNumber(x[position]!)) sum += x[position]!
        position--
      }
      const isReached = sum >= target || !(target > 0)
      out[i] = isReached ? i - position : i > first ? out[i - 1]! : NaN
    }
  }),

  /** 0 until the first number, then the positions since. */
  BARSCOUNT: columnFunction('x', (out, from, end, x) => {
    const first = GetFirstVaildIndex(x, end)
    for (let i = from; i < end; i++) out[i] = Math.max(0, i - first)
  }),

  BARSLAST: columnFunction('x', (out, from, end, x) => {
    for (let i = from; i < end; i++) out[i] = x[i]! > 0 ? 0 : i > 0 ? out[i - 1]! + 1 : NaN
  }),

  /** Blank on the first true position itself. */
  BARSSINCE: columnFunction('x', (out, _from, end, x) => {
    let first = 0
    while (first < end && !isTrue(x[first]!)) first++
    for (let i = 0; i < end; i++) out[i] = i > first ? i - first : NaN
  }),

  BARSSINCEN: columnFunction('xn', (out, _from, end, x, n) => {
    let count = -1
    for (let i = 0; i < end; i++) {
      if (!isTrue(x[i]!)) count = -1
      else if (count < 0 || count + 1 < n) count++
      out[i] = count > 0 ? count : NaN
    }
  }),
}

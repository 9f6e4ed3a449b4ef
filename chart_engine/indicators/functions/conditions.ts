import {
  columnFunction,
  GetFirstVaildIndex,
  isNumber,
  isTrue,
  pointwise,
  type Column,
} from './define'

/** 1 from the N-th position in a row on where the condition holds. */
function inARow(holds: (x: Column, i: number) => boolean) {
  return (out: Column, start: number, end: number, x: Column, n: number) => {
    let run = 0
    for (let i = start; i < end; i++) {
      run = holds(x, i) ? run + 1 : 0
      out[i] = Number(run >= n)
    }
  }
}

function daysInARow(holds: (now: number, before: number) => boolean) {
  const count = inARow((x, i) => i > 0 && holds(x[i]!, x[i - 1]!))
  return columnFunction('xn', (out, _from, end, x, n) => {
    if (n < 1 || n > end) out.fill(NaN, 0, end)
    else count(out, 0, end, x, n)
  })
}

const everyTrue = inARow((x, i) => isTrue(x[i]!))

export const conditions = {
  IF: pointwise('xxx', (out, from, end, condition, a, b) => {
    for (let i = from; i < end; i++) out[i] = isTrue(condition[i]!) ? a[i]! : b[i]!
  }),

  IFN: pointwise('xxx', (out, from, end, condition, a, b) => {
    for (let i = from; i < end; i++) out[i] = isTrue(condition[i]!) ? b[i]! : a[i]!
  }),

  /** 1 where a comes from below b and ends above it. Touching before is no crossing. */
  CROSS: columnFunction('xx', (out, _from, end, a, b) => {
    let start = 0
    while (start < end && !isNumber(a[start]! + b[start]!)) start++
    out.fill(NaN, 0, Math.min(start + 1, end))
    for (let i = start + 1; i < end; i++) out[i] = Number(a[i]! > b[i]! && a[i - 1]! < b[i - 1]!)
  }),

  /** After each true position the next N are left out. */
  FILTER: columnFunction('xn', (out, _from, end, x, n) => {
    let next = 0
    for (let i = 0; i < end; i++) {
      const passes = i >= next && isTrue(x[i]!)
      if (passes) next = i + n + 1
      out[i] = Number(passes)
    }
  }),

  EVERY: columnFunction('xn', (out, _from, end, x, n) => {
    const start = n < 1 ? end : GetFirstVaildIndex(x, end)
    out.fill(NaN, 0, start)
    everyTrue(out, start, end, x, n)
  }),

  UPNDAY: daysInARow((now, before) => now > before),
  DOWNNDAY: daysInARow((now, before) => now < before),

  /** Marks the N positions that end at a true one, so it changes what stood before. */
  BACKSET: columnFunction('xn', (out, _from, end, x, n) => {
    out.fill(0, 0, end)
    const width = Math.min(end - GetFirstVaildIndex(x, end), Math.max(n, 1))
    let marked = end
    for (let i = end - 1; i >= 0; i--) {
      if (!isTrue(x[i]!)) continue
      const start = Math.max(0, i - width + 1)
      out.fill(1, start, Math.min(i + 1, marked))
      marked = start
    }
    return 0
  }),

  /** Between columns the bounds may stand in either order; of plain numbers the lower one is first. */
  BETWEEN: pointwise('xxx', (out, from, end, x, a, b) => {
    const isAnyOrder = x.length > 1
    for (let i = from; i < end; i++) {
      const value = isNumber(x[i]!) ? x[i]! : 0
      const [one, other] = [a[i]!, b[i]!]
      const isInside = one <= value && value <= other
      out[i] = Number(isInside || (isAnyOrder && other <= value && value <= one))
    }
  }),
}

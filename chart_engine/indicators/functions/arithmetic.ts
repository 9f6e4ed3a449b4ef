import { isNumber, isTrue, pointwise, type Column, type ColumnFunction } from './define'

type Comparison = (a: number, b: number) => boolean

/** A comparison with a missing value is missing itself. */
function comparison(holds: Comparison): ColumnFunction {
  return pointwise('xx', (out, from, end, a, b) => {
    for (let i = from; i < end; i++) {
      const left = a[i]!
      const right = b[i]!
      out[i] = isNumber(left) && isNumber(right) ? Number(holds(left, right)) : NaN
    }
  })
}

function ofOne(compute: (value: number) => number): ColumnFunction {
  return pointwise('x', (out, from, end, x) => {
    for (let i = from; i < end; i++) out[i] = compute(x[i]!)
  })
}

const hasContent = (x: Column, from: number, end: number) => {
  for (let i = from; i < end; i++) if (isTrue(x[i]!)) return true
  return false
}

/** An unusable divisor leaves no value; two columns of nothing but zeros give zeros. */
const Divide = pointwise('xx', (out, from, end, a, b) => {
  const areColumns = a.length > 1 && b.length > 1
  if (areColumns && !hasContent(a, 0, end) && !hasContent(b, 0, end)) {
    out.fill(0, 0, end)
    return 0
  }
  // With the first content after a time of zeros, the zeros before it lose their meaning.
  const hadContent = !areColumns || hasContent(a, 0, from) || hasContent(b, 0, from)
  const start = hadContent ? from : 0
  for (let i = start; i < end; i++) out[i] = b[i] === 0 ? NaN : a[i]! / b[i]!
  return start
})

export const operators: Record<string, ColumnFunction> = {
  '+': pointwise('xx', (out, from, end, a, b) => {
    for (let i = from; i < end; i++) out[i] = a[i]! + b[i]!
  }),
  '-': pointwise('xx', (out, from, end, a, b) => {
    for (let i = from; i < end; i++) out[i] = a[i]! - b[i]!
  }),
  '*': pointwise('xx', (out, from, end, a, b) => {
    for (let i = from; i < end; i++) out[i] = a[i]! * b[i]!
  }),
  '/': Divide,
  '%': pointwise('xx', (out, from, end, a, b) => {
    for (let i = from; i < end; i++) out[i] = a[i]! % b[i]!
  }),
  '=': comparison((a, b) => a === b),
  '<>': comparison((a, b) => a !== b),
  '<': comparison((a, b) => a < b),
  '<=': comparison((a, b) => a <= b),
  '>': comparison((a, b) => a > b),
  '>=': comparison((a, b) => a >= b),
  AND: pointwise('xx', (out, from, end, a, b) => {
    for (let i = from; i < end; i++) out[i] = Number(isTrue(a[i]!) && isTrue(b[i]!))
  }),
  OR: pointwise('xx', (out, from, end, a, b) => {
    for (let i = from; i < end; i++) out[i] = Number(isTrue(a[i]!) || isTrue(b[i]!))
  }),
}

export const operatorSynonyms: Record<string, string> = {
  '==': '=',
  '!=': '<>',
  '&&': 'AND',
  '||': 'OR',
}

export const arithmetic: Record<string, ColumnFunction> = {
  Divide,
  ABS: ofOne(Math.abs),
  EXP: ofOne(Math.exp),
  LN: ofOne((value) => (value > 0 ? Math.log(value) : NaN)),
  REVERSE: ofOne((value) => 0 - value),
  NOT: ofOne((value) => (isNumber(value) ? Number(value === 0) : NaN)),
  MAX: pointwise('xx', (out, from, end, a, b) => {
    for (let i = from; i < end; i++) out[i] = Math.max(a[i]!, b[i]!)
  }),
  MIN: pointwise('xx', (out, from, end, a, b) => {
    for (let i = from; i < end; i++) out[i] = Math.min(a[i]!, b[i]!)
  }),
}

/*
 * Checks the curve and option arithmetic against results that are known in another way. The spline
 * must reproduce polynomials, the gap filling must restore removed or missing values, and each
 * Greek must match a difference quotient of the price function.
 */
import { describe, expect, it } from 'vitest'
import { type CurvePoint, fillPoints, makeUpV } from './gaps'
import { getblackScholes, getGreeks } from './options'
import { cubicSpline, type KnownPoint } from './spline'

const cubic = (x: number) => x ** 3 - 2 * x ** 2 + 5
/**
 * A cubic has one third derivative everywhere, which meets the spline's end conditions, so the
 * spline must return it up to rounding.
 */
const onCubic = (...xs: number[]) => xs.map((x): KnownPoint => [x, cubic(x)])

describe('the spline', () => {
  it('gives back the cubic that its points lie on', () => {
    const curve = cubicSpline(onCubic(0, 1, 2.5, 4, 7), 4)
    // Four intervals of 4 steps give 16 points, and the last known point makes 17.
    expect(curve).toHaveLength(17)
    for (const [x, y] of curve) expect(y).toBeCloseTo(cubic(x), 9)
  })

  it.each([
    [2, (x: number) => 3 * x + 1],
    [3, (x: number) => x ** 2],
  ])('takes %d points too', (count, rule) => {
    // Such short lists skip the equation solver: for x ** 2 at 0, 1 and 2 the slopes are 1 and 3,
    // which gives a constant bend of 2.
    const points = Array.from({ length: count }, (_, i): KnownPoint => [i, rule(i)])
    for (const [x, y] of cubicSpline(points, 5)) expect(y).toBeCloseTo(rule(x), 9)
  })
})

describe('gaps', () => {
  it('are filled inside by the spline, in the order of the curve', () => {
    const curve: CurvePoint[] = onCubic(0, 1, 2, 3, 4, 5)
    curve[2]![1] = null
    const filled = fillPoints(curve, 0)!
    expect(filled.map(([x]) => x)).toEqual([0, 1, 2, 3, 4, 5])
    expect(filled[2]![1]).toBeCloseTo(cubic(2), 9)
  })

  it('take the nearest value at an end without references', () => {
    const curve: CurvePoint[] = [
      [10, null],
      [25, null],
      [50, 7],
      [75, 0],
    ]
    // The references before the first known point include a null, so both places there copy 7. The
    // closing 0 counts as missing and has reference 3, so it is scaled instead.
    expect(makeUpV(curve, [1, null, 2, 3]).map(([, y]) => y)).toEqual([7, 7, 7, expect.any(Number)])
    const ratio = Math.tanh(75 / 3) / Math.tanh(50 / 3)
    // The curve itself is read here, because makeUpV fills it in place.
    expect(curve[3]![1]).toBeCloseTo(7 * ratio, 12)
  })

  it('are filled by a line over the positions in the list', () => {
    const curve: CurvePoint[] = [
      [0, 1],
      [1, null],
      [10, 3],
      [90, null],
    ]
    // The slope is (3 - 1) / 2 = 1 for each position, whatever the x values are, and the line runs
    // on past the last known point to 4.
    expect(fillPoints(curve, 1)!.map(([, y]) => y)).toEqual([1, 2, 3, 4])
    expect(
      fillPoints(
        [
          [0, null],
          [1, 5],
        ],
        1,
      ),
    ).toEqual([
      [0, null],
      [1, 5],
    ])
  })
})

describe('option prices', () => {
  const terms = [100, 95, 0.5, 0.3, 0.04] as const

  it('agree with the textbook', () => {
    expect(getblackScholes(42, 40, 0.5, 0.2, 0.1, 'call')).toBeCloseTo(4.7594, 4)
    expect(getblackScholes(42, 40, 0.5, 0.2, 0.1, 'put')).toBeCloseTo(0.8086, 4)
  })

  it('move as the Greeks say', () => {
    // Changes that are left out count as 0, so an empty list gives the unshifted price.
    const price = (change: number[], type: 'call' | 'put') => {
      const [s, k, t, v, r] = terms.map((term, i) => term + (change[i] ?? 0))
      return getblackScholes(s!, k!, t!, v!, r!, type)
    }
    const h = 1e-4
    for (const type of ['call', 'put'] as const) {
      const slope = (i: number) => {
        const up = terms.map((_, index) => (index === i ? h : 0))
        return (
          (price(up, type) -
            price(
              up.map((step) => -step),
              type,
            )) /
          (2 * h)
        )
      }
      expect(getGreeks('Delta', ...terms, type)).toBeCloseTo(slope(0), 6)
      expect(getGreeks('Vega', ...terms, type)).toBeCloseTo(slope(3) / 100, 6)
      // The sign turns because the years to expiry shrink as days pass.
      expect(getGreeks('Theta', ...terms, type)).toBeCloseTo(-slope(2) / 365, 6)
      expect(getGreeks('Rho', ...terms, type)).toBeCloseTo(slope(4) / 100, 6)
      // The second difference uses a step ten times wider, since dividing by the square of a tiny
      // step would magnify rounding errors.
      const bend = price([h * 10], type) + price([-h * 10], type) - 2 * price([], type)
      expect(getGreeks('Gamma', ...terms, type)).toBeCloseTo(bend / (h * 10) ** 2, 5)
    }
  })

  it('are the difference to the strike at expiry', () => {
    expect(getblackScholes(100, 95, 0, 0.3, 0.04, 'call')).toBe(5)
    // The put comes out as -0, which toBe(0) would reject.
    expect(getblackScholes(95, 95, 0, 0.3, 0.04, 'put')).toBeCloseTo(0)
    expect(getGreeks('Gamma', 100, 95, 0, 0.3, 0.04)).toBe(0)
  })
})

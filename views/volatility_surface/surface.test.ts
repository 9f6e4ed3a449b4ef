/*
 * Checks the way from quotes to a drawn surface: which quotes count, how gaps and thin terms are
 * filled, where columns stand, and what labels and tips say. The cases run on plain numbers and
 * generated keys, without a plot or a server.
 */
import { describe, expect, it, vi } from 'vitest'
import type { SnapshotRecord } from '@/contract/security'
import { optionMarkets } from '@/dictionaries/options/markets'
import { buildGrid, chartPoints, isTooWide, positionOf } from './grid'
import { chosenOf, expiryLabels } from './optionChain'
import { heightLabel, strikeLabel, termLabel, tipOf } from './surfaceOption'
import { quotedPoint } from './surfaceQuotes'

// The option chain imports this object when it loads, but the functions tested here do not touch
// it.
vi.mock('@/app_shell/zuf', () => ({ zuf: {} }))

const _ = undefined
const keys = (count: number) => Array.from({ length: count }, (__, index) => `K${index}`)

/**
 * The first row sets the number of columns. No point has a reference, so smooth curves are carried
 * on without one.
 */
function gridOf(rows: (number | undefined)[][], isSmooth = false) {
  const points = rows.map((row) => row.map((volatility) => ({ volatility })))
  const terms = rows.map((__, index) => `T${index}`)
  return buildGrid({ columns: keys(rows[0]!.length), terms, points }, isSmooth)
}

describe('the grid', () => {
  const a = [1, 2, 3, 4]
  const d = [5, 6, 7, 8]
  const thin = [9, 9, 9, _]
  // A volatility of 0 counts as missing, so this term too has only three points.
  const zeroed = [9, 9, 9, 0]

  // prettier-ignore
  it.each([
    [[a, thin, zeroed], [a, a, a]],
    [[thin, thin, d], [d, d, d]],
    [[a, thin, thin, d], [a, a, a, d]],
    [[thin, a, d], [a, a, d]],
    [[thin, zeroed], undefined],
  ])('gives a term of three points its neighbour: %j', (rows, curves) => {
    // A thin term takes the nearest full term before it, and the first full one only if none comes
    // before: between a and d it shows a, though d may be just as near.
    expect(gridOf(rows)?.curves).toEqual(curves)
  })

  it('drops a column that only such a term has, and fills a gap in its own place', () => {
    const grid = gridOf([
      [_, 1, _, 3, 4, 5],
      [7, _, _, _, _, _],
      [_, 2, 2, 2, 2, 2],
    ])!
    // K0 is known only in the second term, which has one point and so is not used. In the first
    // term K2 lies between 1 and 3 and becomes 2.
    expect(grid.xList).toEqual(['K1', 'K2', 'K3', 'K4', 'K5'])
    expect(grid.curves[0]).toEqual([1, 2, 3, 4, 5])
  })

  it('fills a gap by the line through the ends, or by the spline', () => {
    // The values are 1 + x², which the spline continues to 10 at x = 3. The line from 1 to 17
    // gives 13 there. The second term of ones keeps the column, which would otherwise be dropped.
    const parabola = [[1, 2, 5, _, 17], Array(5).fill(1)]
    expect([false, true].map((isSmooth) => gridOf(parabola, isSmooth)!.curves[0]![3])).toEqual([
      13, 10,
    ])
  })

  it('keeps a long wing above zero', () => {
    // The line falls by 2 a column and would reach -1 and -3, so both take the nearest known
    // value, 1.
    const { curves } = gridOf([[7, 5, 3, 1, _, _], Array(6).fill(1)])!
    expect(curves[0]).toEqual([7, 5, 3, 1, 1, 1])
  })

  // The distance is rounded before it is multiplied: 100 / 17 becomes 5.8824, and 17 of those make
  // 100.0008.
  it.each([
    [3, 99.9999],
    [17, 100.0008],
    [21, 99.9999],
  ])('ends %i columns at %d', (count, end) => expect(positionOf(count - 1, count)).toBe(end))

  // The count is (columns - 1) × steps + 1, as the spline adds points between columns but none
  // behind the last.
  it.each([
    [5, 1, 5],
    [5, 10, 41],
    [17, 4, 65],
  ])('draws %i columns in %i steps as %i points, and names only its own', (count, steps, drawn) => {
    const points = chartPoints(gridOf([keys(count).map((__, index) => 1 + index ** 2)])!, steps)
    expect(points).toHaveLength(drawn)
    expect(points.flatMap(({ name }) => name || [])).toEqual(keys(count))
  })
})

describe('the quotes', () => {
  // The limits are not symmetric: a ratio of exactly 3 is dropped, one of exactly 1/3 is kept. A
  // side of 0 or none cannot be compared.
  it.each([
    [3, 1, true],
    [1, 3, false],
    [1, 3.1, true],
    [0, 9, false],
    [9, _, false],
  ])('with bid %s and ask %s are dropped: %s', (bid, ask, isDropped) => {
    expect(isTooWide(bid, ask)).toBe(isDropped)
  })

  it('are compared as sides in FX alone', () => {
    // The sides 200 and 25 are eight times apart. That blanks the FX quote, while the swap quote
    // still gives the 80 of group 1.
    const business_data_grp = [null, { last_px: 80 }, { last_px: 200 }, { last_px: 25 }]
    const quote = { business_data_grp } as unknown as SnapshotRecord
    expect(quotedPoint(optionMarkets.XBFXOPV, quote, 1).volatility).toBeUndefined()
    expect(quotedPoint(optionMarkets.XBSWOPV, quote, 1).volatility).toBe(80)
  })

  // A strike equal to the price goes to the call, and without a price the put is taken.
  it.each([
    [3.4, 3.5, 'put'],
    [3.5, 3.5, 'call'],
    [3.5, _, 'put'],
  ])('at the strike %d with the underlying at %s are those of the %s', (strike, price, side) => {
    const pair = { call: 'call', put: 'put', underlying: '', expiry: '', strike }
    expect(chosenOf(pair, price)).toBe(side)
  })

  it('keep expiries a year apart from each other', () => {
    expect(expiryLabels(['2026-12-15', '2027-01-15'])).toEqual(['12-15', '01-15'])
    expect(expiryLabels(['2026-12-15', '2027-12-15'])).toEqual(['2026-12-15', '2027-12-15'])
  })
})

describe('the chart', () => {
  it('labels the columns, of 21 every second one, and no other tick', () => {
    const ticks = [0, 33.3333, 50, 99.9999]
    expect(ticks.map((tick) => strikeLabel(keys(3), tick))).toEqual(['', 'K0', '', 'K2'])
    // These two counts round in opposite directions, to ends just above and just below 100, and
    // the labels must find their columns in both.
    for (const count of [17, 21]) {
      const labels = [0, 1, 2].map((index) => strikeLabel(keys(count), positionOf(index, count)))
      expect(labels).toEqual(['K0', '', 'K2'])
    }
  })

  // All keys of a case are alike, so only their length and number matter: 6 of 11 is every second
  // column, 8 of 24 every third.
  it.each([
    ['500', 11, 11],
    ['75000', 11, 6],
    ['1.25', 24, 8],
  ])('labels columns as %s, of which there are %i, %i times', (key, count, labelled) => {
    const xList = Array<string>(count).fill(key)
    const labels = xList.map((__, index) => strikeLabel(xList, positionOf(index, count)))
    expect(labels.filter(Boolean)).toHaveLength(labelled)
  })

  // The two spaces in the second case stand around the empty label of 2W.
  it.each([
    [10, '1W 2W 3W'],
    [12, '1W  3W'],
  ])('labels %i terms so that none lies on the next', (count, told) => {
    const labels = ['1W', '2W', '3W'].map((term, index) => termLabel(term, index, count))
    expect(labels.join(' ')).toBe(told)
  })

  it('keeps the labels of its height apart at both ends', () => {
    // The last two arguments are the ends of the height. 0.19 lies only 0.0005 below the upper one
    // and gives way to it.
    const labels = [0.16, 0.165, 0.19, 0.1905].map((tick) => heightLabel(tick, 0.16, 0.1905))
    expect(labels).toEqual(['', '0.165', '', '0.1905'])
  })

  it("tells of its own points alone, and takes a server's markup as text", () => {
    const axes = ['Delta', '期限', '波动率']
    // An empty name marks a point that the spline has put in, for which there is no quote to tell
    // of.
    expect(tipOf({ name: '', value: [1, '1M', 4] }, axes, '•')).toBe('')
    expect(tipOf({ name: '25P', value: [1, '<img>', 4] }, axes, '•')).toBe(
      '波动率曲面<br>•Delta：25P<br>•期限：&lt;img&gt;<br>•波动率：4',
    )
  })
})

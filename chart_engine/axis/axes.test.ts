import { describe, expect, test } from 'vitest'
import { BarSeries } from '../data/barSeries'
import { Subject } from '../data/subject'
import { FormatDateString } from '../format/times'
import { KLineFrame } from '../frame/klineFrame'
import type { PriceBar } from '../types'
import { evenLines } from './evenSplit'
import { KLineDateAxisSplitOperator } from './klineDateAxis'
import { KLinePriceAxisSplitOperator } from './klinePriceAxis'
import { PriceSplitTable, RoundStepTable } from './priceSplitTable'
import { ValueAxisSplitOperator } from './valueAxis'

test.each([
  [2, 0.5, 0.05],
  [2.0001, 0.5, 0.05],
  [0.0000015, 0.000001, 0.0000001],
  [0.045, 0.04, 0.001],
  [35, 20, 5],
  [4500, 4000, 50],
  [1e10, 1e9, 1e8],
])('the split table gives for %d the interval %d and the step %d', (value, fix, step) => {
  expect(PriceSplitTable.Find(value)).toMatchObject({ FixInterval: fix, Increase: step })
})

test.each([0.000001, 0, -5, 1.1e10, NaN])('it knows nothing for %d', (value) => {
  expect(PriceSplitTable.Find(value)).toBeUndefined()
})

test.each([
  [0.011, 0.02],
  [0.3, 0.5],
  [5, 5],
  [5.1, 10],
])('round steps: %d becomes %d', (value, step) => {
  expect(RoundStepTable.Find(value)?.FixInterval).toBe(step)
})

test.each([
  ['an oscillator', -22, 111, [0, 50, 100]],
  ['a volume', 0, 427_000, [0, 200_000, 400_000]],
  ['signed values', -0.33, 0.34, [-0.2, 0, 0.2]],
  ['a difference of averages', -8.4, 10.9, [0, 10]],
  ['a small one', -0.021, 0.041, [0, 0.04]],
])('%s gets up to three lines at even values', (_name, min, max, lines) => {
  expect(evenLines(min, max, 3, PriceSplitTable)).toEqual(lines)
})

test.each([
  ['a volume', 0, 1_300_000, 500_000],
  ['a turnover', 0, 495_272e6, 2e11],
  ['an oscillator', 15, 102, 50],
  ['one that leaves its scale', -6, 104, 50],
  ['signed values', -0.33, 0.9, 0],
])('where one line has room, it tells the size of %s', (_name, min, max, line) => {
  expect(evenLines(min, max, 1, PriceSplitTable)).toEqual([line])
})

test('beyond the table the lines still stand at round values', () => {
  expect(evenLines(0, 495_272e6, 3, PriceSplitTable)).toEqual([0, 25e10])
})

function frameOf(height: number, bars: PriceBar[] = [], Period = 0): KLineFrame {
  const viewport = { offset: 0, count: bars.length, rightGap: 0 }
  const subject = new Subject()
  subject.Px_precision = 2
  subject.series = new BarSeries(bars, { viewport, Period })
  const canvasSize = { width: 1000, height }
  return new KLineFrame({ canvasSize, viewport, subject, Frame: { SubFrame: [] } })
}

describe('prices of a K-line chart', () => {
  test('stand at round values within the range', () => {
    const frame = frameOf(250)
    Object.assign(frame, { HorizontalMax: 17.3, HorizontalMin: 13.1 })
    new KLinePriceAxisSplitOperator(frame).Operator()
    const texts = frame.HorizontalInfo.map(({ Message }) => Message[1])
    expect(texts).toEqual(['14.00', '15.00', '16.00', '17.00'])
    expect(frame).toMatchObject({ HorizontalMax: 17.3, HorizontalMin: 13.1 })
  })

  test.each([
    [613, 692, ['620.00', '640.00', '660.00', '680.00']],
    [7.001, 7.019, ['7.01']],
  ])('from %d to %d are told by two lines or more, where prices differ by them', (...given) => {
    const [HorizontalMin, HorizontalMax, texts] = given
    const frame = frameOf(133)
    Object.assign(frame, { HorizontalMax, HorizontalMin })
    new KLinePriceAxisSplitOperator(frame).Operator()
    expect(frame.HorizontalInfo.map(({ Message }) => Message[1])).toEqual(texts)
  })

  test.each([
    [0, 1],
    [2, 0.01],
    [5, 0.00001],
  ])('with %d decimals a flat day is %d high on each side', (Px_precision, half) => {
    const frame = frameOf(250)
    frame.subject.Px_precision = Px_precision
    Object.assign(frame, { HorizontalMax: 7, HorizontalMin: 7 })
    new KLinePriceAxisSplitOperator(frame).Operator()
    expect(frame.HorizontalMax - 7).toBeCloseTo(half, 8)
    expect(7 - frame.HorizontalMin).toBeCloseTo(half, 8)
  })
})

test('an indicator that is 0 everywhere still has a height', () => {
  const frame = frameOf(100)
  new ValueAxisSplitOperator(frame).Operator()
  expect(frame).toMatchObject({ HorizontalMax: 0.01, HorizontalMin: -0.01 })
  expect(frame.HorizontalInfo.map(({ Value }) => Value)).toContain(0)
})

test('small values are written with more decimals', () => {
  const frame = frameOf(100)
  Object.assign(frame, { HorizontalMax: 0.0061, HorizontalMin: -0.002 })
  new ValueAxisSplitOperator(frame).Operator()
  const texts = frame.HorizontalInfo.map(({ Message }) => Message[0])
  expect(texts).toEqual(['0', '0.004'])
})

test.each([
  ['averages of a large index', 10_900, 10_100, '10400', 10_537, '10537'],
  ['a volume', 400_000, 0, '20.00万', 123_456, '12.35万'],
  ['sums of volumes', 533_000_000, 528_500_000, '53000万', 531_234_567, '53123万'],
  ['differences of a currency', 0.0012, -0.0012, '0.001', 0.00043, '0.00043'],
])('%s are told apart on the axis and by the cursor', (_name, max, min, line, at, text) => {
  const frame = frameOf(100)
  const axis = new ValueAxisSplitOperator(frame)
  Object.assign(frame, { HorizontalMax: max, HorizontalMin: min })
  axis.Operator()
  expect(frame.HorizontalInfo.map(({ Message }) => Message[0])).toContain(line)
  expect(axis.textsAt(at)).toEqual([text])
})

describe('the time axis', () => {
  const labels = (bars: PriceBar[], period: number) => {
    const frame = frameOf(400, bars, period)
    new KLineDateAxisSplitOperator(frame).Operator()
    return frame.VerticalInfo.map(({ Value, Message }) => [Value, Message[0]])
  }
  const day = (year: number, month: number, date: number) => year * 10000 + month * 100 + date

  test('marks months, and years when the months are too many', () => {
    const months = Array.from({ length: 120 }, (_, i) => ({
      Date: day(2010 + Math.floor(i / 12), (i % 12) + 1, 28),
    }))
    expect(labels(months.slice(0, 9), 2).map(([, text]) => text)).toEqual(
      months
        .slice(0, 9)
        .map(({ Date }) => `2010-${String(Math.trunc(Date / 100) % 100).padStart(2, '0')}-28`),
    )
    expect(labels(months, 2).map(([, text]) => text)).toEqual([
      '2011',
      '2012',
      '2013',
      '2014',
      '2015',
      '2016',
      '2017',
      '2018',
      '2019',
    ])
  })

  test('marks some days of a young security, whose bars all lie in one month', () => {
    const bars = Array.from({ length: 22 }, (_, i) => ({ Date: day(2026, 12, 10 + i) }))
    const dates = bars.flatMap(({ Date }, i) => (i % 2 ? [] : [[i, FormatDateString(Date)]]))
    expect(labels(bars, 0)).toEqual(dates)
    expect(labels(bars.slice(0, 1), 0)).toEqual([[0, '2026-12-10']])
  })

  test('marks the days of minute bars', () => {
    const minutes = [28, 29, 30].flatMap((date) =>
      Array.from({ length: 48 }, (_, i) => ({
        Date: day(2024, 5, date),
        Time: (9 + Math.floor(i / 12)) * 100 + (i % 12) * 5,
      })),
    )
    expect(labels(minutes, 5)).toContainEqual([48, expect.stringMatching(/05-29|09:00/)])
    expect(labels([], 5)).toEqual([])
  })
})

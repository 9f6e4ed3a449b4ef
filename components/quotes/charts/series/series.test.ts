/*
 * Checks the pure steps behind the charts of several lines: joining bars into days, merging quotes
 * into days or ticks, building the curve's options and remembering the chosen lines. Nearly all
 * cases share two lines, bid and ask, and quotes whose groups feed them. Storage is replaced by a
 * plain Map, so what a choice writes can be read back directly. That Map is not emptied between
 * tests, so each test that uses it sets its own value first.
 */
import { describe, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { tradingDay } from '@/dictionaries/time/sessions'
import { Period } from '../hub/periods'
import { curveOption, lastQuoted, type CurveLook } from './curveOption'
import { joinDays, mergeQuote, rowOf } from './seriesDays'
import { completeLast, nextRow, referenceClose } from './seriesTicks'
import type { MultiTermPoint } from './types'
import { useChosenLines } from './useChosenLines'

/**
 * `vi.mock` calls are moved above the imports, so the Map must be hoisted with them; an ordinary
 * constant would not be initialised yet when the factory needs it.
 */
const stored = vi.hoisted(() => new Map<string, unknown>())
vi.mock('@/app_shell/storage/pageStorage', () => ({ storage: stored }))
vi.mock('@/app_shell/zuf', () => ({ zuf: {} }))
vi.mock('@/market_data/history/fetches', () => ({}))

/**
 * Each businessType is the index at which `quote` below places that line's group.
 */
const lines = [
  { id: 'bid', businessType: 2 },
  { id: 'ask', businessType: 3 },
]
/**
 * `time` is HHMMSS without leading zeros, and the timestamp adds milliseconds: 5 becomes 5000,
 * five seconds past midnight. The ask has no final price but an open of 8, which the test of the
 * reference relies on.
 */
const quote = (market_date: number, bid: number, ask: number, time = 100000): SnapshotRecord => ({
  prod_code: 'A',
  hq_type_code: 'M.T',
  market_date,
  data_timestamp: time * 1000,
  business_data_grp: [
    null,
    null,
    { last_px: bid, business_final_px: 7 },
    { last_px: ask, business_final_px: NO_VALUE, open_px: 8 },
  ],
})

describe('the history', () => {
  // Follows the order that `joinDays` reads: date, previous close, open, and the close at index 5.
  // With the default previous close of 0, the open of 0.5 takes its place.
  const bar = (date: number, close: number, previous = 0) => [date, previous, 0.5, 9, 0, close]

  it('unites the dates of its lines, and takes the previous close from the last line that has the day', () => {
    const bids = [bar(20260105, 1), bar(20260107, 2)]
    const asks = [bar(20260106, 11, 10), bar(20260107, 12), bar(20260108, NO_VALUE)]
    // The final column is the previous close. On the 7th both lines have a close, so the ask wins
    // with 11, its close of the 6th. On the 8th no line has a close, so the column is null
    // although the ask had closed at 12 before.
    expect(joinDays([bids, asks]).map(rowOf)).toEqual([
      [20260105, 1, null, 0.5],
      [20260106, null, 11, 10],
      [20260107, 2, 12, 11],
      [20260108, null, null, null],
    ])
  })

  // The last bar is that of Wednesday, 30 December.
  const last = [20261230, 1, 11, 10]
  // Sunday, 3 January 2027 ends the week of that Wednesday, so its quote replaces the bar and
  // moves the date, keeping 10 as previous close. Monday opens a new bar, whose previous close is
  // 11, the ask's last close.
  it.each([
    ['the same day', Period.Day, quote(20261230, 2, 12), [[20261230, 2, 12, 10]]],
    ['one side', Period.Day, quote(20261230, 2, NO_VALUE), [[20261230, 2, 11, 10]]],
    ['no side', Period.Day, quote(20261231, NO_VALUE, NO_VALUE), [last]],
    ['an earlier day', Period.Day, quote(20261229, 2, 12), [last]],
    ['the next day', Period.Day, quote(20261231, 2, 12), [last, [20261231, 2, 12, 11]]],
    ['Sunday of that week', Period.Week, quote(20270103, 2, 12), [[20270103, 2, 12, 10]]],
    ['next Monday', Period.Week, quote(20270104, 2, 12), [last, [20270104, 2, 12, 11]]],
    ['that month', Period.Month, quote(20261231, 2, 12), [[20261231, 2, 12, 10]]],
    ['the next year', Period.Year, quote(20270101, 2, 12), [last, [20270101, 2, 12, 11]]],
  ])('takes a quote of %s', (_, period, pushed, rows) => {
    const days = joinDays([[bar(20261230, 1)], [bar(20261230, 11, 10)]])
    const isChanged = mergeQuote(days, pushed, lines, period)
    expect(days.map(rowOf)).toEqual(rows)
    // Compares by identity: a case that expects no change must list `last` itself, since an equal
    // copy would count as a change.
    expect(isChanged).toBe(rows.at(-1) !== last)
  })
})

describe('the ticks', () => {
  // The session runs past midnight until 3:00, so 000005 is later than 235959, while 100000 is
  // earlier.
  const day = tradingDay([{ open_time: 930, close_time: 300 }])
  const last = { time: '235959', date: 20200106 }

  it.each([
    ['after midnight', quote(20200106, 1, 2, 5), { time: '000005', bid: 1, ask: 2 }],
    ['with one side', quote(20200106, NO_VALUE, 2, 5), { time: '000005', ask: 2 }],
    ['with no side', quote(20200106, NO_VALUE, NO_VALUE, 5), undefined],
    ['of the same second', quote(20200106, 1, 2, 235959), undefined],
    ['of an earlier time', quote(20200106, 1, 2, 100000), undefined],
  ])('take a quote %s, whatever day the computer has', (_, pushed, row) =>
    expect(nextRow(last, pushed, lines, day)).toEqual(row && { ...row, date: 20200106 }),
  )

  it('end with every side that stands in the last second, not with what came later', () => {
    const rows = [{ ...last, ask: 3 }]
    completeLast(rows, quote(20200107, 5, 6, 5), lines)
    expect(rows).toEqual([{ ...last, ask: 3 }])
    // The quote belongs to the second of the last row, so it adds the missing bid of 1. The ask
    // stays 3, not 2, because what the row already has takes precedence.
    completeLast(rows, quote(20200106, 1, 2, 235959), lines)
    expect(rows).toEqual([{ ...last, bid: 1, ask: 3 }])
  })

  it('compare with the first line that is shown', () => {
    const marked = (count: number) => lines.map((line, i) => ({ ...line, isShow: i >= count }))
    // Hiding none takes the bid's final price, 7. Hiding the bid leads to the ask, which has none
    // and falls back to its open, 8. With both hidden there is nothing to compare with.
    const closes = [0, 1, 2].map((hidden) => referenceClose(quote(0, 1, 2), marked(hidden)))
    expect(closes).toEqual([7, 8, undefined])
  })
})

describe('the curve', () => {
  const look = { yAxisIsPrecision: true } as CurveLook
  // Values go to the lines in order, bid first; a tenor made without values has no points at all.
  const tenor = (...values: MultiTermPoint['data'][]) => ({
    name: '1M',
    data: values.map((data, i) => ({ data, type: lines[i]!.id, color: `--color${i}` })),
  })

  it('draws 0, leaves gaps, and finds a series that the first tenor lacks', () => {
    const tenors = [tenor(), tenor(0, '1.5'), tenor('', null), tenor(2)]
    const { series } = curveOption(tenors, ['gone', 'ask', 'bid'], look, (name) => name)
    // The order is that of the requested ids, not of the points, and "gone" yields no series. The
    // text "1.5" becomes a number, and an empty text or null becomes a gap, but 0 stays a value.
    expect(series.map(({ color, data }) => [color, data])).toEqual([
      ['--color1', [null, 1.5, null, null]],
      ['--color0', [null, 0, null, 2]],
    ])
  })

  it('rests on the last tenor where a series that is drawn has a value', () => {
    const tenors = [tenor(1, 2), tenor(0, null), tenor('', null)]
    // The bid's 0 at index 1 counts as a value, so the first case rests there, although the ask
    // ends at index 0.
    const rests = [['bid', 'ask'], ['ask'], ['gone']].map((ids) => lastQuoted(tenors, ids))
    expect(rests).toEqual([1, 0, undefined])
  })

  it('widens its range away from negative values too', () => {
    const { yAxis } = curveOption([tenor(-10)], ['bid'], look, (name) => name)
    // For negative values the factors swap: -10 × 1.1 = -11 below and -10 × 0.9 = -9 above.
    // Unswapped, the range would exclude the value itself.
    expect([yAxis.min!({ min: -10 }), yAxis.max!({ max: -10 })]).toEqual([-11, -9])
    expect(yAxis.axisLabel.formatter!(1)).toBe('1.00')
  })
})

describe('the chosen lines', () => {
  const page = { key: 'lines', per: 'page' } as const

  it('are kept for each view, and the others stay as they are', () => {
    stored.set('lines', { kline: ['bid'] })
    const member = ref('kline')
    const { shown, show } = useChosenLines(() => lines, { ...page, member })
    expect(shown.value).toEqual(['bid'])
    member.value = 'tick'
    // Nothing is stored for this view yet, so the lines without a mark against them are shown.
    expect(shown.value).toEqual(['bid', 'ask'])
    show(['ask'])
    expect(stored.get('lines')).toEqual({ kline: ['bid'], tick: ['ask'] })
  })

  it.each([
    ['ask,gone', true, ['ask']],
    [['gone'], false, ['bid', 'ask']],
    [[], false, ['bid', 'ask']],
  ])('are never none: %j', (value, isJoined, ids) => {
    stored.set('lines', value)
    // Unknown ids are ignored; if no known one is left, the choice falls back to the default
    // lines.
    expect(useChosenLines(() => lines, { ...page, isJoined }).shown.value).toEqual(ids)
  })
})

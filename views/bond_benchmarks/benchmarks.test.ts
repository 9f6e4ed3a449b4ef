/*
 * Checks the way from server records and live quotes to what the bond benchmark view shows:
 * figures, matrix, table cells, history bars and chart options. The one mocked module is the data
 * browser's query, so parsing and query building run for real. Tables are compared as lines of
 * cell texts, made by the same cell writers that take the column definitions, so a changed column,
 * order or format shows up as a changed line.
 */
import { describe, expect, it, vi } from 'vitest'
import { cellWriter } from '@/components/quotes/live_table/cells'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { queryRows } from '@/market_data/requests/dataBrowser'
import { figuresOf } from './benchmarks'
import { BondsBenchmarkNewTable, BondsBenchmarkSampleTable, type BondTable } from './bondTables'
import { readMatrix } from './credits'
import { askOlderHistory, readHistory } from './history'
import { rateColumns, toRateRow } from './rates'
import { changeOption, rateOption } from './termStructure'

vi.mock('@/market_data/requests/dataBrowser')

/**
 * Groups are keyed by their number, as the code under test looks them up. Group 1 carries the
 * yield of the deals.
 */
const quoteOf = (groups: Record<number, object>) =>
  ({ tick_size: 4, business_data_grp: groups }) as unknown as SnapshotRecord
const selection = { bondType: 3, remainingTerm: '5Y', subjectRating: 'AA+' }

// Changes are in basis points: 2.3456 against a close of 2.34 is 0.56, and against the valuation
// of 2.35 it is -0.44. Without a deal the final price stands in, and without either there is no
// figure at all.
it.each([
  ['a deal', { last_px: 2.3456 }, 2.34, [2.3456, 0.56, -0.44]],
  ['no deal yet', { last_px: NO_VALUE, business_final_px: 2.34 }, 2.34, [2.34, 0, -1]],
  ['no yield at all', { last_px: NO_VALUE, business_final_px: NO_VALUE }, 2.34, []],
  ['no previous close', { last_px: 2.3456 }, undefined, [2.3456, undefined, -0.44]],
])(
  'the figures of a benchmark with %s',
  (_, deals, preclose_px, [last_px, px_change, rate_spread]) => {
    // toEqual treats a key that is undefined like a missing one, so the empty list of the third
    // case stands for three undefined figures.
    expect(figuresOf({ preclose_px, mid_preclose_px: 2.35 }, quoteOf({ 1: deals }))).toEqual({
      last_px,
      px_change,
      rate_spread,
    })
  },
)

it('a missing rating and a damaged cell shift nothing in the matrix', () => {
  const cell = '{"昨收益率":"-","中债昨收益率":"2.35","基准代码":"102600001.IB"}'
  // Cells go by position from 6M on. The cut text and the empty one fail to parse, and 'null'
  // parses but fails when a field is read, so 6M, 1Y and 2Y stay empty and the good cell lands on
  // 3Y. The BBB row is dropped because that rating is not listed.
  const matrix = readMatrix([
    ['AA', '{"昨', 'null', '', cell],
    ['BBB', cell],
  ])
  expect(matrix).toEqual({
    AA: {
      '3Y': {
        code: { prod_code: 'CN102600001.T', finance_mic: 'BONDCFES', hq_type_code: 'FBR' },
        mid_preclose_px: 2.35,
      },
    },
  })
})

// With a quote only the quote counts: 1.85 against 1.8425 is 0.75, and a quote without values
// gives dashes although the record holds 1.84. Without a quote the record's 1.84 is shown, and its
// colour comes from lying below 1.8425.
it.each([
  [quoteOf({ 1: { last_px: 1.85, data_timestamp: 91532000 } }), '1Y 1.8500 0.75 09:15', 'increase'],
  [quoteOf({ 1: { last_px: NO_VALUE, business_final_px: NO_VALUE } }), '1Y -- -- --', undefined],
  [undefined, '1Y 1.8400 -- --', 'decrease'],
])('a row of rate bonds (%#)', (quote, texts, color) => {
  const row = toRateRow({
    remainingterm: '1Y',
    historicaltrendofcouponcode: '1.8425',
    last_px: 1.84,
  })
  const cells = rateColumns.map((column) =>
    cellWriter(column)({ row, quote, quoteOf: () => quote }),
  )
  expect([cells.map(({ content }) => content).join(' '), cells[1]!.class]).toEqual([texts, color])
})

describe('the bonds of a benchmark', () => {
  // The same quote is handed to every cell, whichever security the column asks for, so one object
  // has to hold the groups of deals, bids and offers.
  async function linesOf(table: BondTable, records: object[], quote?: SnapshotRecord) {
    vi.mocked(queryRows).mockResolvedValue(records)
    const writers = table.columnsOf(true).map(cellWriter)
    return (await table.ask(selection)).map((row) =>
      writers.map((write) => write({ row, quote, quoteOf: () => quote }).content).join(' '),
    )
  }

  it('samples need a code', async () => {
    // The second record has no bond code and must leave no line.
    const records = [{ remainingterm: '4.9Y', couponcode: '2480001.IB', data_name: '24京投债' }, {}]
    // Group 6 is read by the bid columns and group 7 by the offer columns. The volume of 3e9 is
    // divided by 100 and written as 3000万.
    const quote = quoteOf({ 6: { last_px: NO_VALUE }, 7: { last_px: 2.1, volume_piece: 3e9 } })
    expect(await linesOf(BondsBenchmarkSampleTable, records, quote)).toEqual([
      expect.stringMatching(/^4\.9Y 2480001 24京投债 -- -- -- 2\.1000 3000(\.00)?万 AA\+\/--$/),
    ])
    // The plus of the rating reaches the query as %2B.
    expect(queryRows).toHaveBeenLastCalledWith(
      'FT.Bondamentals.Quotation.BenchmarkOfCreditDebtOfCoupon',
      { BondType: 3, RemainingTerm: '5Y', SubjectRating: 'AA%2B' },
    )
  })

  it('new issues', async () => {
    const issue = {
      begindate: '2026-12-01',
      scale: 15,
      term: '5',
      debtrating: 'AAA',
      couponrate: 2.3,
    }
    // The missing name and underwriter become dashes, the scale stays as sent, and term and coupon
    // get their three and four decimals.
    expect(await linesOf(BondsBenchmarkNewTable, [issue])).toEqual([
      '2026-12-01 -- 15 5.000 AA+/AAA 2.3000 --',
    ])
  })
})

describe('history', () => {
  const rows = [
    ['2024-01-02', 2.31],
    ['2024-01-03', null],
    ['2024-01-04', 0],
  ]

  // The null of 3 January is skipped, so the bar of 4 January takes its previous close, 2.31, from
  // 2 January. The first bar has none before it and uses its own value.
  it('has no bar for a day without a value, but one for 0', () => {
    const bars = readHistory(rows).map(({ date, yclose, low, close }) => [date, yclose, low, close])
    expect(bars).toEqual([
      [20240102, 2.31, 2.31, 2.31],
      [20240104, 2.31, 0, 0],
    ])
  })

  it('ends where only the oldest bar comes again', async () => {
    vi.mocked(queryRows).mockResolvedValue(rows)
    // The mock answers the same rows whatever is asked. Before 4 January one bar remains, before 2
    // January none, and the empty list is the sign that history has ended.
    expect(await askOlderHistory(selection, 20240104)).toHaveLength(1)
    expect(await askOlderHistory(selection, 20240102)).toEqual([])
  })
})

describe('term structure', () => {
  const terms = ['1Y', '2Y', '3Y', '5Y']
  const color = (name: string) => name

  it('is empty without a value', () => {
    for (const option of [rateOption, changeOption])
      expect(option(terms, [undefined, undefined], color)).toBeUndefined()
  })

  // Equal ends get 0.0002 of room on both sides, which gives 2.4998 and 2.5002.
  it('gives a flat curve some room', () => {
    const { min, max } = rateOption(terms, [2.5, undefined, 2.5], color)!.yAxis
    expect([min.toFixed(4), max.toFixed(4)]).toEqual(['2.4998', '2.5002'])
  })

  it('has whole basis points at its ends, and no rise at 0', () => {
    const { yAxis, series } = changeOption(terms, [-0.3, 0, undefined, 1.2], color)!
    expect([yAxis.min, yAxis.max]).toEqual([-1, 2])
    // The colour function returns the name it is given, so the last but one part of that name
    // tells the side. A change of 0 counts as a decrease, and a missing one has no bar.
    const sides = series.data.map((bar) => bar?.itemStyle.color.split('-').at(-2))
    expect(sides).toEqual(['decrease', 'decrease', undefined, 'increase'])
  })

  // For -3.2 and 6.5 the whole ends are -4 and 7. Their distance of 11 over three steps rounds up
  // to a step of 4, and widening to multiples of 4 gives -4 and 8.
  it.each([
    { changes: [2.02, 2.4], axis: [0, 3, 1] },
    { changes: [-4.4, -2.02], axis: [-6, 0, 2] },
    { changes: [-3.2, 6.5], axis: [-4, 8, 4] },
    { changes: [0, 0], axis: [0, 0, 1] },
  ])('has 0 and even steps for $changes', ({ changes, axis }) => {
    const { yAxis } = changeOption(terms, changes, color)!
    expect([yAxis.min, yAxis.max, yAxis.interval]).toEqual(axis)
  })
})

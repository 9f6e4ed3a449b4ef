/*
 * Checks the option chain from the text of a cell to the selection of an option. The tables pin
 * down how figures, colours and expiries are written; the later tests feed quotes and look-ups in
 * a deliberate order, to see which of them wins.
 */
import { expect, it, vi } from 'vitest'
import { NO_VALUE, type SnapshotRecord, type StockCodeKey } from '@/contract/security'
import { choiceOf, rowsOf } from './chain'
import { figureCells, sideColumns } from './columns'
import { lookingUp } from './lookingUp'
import { sideOf } from './sides'

const { getProdDetail } = vi.hoisted(() => ({ getProdDetail: vi.fn() }))
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { fin: { cache: { getProdDetail } } } }) }))
vi.mock('@/app_shell/utils/log', () => ({ log: vi.fn() }))

// Delta is rounded, 0.123456 to "0.1235", but long figures are cut to nine characters, so
// 12345.6789 ends in 678 and not 679. A change too small to be written counts as flat and has no
// minus. In the last row 9.5 is below the previous close of 9.6 and yet rises, as the previous
// settlement of 9.4 goes first.
it.each([
  ['DELTA', { delta_index: 0.123456 }, '0.1235', 'increase'],
  ['THETA', { theta_index: -0.00001 }, '0.0000', 'flat'],
  ['GAMMA', { gamma_index: 250_000 }, '0.0000', 'flat'],
  ['VEGA', { vega_index: 12_345.6789 }, '12345.678', 'increase'],
  ['RHO', { rho_index: '' }, '--', undefined],
  ['溢价比率%', { call_put_rate: -0.1234 }, '-12.34', 'decrease'],
  ['隐含波动率%', { implied_volatility: 0.2345 }, '23.45', undefined],
  ['隐含波动率%', { implied_volatility: NO_VALUE }, '--', undefined],
  ['理论价格', { option_price: 0.123456789 }, '0.1234567', undefined],
  ['成交量', { business_amount: 250_000 }, '250000', undefined],
  ['时间价值', { time_value: 4.1000000000000005 }, '4.1', undefined],
  ['涨跌', { px_change: 0.3 - (0.1 + 0.2) }, '0', 'flat'],
  ['买价', { bid_grp: '9.50,3,0,9.40,7,0', preclose_px: 9.6 }, '9.50', 'decrease'],
  ['买价', { bid_grp: '0.0,0,0', preclose_px: 0.2 }, '--', undefined],
  ['现价', { last_px: NO_VALUE, preclose_px: 9.6 }, '--', undefined],
  ['现价', { last_px: 9.5, preclose_px: 9.6, prev_settlement: 9.4 }, '9.5', 'increase'],
])('writes %s of %j as %s', (caption, quote, content, colour) => {
  const index = sideColumns.findIndex(({ name }) => name === caption)
  // The cells have none for the first column, so they lie one place before their captions.
  expect(figureCells(quote)[index - 1]).toEqual({ content, class: colour })
})

/**
 * Codes are numbers and the strike carries the noise of sums, so the tests also cover the
 * conversion to "1" and 4.09.
 */
const group = (option_hq_type_code: string, optionIsExrights = 0) => ({
  exercise_date: 20270208,
  optionIsExrights,
  option_hq_type_code,
  option_detail_grp: [
    { exercise_price: 4.090000000000001, call_option_prod_code: 1, put_option_prod_code: 2 },
  ],
})

it.each([
  [group('XZCE-O.O.SR'), '2027-02-08', '2027-02-08 常规期权'],
  [group('XZCE-O.MS.SR'), '2027-02-08', '2027-02-08 系列期权'],
  [group('XSHO.O.ETF', 1), '2027-02-08(A)', '2027-02-08(A)'],
])('names the expiry of $option_hq_type_code', (one, value, name) => {
  expect(choiceOf(one)).toEqual({ value, name })
})

it("gives an option its group's market and type, beside a strike without the noise of sums", () => {
  expect(rowsOf([group('XZCE-O.MS.SR')])).toMatchObject([
    {
      strike: 4.09,
      call: { prod_code: '1', finance_mic: 'XZCE-O', hq_type_code: 'MS.SR' },
      put: { prod_code: '2' },
    },
  ])
})

it('keeps the quote that was pushed where an answer is older, but not a price that is withdrawn', () => {
  const { rows, table } = sideOf([{ prod_code: '1', finance_mic: 'XZCE-O' } as StockCodeKey])
  // Here the index needs no shift, as a row of the table has all columns.
  const price = sideColumns.findIndex(({ name }) => name === '现价')
  const told: unknown[] = []
  // In turn: a push is taken, an older answer is refused, a newer answer is taken, and a push is
  // taken even though its time is older.
  for (const [data_timestamp, last_px, isAnswer] of [
    [10_30_04_000, 9.5, false],
    [10_30_00_000, 9.4, true],
    [10_30_08_000, 9.6, true],
    [10_30_02_000, 9.3, false],
  ] as const) {
    rows[0]!.write({ market_date: 20261225, data_timestamp, last_px } as SnapshotRecord, isAnswer)
    told.push(table.body[0]![price]!.content)
  }
  expect(told).toEqual(['9.5', '9.5', '9.6', '9.3'])

  // Out of sight, nothing is pushed.
  vi.setSystemTime(Date.now() + 10_000)
  const withdrawn = { market_date: 20261225, data_timestamp: 10_30_00_000, last_px: 9.2 }
  rows[0]!.write(withdrawn as SnapshotRecord, true)
  expect(table.body[0]![price]!.content).toBe('9.2')
  vi.useRealTimers()
})

it('selects neither what nobody knows nor a late answer, but what could not be asked for', async () => {
  const take = vi.fn()
  const listen = lookingUp(take)
  const select = (prod_code: string) => listen({ prod_code, finance_mic: 'M', hq_type_code: '' })
  getProdDetail.mockImplementation(async (key: string) => {
    if (key === 'failing.M') throw new Error('offline')
    return key === 'unknown.M' ? undefined : { prod_code: key }
  })
  await select('unknown')
  // Both are asked for at once; the first is outdated by the second, so only "newest" may be
  // selected.
  await Promise.all([select('late'), select('newest')])
  await select('failing')
  // Found options come as the server describes them, hence "newest.M". After a failed look-up the
  // option is passed on as it was asked for, plain "failing".
  expect(take.mock.calls.map(([{ prod_code }]) => prod_code)).toEqual(['newest.M', 'failing'])
})

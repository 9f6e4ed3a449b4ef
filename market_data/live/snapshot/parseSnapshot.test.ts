/*
 * Runs rows of quote tables through the parsing, the corrections and the market cache together,
 * and compares the records that come out. Single quotes go through `read`, which builds a table of
 * one row; lists and pushes call `parseSnapshot`, `parseMembers` and `readPush` directly. Tables
 * hold few fields on purpose, since whether a field was asked for at all changes the result.
 * Summaries merged by one test stay in the shared cache for those after it, while each push test
 * starts with a `told` map of its own.
 */
import { describe, expect, it } from 'vitest'
import { NO_VALUE, type FieldValue } from '@/contract/security'
import type { FieldsTable } from '@/contract/server'
import type { MarketSummaries } from '@/contract/services/fin'
import { mergeSummaries } from '../../caches/marketTables'
import { handleCode } from './handleCode'
import { parseMembers, parseSnapshot, readPush } from './parseSnapshot'

const read = (key: string, fields: Record<string, unknown>) => {
  const table = { fields: Object.keys(fields), [key]: Object.values(fields) as FieldValue[] }
  return parseSnapshot(table as FieldsTable, 'array')[0]!
}

it('keeps the order of a ranking, and the table as it came', () => {
  const table = { fields: ['last_px'], 'B.XSHE': [2], 'A.XSHG': [1] } as unknown as FieldsTable
  const list = parseSnapshot(table, 'array')
  expect(list.map(({ prod_code_all }) => prod_code_all)).toEqual(['B.XSHE', 'A.XSHG'])
  // The row tells no code, so `prod_code` keeps the key text it was created with.
  expect(parseSnapshot(table)['A.XSHG']).toMatchObject({ prod_code: 'A.XSHG', last_px: 1 })
})

it('gives a quote that does not tell its decimals those of its market', () => {
  const type_grp = { 'FXCFES.FSRJ': { px_precision: 4 } }
  mergeSummaries({ FXCFES: { type_grp } } as unknown as MarketSummaries)
  const quote = (told: object) => read('USDCNY.T.FXCFES', { hq_type_code: 'FXCFES.FSRJ', ...told })
  expect(quote({ tick_size: null }).tick_size).toBe(4)
  expect(quote({ tick_size: 5 }).tick_size).toBe(5)
  const told = { last_px: 7.12345, business_final_px: 7.12, tick_size: null }
  // Unrounded, the change would be 0.00345. Getting 0.0035 shows that the market's four decimals
  // are filled in before the change is worked out.
  expect(quote(told).px_change).toBeCloseTo(0.0035, 8)
  // The market's decimals are known here too, but a table without the `tick_size` column is left
  // without them.
  expect(quote({})).not.toHaveProperty('tick_size')
})

it('reads figures that are written as texts, and leaves codes alone', () => {
  const told = { contract_unit: '100', underlying: '510050', contract_code: '90012073' }
  const business_data_grp = [{ excution_px: '4.62', money_type: 'CNY' }]
  // The number written after the spread replaces the text '100'; the two codes must still match as
  // texts, though they too consist of digits.
  expect(read('A.XSHO', { ...told, business_data_grp })).toMatchObject({
    ...told,
    contract_unit: 100,
    business_data_grp: [{ excution_px: 4.62, money_type: 'CNY' }],
  })
})

it('takes a list for empty only if the server names no members', () => {
  const list = (rows: Record<string, unknown>) =>
    parseMembers({ fields: ['prod_code', 'hq_type_code'], ...rows } as unknown as FieldsTable)
  // Both rows are refused, for different reasons: the first is an array whose type is null, the
  // second is no array.
  const damaged = { 'A.XSHG': [null, null], 'B.XSHG': null }
  expect(list({})).toEqual({})
  expect(Object.keys(list({ ...damaged, 'C.XSHG': ['C', 'XSHG.ESA.M'] }))).toEqual(['C.XSHG'])
  expect(() => list(damaged)).toThrow()
})

const fx = { prod_code: 'USDCNY.T', hq_type_code: 'FXCFES.FSRJ', tick_size: 4 }
const groups = (...last: number[]) => last.map((last_px) => ({ last_px, business_amount: 12.5 }))

describe('corrections', () => {
  // Each row is a name, a key, the fields sent and the part of the record that must match. Swap
  // points going from -200 to -150 change by 50, and the rate is 50 / 200 = 25%; dividing by the
  // signed close would give -25%. The forward takes its price from the second of its groups, 3, so
  // against a close of 2 it changes by 1, or 50%.
  it.each<[string, string, Record<string, unknown>, Record<string, unknown>]>([
    [
      'a missing previous close is the open',
      '600000.XSHG',
      { hq_type_code: 'XSHG.ESA.M', open_px: 10.2, preclose_px: NO_VALUE, business_final_px: 9.8 },
      { preclose_px: 10.2, business_final_px: 9.8 },
    ],
    [
      'FX: the previous close follows from the change',
      'USDCNY.T.FXCFES',
      { ...fx, last_px: 7.1, px_change: 0.05 },
      { business_final_px: 7.05, preclose_px: 7.05, display_prod_code: 'USDCNY' },
    ],
    [
      'FX: no previous close without a real change',
      'USDCNY.T.FXCFES',
      { ...fx, last_px: 7.1, px_change: NO_VALUE },
      { business_final_px: NO_VALUE, px_change: '--', px_change_rate: '--' },
    ],
    [
      "FX: the server's rate stands where nothing else was asked for",
      'USDCNY.T.FXCFES',
      { ...fx, last_px: 7.1, px_change_rate: 0.3 },
      { px_change_rate: 0.3 },
    ],
    [
      'FX: no change without a price',
      'USDCNY.T.FXCFES',
      { ...fx, last_px: NO_VALUE, business_final_px: 7 },
      { preclose_px: 7, px_change: '--', px_change_rate: '--' },
    ],
    [
      'FX: swap points that rise below zero have a rising rate',
      'USDCNY.T.FXCFES',
      { ...fx, last_px: -150, business_final_px: -200 },
      { px_change: 50, px_change_rate: 25 },
    ],
    [
      'FX forwards show their own business group',
      'USDCNY.FWD.1M.FXCFES',
      {
        prod_code: 'USDCNY.FWD.1M',
        hq_type_code: 'FXCFES.FWRC',
        last_px: 1,
        business_final_px: 2,
        business_data_grp: groups(0, 3, 4),
        money_type: 'USD/CNY',
        contract_unit: 100,
      },
      { last_px: 3, px_change: 1, px_change_rate: 50, display_prod_code: '100USD/CNY' },
    ],
    [
      'bond indices lose their period',
      'CBA001.BONDCFES',
      { hq_type_code: 'BONDCFES.BNPJI', prod_name: '国债指数日' },
      { prod_name: '国债指数', data_name: '国债指数' },
    ],
    [
      'money-market amounts are in another unit',
      'CPR.MMCFES',
      { hq_type_code: 'MMCFES.CPR', business_data_grp: groups(1, 2) },
      { business_data_grp: [expect.anything(), { last_px: 2, business_amount: 1250 }] },
    ],
    [
      'futures keep their lot beside',
      'CU2601.XSGE',
      { hq_type_code: 'XSGE.FC.METAL', shares_per_hand: 5 },
      { shares_per_hand: 1, future_shares_per_hand: 5 },
    ],
    [
      'lots of Shanghai stay, also without a type',
      '600000.XSHG',
      { shares_per_hand: 100 },
      { shares_per_hand: 100 },
    ],
    [
      'lots of Hong Kong are one',
      '700.XHKG-M',
      { hq_type_code: 'XHKG-M.ES', shares_per_hand: 100 },
      { shares_per_hand: 1 },
    ],
  ])('%s', (_, key, fields, expected) => {
    const snapshot = read(key, fields)
    // Differences such as 7.1 - 0.05 are not exact in floating point, so top-level numbers are
    // compared loosely. Numbers inside groups are not wrapped and must match exactly.
    expect(snapshot).toMatchObject(
      Object.fromEntries(
        Object.entries(expected).map(([name, value]) => [
          name,
          typeof value === 'number' ? expect.closeTo(value, 6) : value,
        ]),
      ),
    )
  })

  it('leave out what the record does not hold', () => {
    const asked = read('USDCNY.T.FXCFES', { hq_type_code: 'FXCFES.FSRJ', prod_name: '美元人民币' })
    // The list is complete: a price, a change or a `tick_size` added by a correction would fail
    // here.
    expect(Object.keys(asked).sort()).toEqual([
      'display_prod_code',
      'hq_type_code',
      'prod_code',
      'prod_code_all',
      'prod_name',
    ])
  })
})

it('corrects what a later push leaves as it was only once', () => {
  const told = new Map()
  const push = (fields: object) =>
    readPush(told, 'CPR.MMCFES', Object.keys(fields), Object.values(fields))
  push({ hq_type_code: 'MMCFES.CPR', business_data_grp: groups(1, 2) })
  const group = { last_px: 2, business_amount: 1250 }
  // The second push brings no groups, so they come from `told`, which must still hold the raw
  // 12.5. Had the corrected 1250 been stored, it would be multiplied by 100 again.
  expect(push({ last_px: 3 })).toMatchObject({ last_px: 3, business_data_grp: [{}, group] })
})

it.each([null, NO_VALUE])('clears offers and best members that are there no more: %s', (none) => {
  const told = new Map()
  const fields = ['hq_type_code', 'bid_grp', 'rise_grp']
  const push = (text: unknown) => readPush(told, 'A.XSHG', fields, ['XSHG.ESA.M', text, text])
  push('9.9,100,1')
  // For these fields null empties the value. If it were skipped, as a null `tick_size` is, the
  // text of the first push would remain.
  expect(push(none)).toMatchObject({ bid_grp: '', rise_grp: '' })
})

it('reads old market suffixes, and codes with dots', () => {
  expect([handleCode('600000.SS'), handleCode('000001.SZ'), handleCode('USDCNY.T.FXCFES')]).toEqual(
    [
      ['600000', 'XSHG'],
      ['000001', 'XSHE'],
      ['USDCNY.T', 'FXCFES'],
    ],
  )
})

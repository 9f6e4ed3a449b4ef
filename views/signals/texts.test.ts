/*
 * Checks what signal rows show: values with their units, a whole row of a bond, the number of
 * columns and the choice by ticks. A faked market cache and a small map of formats replace loaded
 * data, and `signal` builds the records.
 */
import { expect, test, vi } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import type { AnomalySignalRecord } from '@/contract/signals'
import { bondList } from './bonds/columns'
import { columnsOf, valueText } from './stream/descriptions'
import { allTicks, chosenOf } from './stream/vocabulary'

// Only the bond market has a precision here, so 100.1234 keeps four decimals, while the record of
// another market is shown with two.
vi.mock('@/app_shell/zuf', () => {
  const getMarketSummary = (code: string) =>
    code === 'BONDCFES.FBR' ? { px_precision: 4 } : undefined
  return { zuf: fakeZuf({ api: { fin: { cache: { getMarketSummary } } } }) }
})

const formats = new Map(
  [9, 37, 38, 40, 41, 1001].map((key) => [
    key,
    { anomaly_signal_result_key: key, candle_period: 2, format_suffix: '%' },
  ]),
)

const signal = (type: number, results: Record<number, number | null>): AnomalySignalRecord => ({
  prod_code: 'CN1.T',
  prod_name: '国债',
  hq_type_code: 'BONDCFES.FBR',
  time: 93015,
  last_px: 100.1234,
  anomaly_signal_type: type,
  anomaly_signal_result_grp: Object.entries(results).map(([key, value]) => ({
    anomaly_signal_result_key: Number(key),
    anomaly_signal_result_value: value,
  })),
})

test.each([
  [0, { 0: 12.5 }, '12.5万股'],
  [12, { 12: 300 }, '300万元'],
  [9, { 9: 3.14159 }, '3.14%'],
  [3, { 3: 1 }, '--'],
  [9, {}, '--'],
])('the value of type %i with %j', (type, results, text) => {
  expect(valueText(signal(type, results), formats)).toBe(text)
})

test('a bond’s row', () => {
  const record = signal(39, {
    1001: 2.5,
    37: 1.5,
    38: -0.2,
    39: 3,
    40: 0,
    41: NO_VALUE,
    42: null,
    43: 1,
  })
  const { cellsOf } = bondList(formats)
  expect(
    cellsOf(record)
      .map(({ text, color = '' }) => `${text} ${color}`.trim())
      .join(),
  ).toBe(
    '09:30:15,CN1.T,国债,2.50,100.1234,1.50 increase,-0.20 decrease,3,0.00 flat,-- flat,--,-- flat,-- flat,--',
  )
  expect(cellsOf({ ...record, hq_type_code: 'XSHG.D' })[4]!.text).toBe('100.12')
})

// With 325 as the least width, 650 gives ceil(2) - 1 = 1 and 651 gives ceil(2.003) - 1 = 2; 100 is
// raised from 0 to 1, and 9000 is cut from 27 to 5.
test('columns by the width', () => {
  expect([100, 325, 650, 651, 976, 9000].map(columnsOf(325))).toEqual([1, 1, 1, 2, 3, 5])
})

// Type 16 is in no group, so even all ticks leave it out; 'trend' becomes NaN and 77 is not in the
// catalogue, so neither chooses anything.
test('stored ticks choose from the catalogue, in its order', () => {
  const catalogue = [9, 0, 16].map((type) => ({
    anomaly_signal_type: type,
    anomaly_signal_name: '',
  }))
  const types = (ticks?: (string | number)[]) =>
    chosenOf(catalogue, ticks).map((entry) => entry.anomaly_signal_type)
  expect([types(), types(allTicks('stream')), types(['trend', 77])]).toEqual([
    [9, 0, 16],
    [9, 0],
    [],
  ])
})

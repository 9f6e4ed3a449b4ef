/*
 * Checks the means of closes as the texts that a panel shows, both for the choice of periods and
 * for the way a live quote joins the closes.
 */
import { expect, test } from 'vitest'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { averageLines, averagesOf, withQuote } from './averages'

const closes = [1.55, 1.6, 1.65, 1.7, 1.75].map((close, i) => ({ date: 20261214 + i, close }))
const of = (hq_type_code: string) =>
  averagesOf({ prod_code: 'R', finance_mic: 'MMCFES', hq_type_code })
const texts = (...given: Parameters<typeof averageLines>) =>
  averageLines(...given).map(({ name, cells }) => `${name} ${cells[0]!.text}`)

// The last three closes give (1.65 + 1.7 + 1.75) / 3 = 1.7; five closes are too few for 6 or 12.
test('the loan prime rate has means of months, and none of more values than there are', () => {
  expect(texts(of('CLRQ'), closes)).toEqual([
    '最近3月平均 1.7000',
    '最近6月平均 --',
    '最近12月平均 --',
  ])
})

test.each([
  ['of the last day replaces its close', 20261218, { last_px: 1.8 }, '1.6600'],
  ['of a later day is one more close', 20261221, { last_px: 1.8 }, '1.7000'],
  ['of an earlier day changes nothing', 20261217, { last_px: 1.8 }, '1.6500'],
  ['without a value changes nothing', 20261221, { last_px: NO_VALUE }, '1.6500'],
  ['of 0 changes nothing', 20261221, { last_px: 0 }, '1.6500'],
  ['without its group changes nothing', 20261221, null, '1.6500'],
])('a quote %s', (_, market_date, group, mean) => {
  // The outer last_px of 9 must not reach a mean: the value has to come from the group at index 1.
  const quote = {
    market_date,
    last_px: 9,
    business_data_grp: [null, group],
  } as unknown as SnapshotRecord
  expect(texts(of('CBSA'), withQuote(closes, quote, 1))[0]).toBe(`5日平均 ${mean}`)
})

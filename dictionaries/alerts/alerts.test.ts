/*
 * Vitest cases that pin the rules of price alerts: which category a security falls into, when a
 * threshold is refused, which hint goes with it, and what a stored record and a triggered result
 * say. Most are tables whose rows carry the expected outcome last. Securities come from short
 * texts, conditions from the real condition table by their key, and the quotes `quote`, `bond` and
 * `swap` are shared. Thresholds are tested against what `standingOf` makes of such a quote;
 * records are built first and then worded or revised.
 */
import { expect, it } from 'vitest'
import type { TriggeredAlert } from '@/contract/alerts'
import { NO_VALUE } from '@/contract/security'
import { getreasonOptsList, warningCategoryOf } from './categories'
import { warningConditionTable } from './conditions'
import {
  buildRecord,
  recordText,
  resultPrice,
  resultText,
  resultTime,
  reviseRecord,
  varietyOf,
} from './records'
import { faultWhileTyping, standingOf, thresholdFault, thresholdHint } from './thresholds'

/**
 * The `!` hides a misspelt key: it yields undefined, and the failure shows up only in the function
 * under test.
 */
const conditionOf = (key: string) => warningConditionTable.find(({ value }) => value === key)!

/**
 * Takes "code|market|type"; a part left out becomes an empty string. The name is fixed, which is
 * why the records below expect "600000 浦发银行".
 */
function securityOf(text: string) {
  const [prod_code = '', finance_mic = '', hq_type_code = ''] = text.split('|')
  return { prod_code, finance_mic, hq_type_code, prod_name: '浦发银行' }
}

// The last row fits no category and must give undefined rather than a default.
it.each([
  ['113001|XSHG|D.CCF', 'convertibles'],
  ['204001|XSHG|D.REPO', 'convertibles'],
  ['000001|XSHG|MRI', 'indices'],
  ['CU888|XSGE|FC.METAL', 'futures'],
  ['USDCNY.T|FXCFES|FSRH', 'currencies'],
  ['USDCNH.ZIVE|RDNQ|FSQ', 'currencies'],
  ['019547|XSHG|D.GB', 'bonds'],
  ['CN200001.T|BONDCFES|FBR', 'bonds'],
  ['600000|XSHG|ESA.M', 'stocks'],
  ['510300|XSHG|EM.ETF', 'funds'],
  ['N225|GL-N225|N225', undefined],
])('%s belongs to the %s', (text, category) => {
  expect(warningCategoryOf(securityOf(text))).toBe(category)
})

// From -700 to -690 is 10 / 700 = 1.43 %. Dividing by the signed base would turn the rise into a
// fall.
it('counts a rise as one also from a price below 0', () => {
  const business_data_grp = [null, { last_px: -690, business_final_px: -700 }]
  expect(standingOf({ business_data_grp }).rate).toBeCloseTo(1.43, 2)
})

it('offers the conditions of shares where a kind of security has none', () => {
  const [known, unknown] = ['600000|XSHG|ESA.M', 'N225|GL-N225|N225'].map((text) =>
    getreasonOptsList(securityOf(text)),
  )
  expect(unknown).toEqual(known)
})

/**
 * 9.6 after a close of 10 is a fall of 4 %, and the other members agree with that. `amplitude`
 * holds NO_VALUE to show that a missing figure raises no fault.
 */
const quote = {
  last_px: 9.6,
  preclose_px: 10,
  px_change: -0.4,
  px_change_rate: -4,
  min5_chgpct: 0.5,
  turnover_ratio: 2,
  market_value: 100.04e8,
  ttm_pe_rate: -3,
  amplitude: NO_VALUE,
}
/**
 * The price of 101 and the yield of 1.9 differ on purpose: buy and sell conditions look at the
 * former, yield and change conditions at the latter, with 2 as the base.
 */
const bond = {
  last_px: 101,
  mature_rate: 1.9,
  business_data_grp: [null, { last_px: 1.9, business_final_px: 2 }],
}
const swap = { business_data_grp: [null, { last_px: -40, business_final_px: -40 }] }

// "equality" also covers a condition that already holds: a fall of 3 % is refused because the
// quote is down 4 %, while 5 % is still ahead. The market value of 100.04 亿 counts as having
// reached 100.
it.each([
  ['px_up', '9.6', 'equality'],
  ['px_up', '9.61', undefined],
  ['px_up', '-1', 'invalid'],
  ['px_up', '', 'isNull'],
  ['px_down', '9.6', 'equality'],
  ['px_up_rate_day', '1', undefined],
  ['px_down_rate_day', '3', 'equality'],
  ['px_down_rate_day', '5', undefined],
  ['px_up_rate_5', '0.5', 'equality'],
  ['px_down_rate_5', '0.1', undefined],
  ['turnover_ratio', '1.9', 'invalid'],
  ['turnover_ratio', '2', 'equality'],
  ['market_value_down', '100', 'equality'],
  ['ttm_pe_rate_up', '-3', undefined],
  ['ttm_pe_rate_up', '-4', 'equality'],
  ['ttm_pe_rate_up', '0', 'invalid'],
  ['rise_count_up', '-5', 'equality'],
  ['amplitude', '1', undefined],
  ['YTM_up_down', '1', undefined],
  ['transaction_price_up', '', 'isNull'],
  ['up_px', '', undefined],
])('%s with "%s": %s', (key, text, fault) => {
  expect(thresholdFault(conditionOf(key), text, standingOf(quote))).toBe(fault)
})

it('says nothing of an empty field while the user types', () => {
  expect(faultWhileTyping(conditionOf('px_up'), '', standingOf(quote))).toBeUndefined()
})

// The yield went from 2 to 1.9, a fall of 5 %, so a threshold of 4 % is already met.
it.each([
  ['YTM_up_down', '1.8', undefined],
  ['YTM_up_down', '1.9', 'equality'],
  ['buy_price_down', '100', undefined],
  ['buy_price_up', '100', 'equality'],
  ['px_down_rate_day', '4', 'equality'],
])('an interbank bond, %s with %s: %s', (key, text, fault) => {
  expect(thresholdFault(conditionOf(key), text, standingOf(bond))).toBe(fault)
})

// Price thresholds are turned into a change and change thresholds into a price: 10.5 against 10
// gives 5 %, and 5 % gives 10.500. The wording follows the sign of the change, not the condition,
// so 10.1 under px_down reads as a rise. A change that rounds to zero carries no minus sign. For
// the swap, 5 % is taken of the size of -40, which gives -38 and -42.
it.each([
  ['px_up', '10.5', quote, '涨幅为5.00%'],
  ['px_down', '9', quote, '跌幅为-10.00%'],
  ['px_down', '9.9999', { ...quote, last_px: 10.4 }, '跌幅为0.00%'],
  ['px_down', '10.1', { ...quote, last_px: 10.4 }, '涨幅为1.00%'],
  ['px_up_rate_day', '5', quote, '股价大于10.500'],
  ['px_down_rate_day', '5', quote, '股价小于9.500'],
  ['px_down_rate_day', '3', quote, undefined],
  ['px_up', '10.5', undefined, undefined],
  ['px_up', '2.1', bond, '涨幅为5.00%'],
  ['px_up_rate_day', '5', swap, '股价大于-38.000'],
  ['px_down_rate_day', '5', swap, '股价小于-42.000'],
])('the hint of %s with %s', (key, text, fields, hint) => {
  expect(thresholdHint(conditionOf(key), text, standingOf(fields), 3)).toBe(hint)
})

// With a settlement of 9 the price is 9 × 0.95 = 8.55; with NO_VALUE the previous close of 10
// takes over and gives 9.50.
it('counts the changes of a future from its settlement, once there is one', () => {
  const condition = conditionOf('px_down_rate_day')
  const hintOf = (prev_settlement: number) =>
    thresholdHint(condition, '5', standingOf({ ...quote, prev_settlement }, true), 2)
  expect([hintOf(9), hintOf(NO_VALUE)]).toEqual(['股价小于8.55', '股价小于9.50'])
})

/**
 * The notices stand in reverse order on purpose: `warning_type` keeps it, while the text names the
 * pop-up first.
 */
const terms = { notices: [2, 1], end_time: '2027-01-26' }
const recordOf = (key: string, threshold: string) =>
  buildRecord(securityOf('600000|XSHG|ESA.M'), conditionOf(key), threshold, terms)

// The target is the threshold times the condition's scale, negative for a fall, though the text
// shows it without the sign. 1.1 × -100 is not exactly -110 in floating point, so the exact match
// needs rounding. A plain "12.50" keeps its typed form, "1e3" becomes 1000, and a condition
// without input stores 0. The record's `hq_type_code` carries the market, not the security's type.
it.each([
  ['px_up_rate_day', '5', 500, '5', '日涨幅超5%'],
  ['px_down_rate_day', '3', -300, -3, '日跌幅超3%'],
  ['rise_count_down', '1.1', -110, -1.1, '当日下跌≥1.1BP'],
  ['px_up', '12.50', 125_000, '12.50', '价格上涨到12.50元'],
  ['px_up', '1e3', 10_000_000, 1000, '价格上涨到1000元'],
  ['price_up_average', '20', 200_000, 20, '价格突破20日均线'],
  ['market_value_up', '100', 1_000_000, '100', '总市值涨至100亿'],
  ['up_px', '', 0, 0, '触达涨停价'],
])('the record of %s with "%s"', (key, threshold, alert_target_value, warning_value, text) => {
  const record = recordOf(key, threshold)
  expect(record).toMatchObject({
    alert_target_value,
    warning_value,
    hq_type_code: 'XSHG',
    stock_key: '600000 浦发银行',
    warning_type: [2, 1],
    warning_type_text: '弹窗+警报',
  })
  expect(recordText(record)).toBe(text)
})

it.each([
  ['600000', 'XSHG', '浦发银行', '600000 浦发银行'],
  ['USDCNY.T', 'FXCFES', '美元对人民币', 'USDCNY 美元对人民币'],
  ['USDCNH.ZIVE', 'RDNQ', '美元离岸人民币即期报价', 'USDCNH 美元离岸人民币'],
])('lists %s.%s without what the screens leave out', (prod_code, finance_mic, prod_name, text) => {
  expect(varietyOf({ prod_code, finance_mic, prod_name, hq_type_code: finance_mic })).toBe(text)
})

// The typed 4 replaces the 3 % and gives -400, but the 60 days stay as they were. Notices and end
// time are taken over in both cases, and `warning_content` is dropped.
it.each([
  ['px_down_rate_day', '3', -400, -4],
  ['price_new_down', '60', 600_000, 60],
])('a change rescales only a typed threshold: %s', (key, before, target, shown) => {
  const alert = { ...recordOf(key, before), id: '7', isUpdate: false, warning_content: '' }
  const revised = reviseRecord(alert, '4', { notices: [2], end_time: '2027-01-02' })
  expect(revised).toMatchObject({
    id: '7',
    alert_target_value: target,
    warning_value: shown,
    warning_type_text: '警报',
    end_time: '2027-01-02',
  })
  expect(revised).not.toHaveProperty('warning_content')
})

it.each([
  ['px_up', 12.5, '价格上涨到12.50元'],
  ['px_down', 7.2953, '价格下跌到7.2953元'],
  ['px_up_rate_day', 0.07, '日涨幅超7.00%'],
])('the result of %s at %d names the figure that the user gave', (key, alert_value, text) => {
  const { type, alert_expression } = conditionOf(key)
  const result = { field_name: String(type), alert_expression, alert_value, last_px: 7.2953 }
  expect(resultText(result as TriggeredAlert)).toBe(text)
})

// Given decimals pad the price, but never to fewer than two; without them the price keeps its own.
it.each([
  [7.3, 4, '7.3000'],
  [7.2967, undefined, '7.2967'],
  [3512, 0, '3512.00'],
  [NO_VALUE, 4, '--'],
])('the price %d of a security with %s decimals is written as %s', (last_px, decimals, text) => {
  expect(resultPrice({ last_px } as TriggeredAlert, decimals)).toBe(text)
})

// The time is HHMMSS plus milliseconds as a number, so the leading zero of 09 is lost and must be
// put back. Measure 22 is sent with expression 3 but answered with 0 or 1, hence no condition
// matches here.
it('writes the time of a result, and no text for a condition that nobody knows', () => {
  const result = {
    date: 20261225,
    data_timestamp: 93_005_123,
    field_name: '22',
    alert_expression: 3,
  }
  expect(resultTime(result as TriggeredAlert)).toBe('2026-12-25 09:30:05')
  expect(resultText(result as TriggeredAlert)).toBe('')
})

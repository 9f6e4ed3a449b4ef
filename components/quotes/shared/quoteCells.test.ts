/*
 * Checks how one value of a row is written and coloured. Each case goes the way of a real cell:
 * `toLiveRow` makes the row, `cellRules` derives its rules, `cellText` writes the value, and
 * `cellColor` judges the written text. The decimals of markets come from a small table behind a
 * mocked `zuf`.
 */
import { expect, it, vi } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { toLiveRow } from './quoteWriter'

/**
 * Codes that are not listed have no summary, so `cellRules` falls back to 2 decimals: 9.5 becomes
 * "9.50". Currency markets go by `tick_size` instead, and open-end funds by a fixed 4.
 */
const decimals: Partial<Record<string, number>> = {
  'XSGE.FC.METAL': 0,
  'MMCFES.CBR': 4,
  'XSHO.O.ETF': 4,
}
// Vitest hoists this call above the imports, so the factory must not read constants of the file
// while it runs. `decimals` is read only later, when a summary is asked for.
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: {
      fin: {
        cache: {
          // Tests for the key, not the value, since 0 decimals is a valid entry. The scale of
          // 10,000 gives money-market rows a lot of 1.
          getMarketSummary: (code: string) =>
            code in decimals ? { px_precision: decimals[code], px_scale: 10_000 } : undefined,
        },
      },
    },
  }),
}))
const { cellColor, cellRules, cellText } = await import('./quoteCells')

/** The text and the colour of a field in a row of a market code. */
function cell(marketCode: string, field: string, values: object) {
  // "XSHG.ESA.M" becomes the market "XSHG" and the type "ESA.M". A code without a dot, such as
  // "OF", leaves the type empty.
  const [finance_mic = '', ...type] = marketCode.split('.')
  const row = toLiveRow({ prod_code: 'X', finance_mic, hq_type_code: type.join('.'), ...values })
  const rules = cellRules(row)
  const text = cellText(field, row[field], rules)
  // The colour is taken from the text, not from the raw value: 9.501 against 9.5 is flat because
  // both are written "9.50".
  return [text, cellColor(field, text, row, rules)]
}

const SHARE = 'XSHG.ESA.M'
const FUTURE = 'XSGE.FC.METAL'

// Each case holds its name, the arguments of `cell`, then the expected text and colour. For the
// lots, 1,234,500 shares at 100 per hand are 12,345 hands, written "1.23万". The futures differ in
// their settlement alone: with one of 71000 the price is flat, without it the close of 70000
// counts and the price has risen.
it.each<[string, [string, string, object], (string | undefined)[]]>([
  ['a price', [SHARE, 'last_px', { last_px: 9.5, preclose_px: 9.4 }], ['9.50', 'increase']],
  ['what reads alike', [SHARE, 'last_px', { last_px: 9.501, preclose_px: 9.5 }], ['9.50', 'flat']],
  ['a price of 0', [SHARE, 'last_px', { last_px: 0 }], ['--', undefined]],
  ['no value', [SHARE, 'turnover_ratio', { turnover_ratio: NO_VALUE }], ['--', undefined]],
  [
    'a rate, without the sign of its caption',
    [SHARE, 'px_change_rate', { px_change_rate: -1.239 }],
    ['-1.24', 'decrease'],
  ],
  [
    'shares in lots',
    [SHARE, 'business_amount', { business_amount: 1_234_500, shares_per_hand: 100 }],
    ['1.23万', 'number'],
  ],
  [
    'a suspended share',
    [SHARE, 'last_px', { last_px: 9, trade_status: 'SUSP' }],
    ['--', undefined],
  ],
  ['what is out of date', [SHARE, 'last_px', { last_px: 9, is_outdated: true }], ['--', undefined]],
  [
    'the name of a suspended share',
    [SHARE, 'prod_name', { prod_name: '浦发银行', trade_status: 'SUSP' }],
    ['浦发银行', undefined],
  ],
  [
    'Shanghai before the opening',
    [SHARE, 'last_px', { last_px: 9, trade_status: 'PRETR' }],
    ['--', undefined],
  ],
  [
    'New York before the opening',
    ['XNYS.ES', 'last_px', { last_px: 9, preclose_px: 9, trade_status: 'PRETR' }],
    ['9.00', 'flat'],
  ],
  [
    'early trades of a halted share',
    ['XNYS.ES', 'prev_last_px', { prev_last_px: 9, prev_preclose_px: 8, trade_status: 'START' }],
    ['9.00', 'increase'],
  ],
  ['a loss', [SHARE, 'ttm_pe_rate', { ttm_pe_rate: -3 }], ['亏损', undefined]],
  ['debts', [SHARE, 'dyn_pb_rate', { dyn_pb_rate: -0.2 }], ['负资产', undefined]],
  ['a date', [SHARE, 'market_date', { market_date: 20240105 }], ['2024-01-05', undefined]],
  ['no date', [SHARE, 'market_date', { market_date: 0 }], ['--', undefined]],
  [
    'a date as the vendor writes it',
    ['XSHO.O.ETF', 'end_trade_date', { end_trade_date: '2027-01-22' }],
    ['2027-01-22', undefined],
  ],
  [
    'days, without the decimals of prices',
    ['XSHO.O.ETF', 'remain_days', { remain_days: 28 }],
    ['28', undefined],
  ],
  [
    'a part of a small price',
    ['XSHO.O.ETF', 'time_value', { time_value: 0.005 }],
    ['0.0050', undefined],
  ],
  ['a time', [SHARE, 'data_timestamp', { data_timestamp: 93005123 }], ['09:30', undefined]],
  ['no time before a deal', [SHARE, 'data_timestamp', { data_timestamp: 0 }], ['--', undefined]],
  [
    'a future against its settlement',
    [FUTURE, 'last_px', { last_px: 71000, prev_settlement: 71000, preclose_px: 70000 }],
    ['71000', 'flat'],
  ],
  [
    'a future without a settlement',
    [FUTURE, 'last_px', { last_px: 71000, preclose_px: 70000 }],
    ['71000', 'increase'],
  ],
  [
    'a currency by its own decimals',
    ['FXCFES.FSRJ', 'last_px', { last_px: 7.1, preclose_px: 7.2, tick_size: 4 }],
    ['7.1000', 'decrease'],
  ],
  [
    'an option of Shanghai',
    ['XSHO.O.ETF', 'last_px', { last_px: 0.0702, prev_settlement: 0.0701 }],
    ['0.0702', 'increase'],
  ],
  [
    'a fund by the change of its one price',
    ['OF', 'last_px', { last_px: 1.2, px_change_rate: -0.5 }],
    ['1.2000', 'decrease'],
  ],
  ['a rate before the first deal', ['MMCFES.CBR', 'last_px', { last_px: 1.9 }], ['--', undefined]],
  [
    'a rate after it',
    ['MMCFES.CBR', 'last_px', { last_px: 1.9, preclose_px: 1.8, data_timestamp: 1 }],
    ['1.9000', 'increase'],
  ],
])('%s', (_, [marketCode, field, values], expected) => {
  expect(cell(marketCode, field, values)).toEqual(expected)
})

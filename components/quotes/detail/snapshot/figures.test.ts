/*
 * Checks the text and colour that snapshotFigures gives for single fields, found by their
 * displayed name. Most cases are rows of one table, each with a market code, the record's fields,
 * the companions and the expected pair. The real derivations and formats run; only the global
 * `zuf`, with the price precision it serves, is replaced.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { NO_VALUE, type SnapshotRecord, type StockCodeKey } from '@/contract/security'
import type { Companions } from './companions'

const decimals: Record<string, number> = { 'XSHG.EM.ETF': 3, 'XSHE.EM.ETF': 3 }
const cache = { getMarketSummary: (code: string) => ({ px_precision: decimals[code] ?? 2 }) }
vi.stubGlobal('zuf', fakeZuf({ api: { fin: { cache } } }))

/**
 * Only the type is imported here. The module itself is loaded in beforeAll, after `zuf` is
 * stubbed, because a static import would be evaluated before any statement of this file.
 */
let snapshotFigures: typeof import('./figures').snapshotFigures
beforeAll(async () => ({ snapshotFigures } = await import('./figures')))

/**
 * Only the first dot divides: XSHG.ESA.M becomes the market XSHG and the type ESA.M.
 */
const security = (marketCode: string, prod_code = '600000'): StockCodeKey => {
  const [finance_mic = '', ...type] = marketCode.split('.')
  return { prod_code, finance_mic, hq_type_code: type.join('.') }
}
/**
 * By default the security is trading and was quoted at 10:15:03, since a timestamp of 0 would
 * blank most fields. The row's fields come last and may override this.
 */
const record = (marketCode: string, fields: Partial<SnapshotRecord>) =>
  ({
    hq_type_code: marketCode,
    trade_status: 'TRADE',
    data_timestamp: 101503000,
    ...fields,
  }) as SnapshotRecord

/** What stands beside a name. */
function shown(
  name: string,
  marketCode: string,
  fields: Partial<SnapshotRecord>,
  companions: Companions = {},
) {
  // A name that the security has no field for gives undefined, which is different from a field
  // shown as "--".
  const sources = { record: record(marketCode, fields), companions }
  const found = snapshotFigures(security(marketCode), sources).find((each) => each.name === name)
  return found && [found.text, found.color]
}

const A = 'XSHG.ESA.M'
/**
 * The nulls keep the bid at index 2 and the offer at index 3, where the spread looks for them.
 */
const sides = (bid: number, offer: number, tick_size = 4) => ({
  best: record('', {
    tick_size,
    business_data_grp: [null, null, { last_px: bid }, { last_px: offer }],
  }),
})

// Volumes are shown in hands: 12,345,600 shares at 100 a hand are 123,456, written 12.35万, while
// 123,456 shares round to 1235. The last row sends an iopv of 9 to prove that a LOF ignores it and
// takes debt_fund_value.
test.each<[string, string, Partial<SnapshotRecord>, Companions, unknown[]]>([
  ['最新', A, { last_px: 10.5, preclose_px: 10 }, {}, ['10.50', 'increase']],
  ['最新', A, { last_px: 10.5, trade_status: 'START' }, {}, ['--', undefined]],
  ['涨停', A, { up_px: 11, trade_status: 'START' }, {}, ['11.00', 'increase']],
  [
    '最新',
    'XNAS.ES',
    { last_px: 10, preclose_px: 9, trade_status: 'PRETR' },
    {},
    ['10.00', 'increase'],
  ],
  ['总量', A, { business_amount: 12_345_600, shares_per_hand: 100 }, {}, ['12.35万', 'number']],
  ['总量', A, { business_amount: 123_456, shares_per_hand: 100 }, {}, ['1235', 'number']],
  ['TTM市盈', A, { ttm_pe_rate: -3.2 }, {}, ['亏损', undefined]],
  ['市净率', A, { dyn_pb_rate: -0.5 }, {}, ['负资产', undefined]],
  ['最新', A, { last_px: 10, data_timestamp: 0 }, {}, ['--', undefined]],

  [
    '平盘',
    'XSHG.MRI',
    { member_count: 3000, rise_count: 1200, fall_count: 1500 },
    {},
    ['300', undefined],
  ],
  ['平盘', 'XSHG.MRI', { rise_count: 1200, fall_count: 1500 }, {}, ['--', undefined]],

  ['点差', 'FXCFES.FSRH', { tick_size: 4 }, sides(7.123, 7.1245), ['15', undefined]],
  ['点差', 'FXCFES.FWRX', { tick_size: 2 }, sides(20.5, 21, 2), ['0.5', undefined]],
  ['点差', 'FXCFES.FSRH', { tick_size: 4 }, {}, ['--', undefined]],
  ['16:30收盘', 'FXCFES.FSRH', { special_close_px: 0 }, {}, ['--', undefined]],
  [
    '涨跌PIP',
    'FXCFES.FSRH',
    { last_px: 7.1025, business_final_px: 7.1, tick_size: 4 },
    {},
    ['25', 'increase'],
  ],
  [
    '涨跌',
    'FXCFES.FWRX',
    { last_px: 20.5, business_final_px: 21, tick_size: 2 },
    {},
    ['-0.50', 'decrease'],
  ],
  ['涨跌PIP', 'FXCFES.FSRH', { last_px: NO_VALUE, business_final_px: 7.1 }, {}, ['--', undefined]],

  [
    '涨跌BP',
    'MMCFES.CPR',
    { business_data_grp: [null, { last_px: 2.15, business_final_px: 2.1 }, { last_px: 2.12 }] },
    {},
    ['5BP', 'increase'],
  ],
  ['净值', 'XSHE.EM.ETF', { iopv: 301.5, preclose_px: 3 }, {}, ['3.015', 'increase']],
  ['溢价率', 'XSHG.EM.ETF', { iopv: 2, last_px: 2.1 }, {}, ['5.00%', 'increase']],
  [
    '净值',
    'XSHG.EM.LOF',
    { iopv: 9, debt_fund_value: 1.5, preclose_px: 1.5 },
    {},
    ['1.50', 'flat'],
  ],
])('%s of %s %o', (name, marketCode, fields, companions, expected) => {
  expect(shown(name, marketCode, fields, companions)).toEqual(expected)
})

test('an exchange bond whose quote marks it as convertible gets the fields of one', () => {
  // The marker lies beyond 32 bits, where JavaScript's plain bitwise operators would see 0, so the
  // row also guards the way the flag is read.
  expect(shown('均价', 'XSHG.D.CBF', {})).toBeUndefined()
  expect(shown('均价', 'XSHG.D.CBF', { special_marker: 2 ** 46 })).toBeDefined()
})

test('before the first quote every field is there, and empty', () => {
  // Without a record the fields still come from the security alone. The set collapses equal texts,
  // so a single "--" in it proves that all 20 are empty.
  const figures = snapshotFigures(security(A), { companions: {} })
  expect(figures).toHaveLength(20)
  expect(new Set(figures.map(({ text }) => text))).toEqual(new Set(['--']))
})

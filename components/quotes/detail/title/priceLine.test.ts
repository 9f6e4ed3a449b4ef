/*
 * Checks the texts of the price line for shares, currencies and interest rates, and the cases in
 * which there is no line at all. Each case lays its fields over a common quote, splits the market
 * code into a security, and compares the last price, the change and, where there is one, the rate.
 * The global zuf has to be in place before the module under test is loaded, hence the late import.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'

const cache = { getMarketSummary: () => ({ px_precision: 2 }) }
vi.stubGlobal('zuf', fakeZuf({ api: { fin: { cache } } }))

let priceLine: typeof import('./priceLine').priceLine
beforeAll(async () => ({ priceLine } = await import('./priceLine')))

/**
 * Shibor and repos take their figures from entry 1 of the groups, so entry 0 is left empty.
 */
const group = (fields: object) => ({ business_data_grp: [null, fields] })

// The first currency shows that its change is worked out anew: 7.1235 - 7.1000 gives 0.0235, not
// the 0.0234 that the quote carries.
test.each<[string, string, Partial<SnapshotRecord>, string[] | undefined]>([
  ['a share', 'XSHG.ESA.M', { px_change: 0.5, px_change_rate: 5 }, ['10.50', '0.50', '+5.00%']],
  [
    'a falling one',
    'XSHG.ESA.M',
    { px_change: -1, px_change_rate: -9 },
    ['10.50', '-1.00', '-9.00%'],
  ],
  ['no rate', 'XSHG.ESA.M', { px_change: 0.5 }, ['10.50', '0.50', '--']],
  ['before the opening', 'XSHG.ESA.M', { trade_status: 'PRETR' }, undefined],
  ['no quote today', 'XSHG.ESA.M', { data_timestamp: 0 }, undefined],
  ['a US share before the opening', 'XNAS.ES', { trade_status: 'PRETR' }, ['10.50', '--', '--']],
  [
    'a currency',
    'FXCFES.FSRH',
    {
      last_px: 7.12346,
      business_final_px: 7.10004,
      tick_size: 4,
      px_change: 0.0234,
      px_change_rate: 0.33,
    },
    ['7.1235', '0.0235', '+0.33%'],
  ],
  [
    'a currency without a deal before',
    'FXCFES.FSRH',
    { last_px: 7.1, tick_size: 4, business_final_px: 0, px_change: 7.1, px_change_rate: 0 },
    ['7.1000', '--', '--'],
  ],
  [
    'Shibor, which changes by points',
    'MMCFES.CBSA',
    group({ last_px: 1.5, px_change: 0.5, business_final_px: 1 }),
    ['1.50', '0.5BP'],
  ],
  [
    'a repo',
    'MMCFES.CPR',
    group({ last_px: 1.5, px_change: -0.0312, business_final_px: 1.53 }),
    ['1.50', '-3.12BP'],
  ],
  [
    'a rate without a deal',
    'MMCFES.CBSA',
    group({ last_px: NO_VALUE, px_change: 0.5, business_final_px: 1 }),
    ['--', '--'],
  ],
])('%s', (_, marketCode, fields, expected) => {
  // Only the first part is the market: XSHG.ESA.M becomes XSHG and ESA.M, while the quote keeps
  // the whole code.
  const [finance_mic = '', ...type] = marketCode.split('.')
  const security = { prod_code: '1', finance_mic, hq_type_code: type.join('.') }
  const quote = {
    hq_type_code: marketCode,
    trade_status: 'TRADE',
    data_timestamp: 101503000,
    last_px: 10.5,
    preclose_px: 10,
    ...fields,
  } as SnapshotRecord
  const line = priceLine(security, quote)
  // A line without a rate yields two texts instead of three, and a missing line stays undefined.
  expect(line && [line.last, line.change, line.rate].flatMap((each) => each?.text ?? [])).toEqual(
    expected,
  )
})

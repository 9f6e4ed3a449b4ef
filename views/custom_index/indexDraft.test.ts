/*
 * Checks which securities count as constituents, how a cap in per cent becomes a stored fraction,
 * and which sign and colour a figure gets. The product lookup is replaced with a small table of
 * type codes, so the filter runs without a service.
 */
import { expect, test, vi } from 'vitest'
import { constituentsOf, leastCap, recordOf } from './indexDraft'
import { figureOf } from './indexFigures'

vi.mock('@/app_shell/zuf', () => {
  const types: Record<string, string> = {
    '600000.XSHG': 'ESA.M',
    '300750.XSHE': 'ESA.GEM',
    '920001.NEEQ': 'LXJJ',
    '000001.XSHG': 'MRI',
    '510300.XSHG': 'EM.ETF',
    '00700.XHKG-M': 'ES',
  }
  // A key that is not in the table yields undefined. 600999.XSHG is such a key: it keeps its empty
  // type code and drops out, although it looks like a Shanghai share.
  const getProdDetail = async (key: string) => types[key] && { hq_type_code: types[key] }
  return { zuf: fakeZuf({ api: { fin: { cache: { getProdDetail } } } }) }
})

test('only shares of Shanghai, Shenzhen and Beijing count', async () => {
  const shares = ['600000.XSHG', '300750.XSHE', '920001.NEEQ']
  const group = [...shares, '000001.XSHG', '510300.XSHG', '00700.XHKG-M', '600999.XSHG'].map(
    (key) => {
      const [prod_code = '', finance_mic = ''] = key.split('.')
      return { prod_code, finance_mic, hq_type_code: '' }
    },
  )
  expect(await constituentsOf(group)).toEqual(shares)
})

// For three constituents the least cap is 33.33 per cent, stored as 0.3333.
test.each([
  [undefined, 0],
  [leastCap(3), 0.3333],
  [2.5, 0.025],
  [0.4, 0.004],
])('a cap of %s per cent is stored as %s', (cap, stored) => {
  const draft = { name: '', baseDate: '2026-12-01', basePoint: 100, method: 2, cap }
  expect(recordOf(draft, [], '7')).toMatchObject({
    calc_weight_high: stored,
    calc_base_date: '20261201',
    base_point: 100,
  })
})

test.each([
  ['px_change', -12.3, '-12.30', 'decrease'],
  ['px_change', 12.3, '+12.30', 'increase'],
  ['px_change_rate', 1.2, '+1.20%', 'increase'],
  ['open_px', 999, '999.00', 'decrease'],
  ['last_px', undefined, '--', undefined],
] as const)('%s of %s', (field, value, text, color) => {
  // Prices are coloured against the previous close of 1000, so 999 is a decrease, while changes
  // are coloured by their own sign.
  expect(figureOf(field, { [field]: value, px_precision: 2, preclose_px: 1000 })).toEqual({
    text,
    color,
  })
})

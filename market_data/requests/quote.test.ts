/*
 * Checks how quote members clean up replies. Each case names a flaw, the member to ask, the raw
 * data and what has to come out.
 */
import { expect, it, vi } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { quote } from './quote'

const hqDataGet = vi.hoisted(() => vi.fn())
vi.mock('../http/client', () => ({ hqDataGet }))
// getExrights subscribes to this channel on its first call.
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ channel: { subscribe: () => '' } }) }))

it.each([
  [
    'an option has no vega',
    quote.getOptionPricing,
    { vega: NO_VALUE, delta: '0.5' },
    { delta: 0.5 },
  ],
  [
    'the figures of a signal are texts',
    quote.getShortLineList,
    { anomaly_signal_grp: [{ prod_code: '600519', time: '93005', last_px: null }] },
    { anomaly_signal_grp: [{ prod_code: '600519', time: 93005, last_px: null }] },
  ],
  ['a share never lost a right', quote.getExrights, {}, { exrights: {} }],
  [
    'a recorded day has texts',
    quote.getHistorySnapshotData,
    { fields: ['trade_status', 'last_px', 'open_px'], A: ['TRADE', '3015', null] },
    { fields: ['trade_status', 'last_px', 'open_px'], A: ['TRADE', 3015, NO_VALUE] },
  ],
])('reads an answer where %s', async (_, ask, data, read) => {
  // toEqual overlooks properties that are undefined, so `vega` may stay as a key without a value.
  hqDataGet.mockResolvedValue({ data })
  expect(await ask({})).toEqual({ data: read })
})

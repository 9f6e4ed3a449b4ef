/*
 * Checks both sides of 14:57, from which a quote still marked TRADE is read as OCALL, for shares
 * and their indices alone.
 */
import { expect, test } from 'vitest'
import { samples } from '../samples'
import { tradeStatusOf } from './tradeStatus'

// Timestamps are HHMMSS and milliseconds: 145_659_000 is 14:56:59.
test.each([
  ['a share that is dealt', samples.share, 'TRADE', 145_659_000, 'TRADE'],
  ['a share before its close', samples.share, 'TRADE', 145_700_000, 'OCALL'],
  ['its index, too', samples.index, 'TRADE', 145_700_000, 'OCALL'],
  ['a share after its close', samples.share, 'ENDTR', 150_000_000, 'ENDTR'],
  ['a future, which has no such auction', samples.copper, 'TRADE', 145_700_000, 'TRADE'],
])('the state of %s', (_, security, trade_status, data_timestamp, state) => {
  expect(tradeStatusOf(security, { trade_status, data_timestamp })).toBe(state)
})

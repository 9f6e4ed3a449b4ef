/*
 * Checks the text at its edges: no number, no end, rounding up (59.6 becomes 60) and each carry.
 */
import { expect, it } from 'vitest'
import { remainingTime } from './remainingTime'

it.each([
  [NaN, '0s'],
  [Infinity, '--'],
  [45, '45秒'],
  [59.6, '1分0秒'],
  [75, '1分15秒'],
  [3600, '1小时0分0秒'],
  [90061, '1天1小时1分1秒'],
  [100 * 86_400, '100天0小时0分0秒'],
])('%d seconds: %s', (seconds, text) => expect(remainingTime(seconds)).toBe(text))

import { expect, it } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { forwardOf, type BidAndOffer } from './forwards'

type Quotes = Record<string, [bid?: number, offer?: number]>

const sides = ([bid, offer]: Quotes[string] = []): BidAndOffer => ({ bid, offer })

function written(term: string, quotes: Quotes, decimals = 4) {
  const spot = { ...sides(quotes.spot), decimals }
  const { bid, offer } = forwardOf(term, spot, (one) => quotes[one] && sides(quotes[one]))
  return [bid, offer].map((price) => price?.toFixed(4) ?? '--').join(' ')
}

const onshore: Quotes = { spot: [7.1, 7.1004], '1M': [-120, -116], ON: [-3, -2], TN: [-4, -3] }
const offshore: Quotes = { spot: [7.1, 7.101], '1M': [-150, -140], ON: [-3, -2], TN: [-2, -1] }

it.each([
  ['1M', onshore, '7.0880 7.0888'],
  ['ON', onshore, '7.1005 7.1011'],
  ['TN', onshore, '7.1003 7.1008'],
  ['1M', offshore, '7.0850 7.0870'],
  ['ON', offshore, '7.1003 7.1015'],
  ['TN', offshore, '7.1001 7.1012'],
  ['SPOT', offshore, '7.1000 7.1010'],
])('makes the forward of %s', (term, quotes, expected) => {
  expect(written(term, quotes)).toBe(expected)
})

it.each<[string, Quotes, string]>([
  ['1M', { spot: [NO_VALUE, 7.1004] }, '-- 7.0888'],
  ['1M', { spot: [7.1, 0] }, '7.0880 --'],
  ['1M', { '1M': [0, -116] }, '-- 7.0888'],
  ['1M', { '1M': [-120, NO_VALUE] }, '7.0880 --'],
  ['3M', {}, '-- --'],
  ['TN', { TN: [0, -3] }, '7.1003 --'],
  ['TN', { TN: [-4, NO_VALUE] }, '-- 7.1008'],
  ['ON', { ON: [0, 0] }, '7.1003 7.1008'],
  ['ON', { ON: [NO_VALUE, -2] }, '7.1005 --'],
  ['ON', { TN: [-4, NO_VALUE] }, '-- 7.1011'],
  ['ON', { TN: [] }, '-- --'],
])('leaves out the side of %s that lacks an input: %j', (term, changes, expected) => {
  expect(written(term, { ...onshore, ...changes })).toBe(expected)
})

it.each([
  [5, '7.0880 7.0888'],
  [2, '5.9000 5.9404'],
  [0, '-- --'],
])('counts the points of a spot with %i decimals', (decimals, expected) => {
  expect(written('1M', onshore, decimals)).toBe(expected)
})

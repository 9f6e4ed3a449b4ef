/*
 * Checks that bond curves and indices agree with each other in one stopped market. All tests share
 * it, and the jump that one of them adds to the curve stays for those that follow.
 */
import { expect, it } from 'vitest'
import { bondIndex } from '@/dictionaries/codes/indices'
import { stoppedMarket } from '../../../../testing/market'
import { keyOf } from '../../../security'

const at = stoppedMarket({ date: 20261223 })
const { universe, models } = at.market
const pricesOf = (key: string, ...groups: number[]) =>
  groups.map((group) => at.read<{ last_px: number }[]>(key, 'business_data_grp')[group]!.last_px)
/** The members of each block of a list. */
const blocksOf = (list: string) =>
  universe.ofBlock(list)!.map((row) => universe.ofBlock(keyOf(row))!.map(keyOf))

it.each([
  ['XBBD.BOND.RC', 9],
  ['XBBD.BOND.SPRC', 4],
])('every tenor of %s has its mean between bid and offer', (list, count) => {
  const curves = blocksOf(list)
  expect(curves.filter(({ length }) => length >= 5)).toHaveLength(count)
  for (const key of curves.flat()) {
    // These are yields, so the bid is the highest of the three.
    const [bid, mean, offer] = pricesOf(key, 6, 1, 7) as [number, number, number]
    expect([bid > mean, mean > offer], key).toEqual([true, true])
  }
})

it('a running curve closes beside the closing curve', () => {
  const closing = at.read('CDB10Y.SC.BONDCFES') / 100
  expect(at.read('CDB10Y.RC.BONDCFES', 'preclose_px')).toBeCloseTo(closing, 2)
})

it('the daily net prices are those that the terminal names itself', () => {
  const named = bondIndex
    .flatMap(({ commonIndex = [] }) => commonIndex)
    .filter(({ finance_mic }) => finance_mic === 'BONDCFES')
  // The first block is the daily one, and its order must match the dictionary's too.
  expect(blocksOf('XBBD.BONDC.I')[0]!.map((key) => [key, at.read(key, 'prod_name')])).toEqual(
    named.map(({ prod_code, prod_name }) => [`${prod_code}.BONDCFES`, prod_name]),
  )
})

it('total return outgrows the full price, and all fall by their duration when the curve rises', () => {
  const key = 'TSY710.BI.BONDCFES'
  const before = pricesOf(key, 1, 4, 2)
  // Sorted as a copy, since sort() would change the array it is compared with.
  expect(before).toEqual([...before].sort((a, b) => b - a))
  const duration = at.read(key, 'modified_duration')
  const { price } = at.securityOf(key).pricing!()
  const old = price(at.minute)
  models.curves.of('CNY').lever.jumps.push({ from: at.minute, amount: 0.1 })
  // At a duration of 8, a rise of 0.1 takes off 0.797 % where 0.8 is expected, well within the
  // tolerance of 0.05.
  expect((price(at.minute) / old - 1) * 100).toBeCloseTo(-duration * 0.1, 1)
})

it('an exchange says the same of treasuries as the interbank market', () => {
  // Both follow the treasury curve at seven years, but the exchange's index started at 170 instead
  // of 100. A ratio is not disturbed by the jump above.
  expect(at.read('000012.XSHG') / at.read('TSY.BI.BONDCFES')).toBeCloseTo(1.7, 3)
})

/*
 * Moves the clock of a running market over the new year and compares its lists, option components
 * and search with those of a market started on the later date. A second test holds option names
 * from two dates against each other.
 */
import { expect, it } from 'vitest'
import { words } from '@/dictionaries/words'
import { keyOf } from '../market/security'
import { securitiesOf, type QuoteSource } from '../quote/source'
import { stoppedMarket } from '../testing/market'
import { sectorComponents } from './plates'
import { searchSecurities } from './search'

const lists = words('XSGE XZCE XSGE-O XZCE-O XLME TQRM-SPD BONDCFES.FBR XSHG.D.CPF')

const listed = (source: QuoteSource, list: string) =>
  securitiesOf(source, [list]).map(({ key, security: { name, kind } }) =>
    [key, name, kind.volume].join(' '),
  )

const OPTIONS_ON_FUNDS = '1900'

const componentsOf = (source: QuoteSource, plate: string) =>
  sectorComponents(source, { ParentCode: plate })

const found = (source: QuoteSource, key: string) =>
  searchSecurities(source, { key }).data.split(',', 3)[2]

it('boards and the search of a terminal that was left on are those of one that was started today', () => {
  const old = stoppedMarket({ date: 20261230 })
  // Asking before the clock moves gives anything remembered from the old year the chance to show
  // up in the comparison below.
  for (const list of lists) listed(old.source, list)
  componentsOf(old.source, OPTIONS_ON_FUNDS)
  expect(['CU2701', 'CU2801'].map((code) => found(old.source, code))).toEqual(['CU2701', undefined])

  const fresh = stoppedMarket({ date: 20270201 })
  old.market.clock.set(fresh.market.clock.now())
  old.read('CU888.XSGE')
  for (const list of lists) expect(listed(old.source, list)).toEqual(listed(fresh.source, list))
  const options = [old, fresh].map(({ source }) => componentsOf(source, OPTIONS_ON_FUNDS))
  expect(options[0]).toEqual(options[1])
  // The answers swap: CU2701 was found in December and is gone in February, while CU2801 has come.
  expect(['CU2701', 'CU2801'].map((code) => found(old.source, code))).toEqual([undefined, 'CU2801'])
})

it('an option keeps its code from day to day', () => {
  const [today, later] = [20261230, 20270104].map((date) => {
    const { universe } = stoppedMarket({ date }).market
    return new Map(universe.ofMarket('XSHO').map((one) => [keyOf(one), one.name]))
  })
  const kept = [...today!].filter(([key]) => later!.has(key))
  // Over half of the options must still be there, or the empty list of changed names would prove
  // little.
  expect(kept.length).toBeGreaterThan(today!.size / 2)
  expect(kept.filter(([key, name]) => later!.get(key) !== name)).toEqual([])
})

/*
 * Starts two markets on different dates over one storage, to show that a security looked up while
 * it was listed is still found by its id once the universe has dropped it.
 */
import { expect, it } from 'vitest'
import { openStorage } from '../storage'
import { stoppedMarket } from '../testing/market'
import { createListings } from './listings'
import { mapSecurities } from './securities'

it('names what a watch list holds also at a start after its last day', () => {
  const storage = openStorage()
  const startOn = (date: number) => {
    const { source, securityOf } = stoppedMarket({ date })
    return { securityOf, source: { ...source, listings: createListings(storage) } }
  }
  const before = startOn(20261225)
  const { id } = before.securityOf('IF2701.CCFX')
  const listed = mapSecurities(before.source, { SecuId: [id] })
  expect(listed).toMatchObject([{ innercode: id, secucode: 'IF2701' }])

  const later = startOn(20270226)
  expect(later.securityOf('IF2701.CCFX')).toBeUndefined()
  // The unknown id adds no row, so the answer equals the earlier one.
  expect(mapSecurities(later.source, { SecuId: [id, 'never listed'] })).toEqual(listed)
})

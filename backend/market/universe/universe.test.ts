import { describe, expect, it } from 'vitest'
import { globalNobleMetal, internationalFuture } from '@/dictionaries/codes/commodities'
import { marketSelectData } from '@/dictionaries/codes/indexCharts'
import { bondIndex, globalBaseIndex, globalIndex, indexStock } from '@/dictionaries/codes/indices'
import { plateIdByName } from '@/dictionaries/codes/plates'
import { createMarket } from '..'
import { plates } from './plateTree'

const { universe } = createMarket({ date: 20261225 })

describe('universe', () => {
  it('holds every security that a board names', () => {
    const groups = [globalIndex, globalBaseIndex, bondIndex, globalNobleMetal, internationalFuture]
    const listed = [
      ...indexStock,
      ...groups.flat().flatMap(({ commonIndex = [] }) => commonIndex),
      ...Object.values(marketSelectData).flatMap(({ data }) => data),
    ]
    const missing = listed
      .map(({ prod_code, finance_mic }) => `${prod_code}.${finance_mic}`)
      .filter((key) => !universe.find(key))
    expect(missing).toEqual([])
  })

  it('has a plate for every name, and one security for every code', () => {
    const ids = new Set(plates.map(({ id }) => id))
    const named = Object.values(plateIdByName).filter((id) => typeof id === 'number')
    expect(named.filter((id) => !ids.has(id))).toEqual([])
    const keys = new Set(universe.all.map(({ code, market }) => `${code}.${market}`))
    expect(keys.size).toBe(universe.all.length)
    expect(universe.byId.size).toBe(universe.all.length)
    expect(plates.filter(({ name }) => /^[\w.]+成份|undefined/.test(name))).toEqual([])
    const shares = universe.all.filter(({ region }) => region >= 0)
    expect(shares.length).toBeGreaterThan(5000)
  })

  it('grows beyond any real market', () => {
    const { all } = createMarket({ securities: 20_000, date: 20261225 }).universe
    expect(all.filter(({ region }) => region >= 0).length).toBeGreaterThanOrEqual(20_000)
    expect(new Set(all.map(({ code, market }) => `${code}.${market}`)).size).toBe(all.length)
  })
})

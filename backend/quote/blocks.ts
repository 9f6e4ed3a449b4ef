import { otherIndexPlate } from '@/dictionaries/codes/otherIndexPlates'
import type { Security } from '../market/security'
import { plateMarket } from '../market/universe/indices'
import { plates } from '../market/universe/plateTree'
import type { QuoteSource } from './source'

/** Where the indices of a family are listed. */
const familyMarkets: Record<string, string> = {
  1701001: 'XSHG.MRI',
  1701002: 'XSHE.MRI',
  1701003: 'CSI',
  1701026: 'CNI',
}

/** The block codes of index families: "X07438.XI". */
const indexBlocks = new Map(
  Object.entries(otherIndexPlate).flatMap(([family, plates = []]) =>
    plates.flatMap(({ blockcode }) =>
      blockcode.split(',').map((code) => [code, familyMarkets[family]]),
    ),
  ),
)

/** The members of a block: an index, a plate, a whole market or a family of indices. */
export function blockMembers(source: QuoteSource, code: string): readonly Security[] {
  const { universe } = source.market
  const ofFamily = universe.ofBlock(code)
  if (ofFamily) return ofFamily
  const plate = plates.find(({ block }) => block === code || block?.startsWith(`${code}.`))
  if (plate) return source.sectors.membersOfPlate(plate)
  const index = universe.find(code) ?? universe.find(`${code}.${plateMarket}`)
  if (index?.category === 301) return source.sectors.membersOf(index)
  const members = universe.ofMarket(code)
  if (members.length) return members
  const market = indexBlocks.get(code.replace(/\.VEPUHS$/, ''))
  return market ? universe.ofMarket(market) : []
}

/** The plates that a security belongs to. */
export function platesOf(source: QuoteSource, security: Security): Security[] {
  return source.market.universe
    .ofMarket(plateMarket)
    .filter((plate) => source.sectors.membersOf(plate).includes(security))
}

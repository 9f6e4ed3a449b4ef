/*
 * Finds which securities a block code stands for, and which plates hold a security. A code is
 * tried as a family, a plate and an index before it is taken for a market, so the order decides
 * when several would fit.
 */
import { isIndex, type Security } from '../market/security'
import { plateMarket, plateMarkets } from '../market/universe/indices'
import { plates } from '../market/universe/plateTree'
import type { QuoteSource } from './source'

/** The members of a block: an index, a plate or a whole market. */
export function blockMembers(source: QuoteSource, code: string): readonly Security[] {
  const { universe } = source.market
  const ofFamily = universe.ofBlock(code)
  if (ofFamily) return ofFamily
  const plate = plates.find(({ block }) => block === code || block?.startsWith(`${code}.`))
  if (plate) return source.sectors.membersOfPlate(plate)
  const index = universe.find(code) ?? universe.find(`${code}.${plateMarket}`)
  if (index && isIndex(index)) return source.sectors.membersOf(index)
  return universe.ofMarket(code)
}

/** The plates that a security belongs to. */
export function platesOf(source: QuoteSource, security: Security): Security[] {
  // `includes` compares by identity, so a copy of a security belongs to no plate.
  return plateMarkets
    .flatMap((market) => source.market.universe.ofMarket(market))
    .filter((plate) => source.sectors.membersOf(plate).includes(security))
}

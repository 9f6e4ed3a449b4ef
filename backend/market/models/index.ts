/*
 * Builds the market's models from one seed. The walks come first and the curves second, because
 * currencies and bonds are built on those same curves, so a move in a curve reaches both.
 */
import { createBonds } from './bonds'
import { createCommodities } from './commodities'
import { createCurrencies } from './currencies'
import { createCurves } from './curves'
import { createSurfaces } from './volatility'
import { createWalks } from './walk'

export type Models = ReturnType<typeof createModels>

/** The few things that walk, and what follows from them. */
export function createModels(seed: number) {
  const walks = createWalks(seed)
  const curves = createCurves(walks)
  return {
    walks,
    curves,
    currencies: createCurrencies(walks, curves),
    commodities: createCommodities(walks),
    bonds: createBonds(curves),
    surfaces: createSurfaces(walks),
  }
}

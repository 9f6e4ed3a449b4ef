import type { Family } from '../family'
import { arbitrageFamilies } from './arbitrage'
import { currencyFamilies } from './currencies'
import { futures } from './futures'
import { moneyFamilies } from './money'
import { worldFutures } from './worldFutures'

/** A family may look at those before it. */
export const families: readonly Family[] = [
  futures,
  worldFutures,
  ...arbitrageFamilies,
  ...moneyFamilies,
  ...currencyFamilies,
]

import type { Family } from '../family'
import { arbitrageFamilies } from './arbitrage'
import { benchmarkFamilies } from './benchmarks'
import { bondForwards } from './bondForwards'
import { bondLending } from './bondLending'
import { bondIndexFamilies } from './bondIndices'
import { bondListFamilies } from './bondLists'
import { bondFamilies } from './bonds'
import { bullion } from './bullion'
import { commodityIndexFamilies } from './commodityIndices'
import { commodityVolatilities } from './commodityVolatilities'
import { connectFamilies } from './connect'
import { convertibles } from './convertibles'
import { currencyFamilies } from './currencies'
import { currencyLendingFamilies } from './currencyLending'
import { currencySwapFamilies } from './currencySwaps'
import { futures } from './futures'
import { fxVolatilities } from './fxVolatilities'
import { impliedRates } from './impliedRates'
import { incomeFundFamilies } from './incomeFunds'
import { londonMetals } from './londonMetals'
import { moneyFamilies } from './money'
import { optionFamilies } from './options'
import { outrightForwards } from './outrightForwards'
import { overseasFunds } from './overseasFunds'
import { overseasProducts } from './overseasProducts'
import { rateVolatilities } from './rateVolatilities'
import { sddsFamilies } from './sdds'
import { sectorIndices } from './sectorIndices'
import { stockIndices } from './stockIndices'
import { swapCurveFamilies } from './swapCurves'
import { swapFamilies } from './swaps'
import { exchangeOpenFunds, trackerFamilies } from './trackers'
import { worldCurrencies } from './worldCurrencies'
import { worldFutures } from './worldFutures'
import { yieldCurveFamilies } from './yieldCurves'

/** A family may look at those before it. */
export const families: readonly Family[] = [
  sectorIndices,
  ...trackerFamilies,
  ...incomeFundFamilies,
  convertibles,
  ...bondFamilies,
  ...bondListFamilies,
  ...bondIndexFamilies,
  ...yieldCurveFamilies,
  ...connectFamilies,
  bondForwards,
  outrightForwards,
  bondLending,
  futures,
  bullion,
  ...commodityIndexFamilies,
  worldFutures,
  londonMetals,
  ...optionFamilies,
  ...arbitrageFamilies,
  ...moneyFamilies,
  ...swapFamilies,
  ...swapCurveFamilies,
  ...benchmarkFamilies,
  ...currencyFamilies,
  worldCurrencies,
  ...currencySwapFamilies,
  impliedRates,
  ...currencyLendingFamilies,
  ...sddsFamilies,
  ...fxVolatilities,
  ...rateVolatilities,
  commodityVolatilities,
  stockIndices,
  overseasProducts,
  overseasFunds,
  exchangeOpenFunds,
]

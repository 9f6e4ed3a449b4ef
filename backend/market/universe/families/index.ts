import type { Family } from '../family'
import { bondForwards } from './bonds/bondForwards'
import { bondIndexFamilies } from './bonds/bondIndices'
import { bondLending } from './bonds/bondLending'
import { bondListFamilies } from './bonds/bondLists'
import { bondFamilies } from './bonds/bonds'
import { convertibles } from './bonds/convertibles'
import { outrightForwards } from './bonds/outrightForwards'
import { yieldCurveFamilies } from './bonds/yieldCurves'
import { arbitrageFamilies } from './commodities/arbitrage'
import { bullion } from './commodities/bullion'
import { commodityIndexFamilies } from './commodities/commodityIndices'
import { futures } from './commodities/futures'
import { londonMetals } from './commodities/londonMetals'
import { worldFutures } from './commodities/worldFutures'
import { currencyFamilies } from './currencies/currencies'
import { currencyLendingFamilies } from './currencies/currencyLending'
import { currencySwapFamilies } from './currencies/currencySwaps'
import { impliedRates } from './currencies/impliedRates'
import { sddsFamilies } from './currencies/sdds'
import { worldCurrencies } from './currencies/worldCurrencies'
import { incomeFundFamilies } from './funds/incomeFunds'
import { overseasFunds } from './funds/overseasFunds'
import { exchangeOpenFunds, trackerFamilies } from './funds/trackers'
import { commodityVolatilities } from './options/commodityVolatilities'
import { fxVolatilities } from './options/fxVolatilities'
import { optionFamilies } from './options/options'
import { rateVolatilities } from './options/rateVolatilities'
import { benchmarkFamilies } from './rates/benchmarks'
import { moneyFamilies } from './rates/money'
import { swapCurveFamilies } from './rates/swapCurves'
import { swapFamilies } from './rates/swaps'
import { connectFamilies } from './stocks/connect'
import { overseasProducts } from './stocks/overseasProducts'
import { sectorIndices } from './stocks/sectorIndices'
import { stockIndices } from './stocks/stockIndices'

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

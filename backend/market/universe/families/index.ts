import type { Family } from '../family'
import { arbitrageFamilies } from './commodities/arbitrage'
import { benchmarkFamilies } from './rates/benchmarks'
import { bondForwards } from './bonds/bondForwards'
import { bondLending } from './bonds/bondLending'
import { bondIndexFamilies } from './bonds/bondIndices'
import { bondListFamilies } from './bonds/bondLists'
import { bondFamilies } from './bonds/bonds'
import { bullion } from './commodities/bullion'
import { commodityIndexFamilies } from './commodities/commodityIndices'
import { commodityVolatilities } from './options/commodityVolatilities'
import { connectFamilies } from './stocks/connect'
import { convertibles } from './bonds/convertibles'
import { currencyFamilies } from './currencies/currencies'
import { currencyLendingFamilies } from './currencies/currencyLending'
import { currencySwapFamilies } from './currencies/currencySwaps'
import { futures } from './commodities/futures'
import { fxVolatilities } from './options/fxVolatilities'
import { impliedRates } from './currencies/impliedRates'
import { incomeFundFamilies } from './funds/incomeFunds'
import { londonMetals } from './commodities/londonMetals'
import { moneyFamilies } from './rates/money'
import { optionFamilies } from './options/options'
import { outrightForwards } from './bonds/outrightForwards'
import { overseasFunds } from './funds/overseasFunds'
import { overseasProducts } from './stocks/overseasProducts'
import { rateVolatilities } from './options/rateVolatilities'
import { sddsFamilies } from './currencies/sdds'
import { sectorIndices } from './stocks/sectorIndices'
import { stockIndices } from './stocks/stockIndices'
import { swapCurveFamilies } from './rates/swapCurves'
import { swapFamilies } from './rates/swaps'
import { exchangeOpenFunds, trackerFamilies } from './funds/trackers'
import { worldCurrencies } from './currencies/worldCurrencies'
import { worldFutures } from './commodities/worldFutures'
import { yieldCurveFamilies } from './bonds/yieldCurves'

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

/*
 * Gathers tables from many modules behind one object of getters, so that a reader asks for a table
 * by name when it needs it. Most getters hand out a constant of another module as it is. The
 * foreign exchange and gold tables are built inside `createQuoteTables` instead, because their
 * cells depend on the lookup that is passed in.
 */
import { globalNobleMetal, internationalFuture } from './codes/commodities'
import { foreignHqTypeCode } from './codes/foreignTypes'
import { gilCodeMap } from './codes/gilCodes'
import { goodsOrder } from './codes/goodsOrder'
import { marketSelectData } from './codes/indexCharts'
import { bondIndex, foreignIndex, globalBaseIndex, globalIndex, indexStock } from './codes/indices'
import { quoteBoardTableFields } from './fields/boardColumns'
import { boardFieldSets } from './fields/boardSets'
import { watchCells, type WatchLookup } from './fields/cells'
import { foreignExchangeTables } from './fields/foreignExchange'
import { goldTables } from './fields/gold'
import { optionMokeData, optionOfferPutBuy } from './fields/optionQuotes'
import { quotePanelSets } from './fields/panelSets'
import { sddsField, yieldCurve } from './fields/rates'
import { quoteRelateFundFields } from './fields/relatedFunds'
import { snapshotFields } from './fields/snapshot'
import { marketCategories } from './market/categories'
import { funcidMap } from './requests/functionIds'

/**
 * Wrapped once out here, so that repeated calls of the getter answer the same object.
 */
const commodityTabs = { goodsOrder }

/**
 * Every table by its common name. They are shared: a reader that changes an entry works on a copy.
 * Some code and name columns show the user's watch list, which the page looks up.
 */
export function createQuoteTables(isWatched: WatchLookup) {
  // Both builders below take these cells, so the foreign exchange and gold tables ask the same
  // lookup. They run once for each call of `createQuoteTables`, not for each call of a getter.
  const cells = watchCells(isWatched)
  const foreignExchange = foreignExchangeTables(cells)
  const gold = goldTables(cells)
  return {
    board: () => boardFieldSets,
    quoteBoardTableFields: () => quoteBoardTableFields,
    market: () => marketCategories,
    snapshot: () => snapshotFields,
    quote: () => quotePanelSets,
    // `createQuoteHostResolver` reads this same map to find the function of a path, so a changed
    // entry would also change which server a request goes to.
    funcidMap: () => funcidMap,
    indexStock: () => indexStock,
    globalIndex: () => globalIndex,
    bondIndex: () => bondIndex,
    gilCodeMap: () => gilCodeMap,
    foreignExchangeField: () => foreignExchange,
    globalNobleMetal: () => globalNobleMetal,
    internationalFuture: () => internationalFuture,
    optionOfferPutBuy: () => optionOfferPutBuy,
    optionMokeData: () => optionMokeData,
    globalBaseIndex: () => globalBaseIndex,
    // Unlike its neighbours, this answers an object around the table: the order itself is under
    // its `goodsOrder` member.
    goodsOrder: () => commodityTabs,
    sddsField: () => sddsField,
    foreignIndex: () => foreignIndex,
    foreignHqTypeCode: () => foreignHqTypeCode,
    yieldCurve: () => yieldCurve,
    marketSelectData: () => marketSelectData,
    cfesGoldFields: () => gold,
    quoteRelateFundFields: () => quoteRelateFundFields,
  }
}

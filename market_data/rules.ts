/*
 * Gives the general market rules and quote tables their access to this page's caches, stores and
 * requests. The look-ups run at each call, so they see tables that are loaded later. Most split
 * the key into code and market first.
 */
import { useCommonStore } from '@/app_shell/store/common'
import { getCurrStockOptional, getSymbolSimpleDetail } from '@/app_shell/utils/securities'
import { splitKey } from '@/dictionaries/identity/securities'
import { bindMarketRules } from '@/dictionaries/market/marketSuffixName'
import { createQuoteTables } from '@/dictionaries/quoteTables'
import { allSummaries, findProduct } from './caches/marketTables'
import { getTradeSectionGroup } from './caches/tradePeriods'
import { queryInBody } from './requests/quote'

/** What tells securities apart, with this page's market tables behind it. */
export const marketRules = bindMarketRules({
  findSecurity(key) {
    const { prod_code, finance_mic } = splitKey(key)
    // The market tables go first; the other source is asked only when they give null or undefined.
    return findProduct(prod_code, finance_mic) ?? getSymbolSimpleDetail(key)
  },
  sectionsOf(key) {
    const { prod_code, finance_mic } = splitKey(key)
    const sections = getTradeSectionGroup(prod_code, finance_mic)
    // Whatever is not a list counts as no sections.
    return Array.isArray(sections) ? sections : undefined
  },
  // Undefined for a market whose summary is not there.
  offsetOf: (key) => allSummaries()[splitKey(key).finance_mic]?.timezone,
  fundTypes: {
    cached: (key) => useCommonStore().currencyFundCache[key],
    async query(key) {
      const { data } = await queryInBody({
        GilCode: key,
        ApiName: 'FT.Fundamentals.Fund.FundType',
        WriteType: 'json2',
        Compress: 'false',
      })
      // An answer without rows gives undefined, not an error.
      return data.rows[0]?.fundtypecode
    },
    remember: (key, value) => useCommonStore().updateCurrencyFundCache({ key, value }),
  },
})

/** The columns, panels and lists of every screen. */
export const quoteTables = createQuoteTables(getCurrStockOptional)

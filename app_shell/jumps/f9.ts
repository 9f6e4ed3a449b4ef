/*
 * Decides whether a security has in-depth material and which page shows it. `showF9` answers from
 * the security's identity alone, without a request. `getGilCodeMap` takes the code and the
 * categories from the record or else from the code table, and has `f9Page` find the page in an
 * ordered list of rules. A caller may pass rules of its own, for which `commonRules` is the shared
 * beginning.
 */
import type { StockCodeKey } from '@/contract/security'
import type { GilcodeMapping, SecurityInfo } from '@/contract/services/market'
import { keyOf } from '@/dictionaries/identity/securities'
import { zuf } from '../zuf'

/** In-depth material on a security: which kind of page, and under which function. */
export interface F9Mapping {
  marketCode: string
  /**
   * May be empty although `funcID` is set, as in the rows that serve as a fallback.
   */
  categoryCode: string
  funcID: string
  gilCode?: string
}

/**
 * Compared with the beginning of market and type, so 'XNYS' also refuses any longer market code
 * that begins with it.
 */
const marketsWithout = [
  'DRAQ-I',
  'MMCFES',
  'XNYS',
  'XASE',
  'XNAS',
  'CCFX-O',
  'XSGE-O',
  'XINE-O',
  'XDCE-O',
  'XZCE-O',
  'XGFE-O',
  // The user's own indices.
  'XUDQ-I',
]

/**
 * Market and type, compared as a whole. Each piece of the string but the last ends with a space,
 * without which two codes would run together in the split.
 */
const typesWithout = new Set(
  (
    'FXCFES.FSRH FXCFES.FWRX FXCFES.FWRC FXCFES.FFRX FXCFES.FC FXCFES.FSQX FXCFES.FSQC FXCFES.FWQX ' +
    'FXCFES.FWQC FXCFES.FSRX FXCFES.FFSQX FXCFES.FSRC FXCFES.FSRJ FXCFES.FFSQC FXCFES.RBD ' +
    'FXCFES.RMBI FXCFES.FODL FXCFES.FWL FXCFES.FWCSL AUCFES.GSRX AUCFES.GFRX AUCFES.GWRX ' +
    'BONDCFES.BCBI RDNQ.FSQ MMCFES.SOC MMCFES.CCFIV BONDCFES.FBLR BONDCFES.FBFR BONDCFES.FBCI ' +
    'BONDCFES.FBSR VEPUHS.SWHY2014 VEPUHS.GN VEPUHS.DY VEPUHS.ZJHHY2012 SHGE.FC.METAL ' +
    'XSHG.D.REPO XSHE.D.REPO XHKG-M.RW.DW.PUT XHKG-M.RW.CBBC.CALL XHKG-M.RW.EW.CALL ' +
    'XHKG-M.RW.DW.CALL XHKG-M.RW.CBBC.PUT'
  ).split(' '),
)

const contractsWithout = /^ECF0(01|02|Y02|Y03)\.ICEE$/
const metalContract = /^(SCD|HCD)\.(\d{4})\.I\.XLME$/
/**
 * The last month without material, itself included.
 */
const lastMetalMonth: Partial<Record<string, number>> = { SCD: 2510, HCD: 2509 }

/**
 * 'SCD.2510.I.XLME' gives 'SCD' and 2510, which is within 2409 to 2510; 'HCD.2510.I.XLME' is past
 * 2509. A key of another form leaves `month` undefined, which becomes NaN, and both comparisons
 * are false.
 */
function isMetalWithout(key: string) {
  const [, metal = '', month] = metalContract.exec(key) ?? []
  return Number(month) >= 2409 && Number(month) <= (lastMetalMonth[metal] ?? 0)
}

/** Whether there is in-depth material on a security. */
export function showF9(security: StockCodeKey): boolean {
  // Here the market comes first, in `key` the product's code does. Each list above is written for
  // one of the two.
  const code = `${security.finance_mic}.${security.hq_type_code}`
  const key = keyOf(security)
  return !(
    marketsWithout.some((market) => code.startsWith(market)) ||
    typesWithout.has(code) ||
    contractsWithout.test(key) ||
    isMetalWithout(key)
  )
}

/**
 * A condition that is left out fits any value; those that are given must all fit.
 */
export interface F9Rule {
  one?: number[]
  two?: number[]
  exchange?: number[]
  page: [categoryCode: string, funcID: string]
}

const shares = [110000, 120000]

/** The pages that every way to the material agrees on. */
export const commonRules: readonly F9Rule[] = [
  { one: shares, exchange: [72], page: ['HKF9', 'MBQ1000210'] },
  { one: shares, exchange: [81], page: ['NQF9', 'MBQ1000220'] },
  { one: shares, exchange: [83, 90, 18], page: ['JYF9', 'MBQ1000200'] },
  { one: [310000], page: ['FUNDF9', 'MBQ1000260'] },
  { one: [410000], page: ['INDEXF9', 'MBQ1000230'] },
  { one: [210000], two: [210017], page: ['ABSF9', 'MBQ1000265'] },
  { one: [210000], two: [210016], page: ['BONDF9Convertible', 'MBQ1000242'] },
  { one: [210000], two: [210001, 210002, 210003], page: ['BONDF9RateSecurities', 'MBQ1000241'] },
  { one: [510000], two: [510001], page: ['TBFutureF9', 'MBQ1000860'] },
  { one: [510000], two: [510003], page: ['FUTURESF9', 'MBQ1000250'] },
  { one: [510000], two: [510004], page: ['SIFutureF9', 'MBQ1000870'] },
  { one: [320000], two: [320004], page: ['BAMF9', 'MBQ1000940'] },
  { one: [320000], two: [320001], page: ['NPOMFF9', 'MBQ1000950'] },
  { one: [320000], two: [320003], page: ['INSURF9', 'MBQ1000871'] },
]

/** The pages that F9 opens. */
const keyRules: readonly F9Rule[] = [
  ...commonRules,
  { one: [210000], two: [210006], page: ['BONDF9RateSecurities', 'MBQ1000241'] },
  { one: [210000], page: ['BONDF9', 'MBQ1000240'] },
  { one: [510000], page: ['', 'MBQ1000860'] },
  { one: [320000], two: [320005], page: ['F9_XT_2021', 'MBQ1001043'] },
  { one: [320000], two: [320002], page: ['F9_BANK_FINANCE', 'MBQ101150'] },
  { one: [320000], page: ['', 'MBQ1000940'] },
  { page: ['', 'MBQ1000200'] },
]

/** The first row that fits decides. */
export function f9Page(one: unknown, two: unknown, exchange: unknown, rules = keyRules) {
  // `Number` lets '110000' fit 110000. An undefined value becomes NaN and so fits only where the
  // row has no such condition.
  const fits = (values: number[] | undefined, value: unknown) =>
    !values || values.includes(Number(value))
  // A row with `two` has to stand above the row for the same `one` alone. With `keyRules`, 210000
  // and 210006 give 'BONDF9RateSecurities'; below the plain row for 210000 that row would not be
  // reached.
  const rule = rules.find(
    (each) => fits(each.one, one) && fits(each.two, two) && fits(each.exchange, exchange),
  )
  // Needed for lists without a last row that fits everything, which `keyRules` has.
  const [categoryCode, funcID] = rule?.page ?? ['', '']
  return { categoryCode, funcID }
}

function ownMapping(security: Partial<SecurityInfo>): Partial<GilcodeMapping> | undefined {
  const { gilcode, secucategoryone, secucategorytwo, exchangecode } = security
  // The exchange may be missing: the record is still used, and then fits only rows that name no
  // exchange.
  if (!gilcode || !secucategoryone || !secucategorytwo) return undefined
  return { gilcode, secucategoryone, secucategorytwo, secuMarket: exchangecode }
}

/** Asks the vendor's code table for what the record does not say itself. */
export async function getGilCodeMap(
  security: StockCodeKey & Partial<SecurityInfo>,
  rules = keyRules,
): Promise<F9Mapping> {
  // Only the first row of the table's answer counts. An empty answer gives undefined, which the
  // next check turns into an empty mapping.
  const mapping =
    ownMapping(security) ?? (await zuf.api.fin.plate.getGilcodeByHscode(keyOf(security)))[0]
  if (!mapping?.gilcode) return { categoryCode: '', marketCode: '', funcID: '' }
  const { gilcode, secucategoryone, secucategorytwo, secuMarket } = mapping
  // The 1 is for the dot: '600000.SH' without its first 7 characters is 'SH'. This relies on the
  // code before the dot being as long as `prod_code`.
  return {
    marketCode: gilcode.slice(security.prod_code.length + 1),
    ...f9Page(secucategoryone, secucategorytwo, secuMarket, rules),
    gilCode: gilcode,
  }
}

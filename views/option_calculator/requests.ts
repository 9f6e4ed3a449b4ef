/*
 * Asks the server for what the calculator needs: prices, rates, the terms of listed options, the
 * pricing itself and the tree of options to choose from. The functions hold no state and throw
 * when the needed value is absent, so a caller deals with a missing value as with a failed
 * request.
 */
import { zuf } from '@/app_shell/zuf'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { PlateInfo } from '@/contract/services/market'
import { keyOf } from '@/dictionaries/identity/securities'
import { isPrice } from '@/dictionaries/market/values'
import { queryRows } from '@/market_data/requests/dataBrowser'
import { resultFields, type Subject } from './pricing'

type Security = Subject['underlying']

/**
 * The answer is an object by key; a key it does not hold gives undefined, which the callers have
 * to bear.
 */
async function quoteOf(key: string, fields: string) {
  return (await zuf.api.fin.quote.getReal({ en_prod_code: key, fields }))[key]
}

export async function priceOf(security: Security) {
  const quote = await quoteOf(keyOf(security), 'last_px,business_data_grp')
  const price = groupValue(quote, security.finance_mic === 'RDNQ' ? 1 : undefined)
  // Throwing keeps an unusable price out of the terms.
  if (!isPrice(price)) throw new Error(`No price of ${keyOf(security)}`)
  return price
}

/** In per cent. */
export async function rateOf(curve: string) {
  const rate = groupValue(await quoteOf(curve, 'business_data_grp'), 1)
  if (rate === undefined) throw new Error(`No rate of ${curve}`)
  return rate
}

/** What a listed option is written on, and whether it may be exercised early. */
export async function underlyingOf(option: Security) {
  const quote = await quoteOf(keyOf(option), 'underlying,exercise_type')
  if (!quote?.underlying) throw new Error(`No underlying of ${keyOf(option)}`)
  // The underlying keeps the market of the option, suffix included; `pricingRequest` cuts that off
  // later. Any style but "A", even an absent one, counts as "E".
  return {
    underlying: { prod_code: String(quote.underlying), finance_mic: option.finance_mic },
    style: quote.exercise_type === 'A' ? 'A' : 'E',
  }
}

interface ContractTerms {
  closeprice: number
  expirationdate: string
  strikeprice: number
  contracttype: string
  ulaname: string
}

export async function termsOf({ prod_code: Code }: Security) {
  const name = 'FT.Bondamentals.Quotation.OptionPricingAnalysis'
  // Only the first row is used.
  const [terms] = await queryRows<ContractTerms>(name, { Code })
  if (!terms) throw new Error(`No terms of ${Code}`)
  return terms
}

export async function priceOption(request: Record<string, unknown>) {
  const reply = await zuf.api.fin.quote.getOptionPricing(request)
  const data = reply.data as Partial<Record<string, number>> | undefined
  // Compared with undefined, so that a theoretical price of 0 is a valid answer.
  if (data?.[resultFields.理论价格] === undefined) throw new Error('The answer has no price')
  return data
}

export interface OptionNode {
  /** The positions from the root down, such as "1-2-1". */
  id: string
  name: string
  sectornum: number
  isExpand: boolean
  children: OptionNode[]
}

/** The sector service's name for all options. */
const OPTIONS = 71
/** So many sectors lead the list, and gather the options of the others once more. */
const COLLECTIONS = 2

/**
 * Builds a sector with all its descendants, and ends where a sector has no children. `below` is
 * given for the root alone: its children are then not loaded and keep the order given. One failed
 * request fails the whole tree.
 */
async function nodeOf(sector: PlateInfo, id: string, below?: PlateInfo[]): Promise<OptionNode> {
  const sectornum = Number(sector.sectornum)
  const sectors = below ?? (await zuf.api.fin.plate.getSectorTreeV2PlateChildById(sectornum))
  // Ids are dealt before the sort below, so they follow the order of the answer.
  const children = await Promise.all(sectors.map((each, i) => nodeOf(each, `${id}-${i + 1}`)))
  if (!below) children.sort((a, b) => a.sectornum - b.sectornum)
  // Matches ids whose last part is exactly 1, such as "1-2-1" but not "1-11".
  return { id, name: sector.prod_name, sectornum, isExpand: /\b1$/.test(id), children }
}

/** Exchanges, their varieties, and the calls and puts of these. */
export async function loadOptionTree(): Promise<OptionNode[]> {
  const { plate } = zuf.api.fin
  const [[root], sectors] = await Promise.all([
    plate.getPlateInfoByName(OPTIONS),
    plate.getSectorTreeV2PlateChildByName(OPTIONS),
  ])
  // The collections are cut off before ids are dealt, so the first sector after them becomes
  // "1-1". Without a root the tree is empty.
  return root ? [await nodeOf(root, '1', sectors.slice(COLLECTIONS))] : []
}

/*
 * Chooses which fields a push carries for a security. Word lists that several kinds share are
 * joined into named sets; setNameOf picks a name from the security's market and traits, and
 * fieldSetOf adds the fields of the security's own pricing. The finished lists are held by name
 * and added fields, so securities alike in both get one list object.
 */
import { words } from '@/dictionaries/words'
import { isContract, isIndex, type Security } from '../market/security'
import { hasSummedOrders } from '../market/trading/orderBook'

/** What a push carries, by kind of security: all that boards, panels and charts show live. */
const common = words(`
  prod_code prod_name hq_type_code trade_status market_date data_timestamp tick_size
  shares_per_hand special_marker last_px px_change px_change_rate preclose_px open_px high_px low_px
  business_amount business_balance current_amount business_count amplitude wavg_px avg_px
`)

/** How a security has moved, which a watch list may show of whatever it holds. */
const moves = words(`
  vol_ratio min1_chgpct min3_chgpct min5_chgpct turnover_1mins turnover_3mins turnover_5mins
  px_change_rate_5days px_change_rate_10days px_change_rate_20days px_change_rate_60days
  year_pxchange_rate updown_days
`)

const deep = [
  ...moves,
  ...words(`
    w52_high_px w52_low_px bid_grp offer_grp up_px down_px business_amount_in business_amount_out
    entrust_rate entrust_diff
  `),
]

const share = words(`
  turnover_ratio total_shares circulation_amount market_value circulation_value ttm_pe_rate
  static_pe_rate dynamic_pe_rate pe_rate dyn_pb_rate eps_ttm eps bps business_amount_am
  business_balance_am
`)

const yields = words(
  'last_px_ytm open_px_ytm high_px_ytm low_px_ytm wavg_ytm preclose_px_ytm mature_rate',
)

const index = [
  ...common,
  ...moves,
  ...words(`
    w52_high_px w52_low_px rise_count fall_count flat_number member_count rise_rate rise_grp
    index_rise_trend index_fall_trend pe_rate dyn_pb_rate market_value circulation_value
    turnover_ratio
  `),
]

const sets = {
  share: [...common, ...deep, ...share],
  listed: [
    ...common,
    ...deep,
    ...words(
      'premium_rate iopv debt_fund_value fund_discount_value turnover_ratio circulation_value',
    ),
  ],
  bond: [
    ...common,
    ...deep,
    ...yields,
    ...words('px_change_bp turnover_ratio premium_rate debt_to_equity_px debt_to_equity_value'),
  ],
  future: [
    ...common,
    ...deep,
    ...words(
      'amount amount_delta settlement prev_settlement exercise_price expire_date history_iv market_value',
    ),
  ],
  index,
  summedIndex: [
    ...index,
    ...words(`
      entrust_rate entrust_diff total_bidqty total_offerqty total_bid_turnover total_offer_turnover
    `),
  ],
  volatility: common,
  rate: [
    ...common,
    ...moves,
    ...words('bid_grp offer_grp business_final_px business_data_grp money_type contract_unit'),
    'business_last_closedate',
    ...yields,
  ],
} as const

type SetName = keyof typeof sets

/** The names of the fields that a push carries; equal sets are the same list. */
export type FieldSet = readonly string[]

const rateMarkets = /^(FXCFES|RDNQ|AUCFES|BONDCFES|MMCFES)$/

/**
 * The order of the tests decides. A security on one of the rate markets is a 'rate' even if it has
 * a bond. A share count of 0 counts as none, so what passes the other tests with it ends as
 * 'listed'.
 */
function setNameOf(security: Security): SetName {
  const { market, shares, bond } = security
  if (rateMarkets.test(market)) return 'rate'
  if (market.endsWith('OPV')) return 'volatility'
  if (bond) return 'bond'
  if (isIndex(security)) return hasSummedOrders(security) ? 'summedIndex' : 'index'
  if (isContract(security)) return 'future'
  return shares ? 'share' : 'listed'
}

/**
 * Hands out a copy, so a caller that alters it leaves the shared set as it is.
 */
export const fieldsOfSet = (name: SetName): string[] => [...sets[name]]

const known = new Map<string, FieldSet>()

/** The set of a security's kind, and behind it the fields of its family. */
export function fieldSetOf(security: Security): FieldSet {
  const name = setNameOf(security)
  // Pricing is optional: without it there are no own fields, and the key below is the bare name,
  // such as 'bond'.
  const { fields = {}, groups } = security.pricing?.() ?? {}
  const own = [...Object.keys(fields), ...(groups ? ['business_data_grp'] : [])]
  // Own fields enter the key in their order, so the same fields in another order make a second
  // list.
  const key = [name, ...own].join()
  // The Set drops an own field that the kind already has and keeps its first place, so no name
  // appears twice.
  if (!known.has(key)) known.set(key, [...new Set([...sets[name], ...own])])
  // This is the held list itself, shared by the securities with this key, so a change in place
  // would reach them all.
  return known.get(key)!
}

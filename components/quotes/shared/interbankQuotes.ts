/*
 * Flattens interbank quotes, whose figures arrive in a list of groups, into the plain fields that
 * rows show. `reshapeQuote` looks up a reshape by `hq_type_code`, hands it the quote and its
 * groups, and lays the result over a copy of the quote. The position of a group in the list alone
 * tells what it holds, so each reshape takes its groups by index. Types outside the map get their
 * change in basis points if they count as money market, and otherwise come back as the same
 * object.
 */
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { handlePxChange } from '@/dictionaries/format/validity'
import { codesOf } from '@/dictionaries/market/codesOf'
import { Category } from '@/dictionaries/market/productClasses'
import { isFigure } from '@/dictionaries/market/values'

type Fields = Readonly<Record<string, unknown>>

/** Gets the prices by their kind of business: yields, net prices, sides. */
type Reshape = (quote: Fields, groups: readonly Fields[]) => Fields

/**
 * What is no figure passes through as it came, so a missing value stays undefined and
 * `reshapeQuote` drops it.
 */
const scaled = (value: unknown, factor: number) => (isFigure(value) ? value * factor : value)

const CONTRIBUTOR = 'contributor name'

const inBasisPoints: Reshape = ({ px_change }) => ({ px_change_bp: scaled(px_change, 100) })

/** Change and rate against the last deal before, both "--" where one of the prices is missing. */
function changeOf(last_px: unknown, business_final_px: unknown) {
  const prices = { last_px, business_final_px } as Partial<SnapshotRecord>
  // Writes its results into the object it is given, hence the fresh one above instead of the
  // quote.
  handlePxChange(prices)
  return { px_change: prices.px_change, px_change_rate: prices.px_change_rate }
}

/**
 * Volumes are divided by 100: a `volume_piece` of 500 gives 5. The commas skip groups that are not
 * used here and must keep their number.
 */
const offers: Reshape = (
  { data_name, prod_name },
  [, , bid = {}, offer = {}, , , bestBid, best],
) => ({
  prod_name: data_name || prod_name,
  buy_contributor_name: bid[CONTRIBUTOR],
  sell_contributor_name: offer[CONTRIBUTOR],
  buy_last_px: bid.last_px,
  sell_last_px: offer.last_px,
  optimal_buy_last_px: bestBid?.last_px,
  optimal_sell_last_px: best?.last_px,
  buy_volume_piece: scaled(bid.volume_piece, 0.01),
  sell_volume_piece: scaled(offer.volume_piece, 0.01),
})

/**
 * The spread of `prices` has to come first, because the entries after it replace some of its
 * fields. `px_change_bp` takes the change of the yields as it is, without scaling.
 */
const bondDeals: Reshape = ({ data_name, prod_name }, [, yields = {}, prices = {}]) => ({
  ...prices,
  prod_name: data_name || prod_name,
  preclose_px: prices.business_final_px,
  ...changeOf(prices.last_px, prices.business_final_px),
  preclose_px_ytm: yields.business_final_px,
  last_px_ytm: yields.last_px,
  open_px_ytm: yields.open_px,
  high_px_ytm: yields.high_px,
  low_px_ytm: yields.low_px,
  wavg_ytm: yields.wavg_px,
  px_change_bp: yields.px_change,
  last_business_balance: scaled(yields.last_business_balance, 0.01),
})

/**
 * Of `changeOf` only the rate survives, as the group's own `px_change` replaces the computed one.
 */
const fixing: Reshape = (_, [, own = {}, fiveDays, tenDays, twentyDays, fourMonths]) => ({
  last_px: own.last_px,
  preclose_px: own.business_final_px,
  ...changeOf(own.last_px, own.business_final_px),
  px_change: own.px_change,
  px_change_bp: own.px_change,
  five_day_mean_value: fiveDays?.last_px,
  ten_day_mean_value: tenDays?.last_px,
  twenty_day_mean_value: twentyDays?.last_px,
  four_month_mean_value: fourMonths?.last_px,
})

const referenceRate: Reshape = (quote) => ({
  preclose_px: quote.business_final_px,
  ...inBasisPoints(quote, []),
})

const lending: Reshape = (quote, [, deals = {}, means = {}]) => {
  // Worked out once, as it feeds two results: a `px_change` of 0.05 also becomes a `px_change_bp`
  // of 5.
  const change = changeOf(deals.last_px, deals.business_final_px)
  // `business_final_px` comes from the means but `preclose_px` from the deals, so the spread must
  // stay first. For `wavg_px`, an `avg_px_rate` of 0 falls through to the deals, while a 0 there
  // stands.
  return {
    ...deals,
    ...change,
    ...inBasisPoints(change, []),
    preclose_px: deals.business_final_px,
    preclose_px_ytm: deals.business_final_px,
    last_px_ytm: deals.last_px,
    business_final_px: means.business_final_px,
    jq_open_px: means.open_px,
    mean_px_change: scaled(means.px_change, 100),
    wavg_px: quote.avg_px_rate || (deals.wavg_px ?? quote.wavg_px),
    business_amount: NO_VALUE,
    business_balance: deals.business_amount,
  }
}

const bothSides: Reshape = (_, [, , bid, offer]) => ({
  buy_price: bid?.last_px,
  sell_price: offer?.last_px,
})

/** What the servers deliver in a form of its own, by market and type. */
const reshapes = new Map<string, Reshape>([
  ['BONDCFES.FBCR', offers],
  ['BONDCFES.FBR', bondDeals],
  ['MMCFES.CBSA', fixing],
  ['MMCFES.CLRQ', referenceRate],
  ['MMCFES.CBR', referenceRate],
  ['MMCFES.CBRD', referenceRate],
  ['MMCFES.CPR', lending],
  ['MMCFES.CCD', lending],
  ['MMCFES.OR', lending],
  ...[...codesOf(Category.GlobalFx)].map((code): [string, Reshape] => [code, bothSides]),
])

/** Money-market rates, exchange bonds and repos: they have no values before the first deal of the day. */
export const isMoneyMarket = (marketCode: string) =>
  marketCode.startsWith('MMCFES') || marketCode.endsWith('.D') || marketCode.endsWith('.D.REPO')

/** A quote with the fields by which boards and lists know its security. Other subscribers share the record itself. */
export function reshapeQuote(quote: SnapshotRecord): SnapshotRecord {
  const { hq_type_code: type, business_data_grp = [] } = quote
  const reshape = reshapes.get(type) ?? (isMoneyMarket(type) ? inBasisPoints : undefined)
  if (!reshape) return quote
  // Defaults such as `bid = {}` apply to undefined but not to null, so null groups are replaced
  // here without shifting the others.
  const groups = (business_data_grp as (Fields | null)[]).map((group) => group ?? {})
  // An undefined value would otherwise wipe out a field that the quote itself brings.
  const known = Object.entries(reshape(quote, groups)).filter(([, value]) => value !== undefined)
  return { ...quote, ...Object.fromEntries(known) }
}

import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { SnapshotRecord } from '@/contract/security'
import type { Choice } from '@/dictionaries/choices'
import {
  alongStrikeAxis,
  FxSide,
  optionMarkets,
  type OptionMarket,
} from '@/dictionaries/options/markets'
import { ATM, atmRateOf } from '@/dictionaries/options/strikes'
import type { TermRow } from '@/dictionaries/options/terms'
import { getAllReal } from '@/market_data/requests/real'
import { isTooWide, type SurfaceQuotePoint, type SurfaceQuotes } from './grid'

/** The quotes of a surface, and those records themselves, of which the first tells its time. */
export type FetchedSurface = SurfaceQuotes & { records: SnapshotRecord[] }

/** The securities of a variety that is quoted over the counter: a member of each strike for each term. */
export interface QuotedLayout {
  market: OptionMarket
  strikes: readonly Choice[]
  rows: readonly TermRow<SnapshotRecord>[]
}

const FIELDS =
  'hq_type_code,business_data_grp,data_timestamp,market_date,volatility,volatility_type,last_px'

export function quotedPoint(
  market: OptionMarket,
  quote: SnapshotRecord | undefined,
  kind?: number,
): SurfaceQuotePoint {
  // In other markets these two groups are models, which may well lie far apart.
  const isWide =
    market === optionMarkets.XBFXOPV &&
    isTooWide(groupValue(quote, FxSide.Bid), groupValue(quote, FxSide.Ask))
  return {
    volatility: isWide ? undefined : groupValue(quote, kind, market.field),
    reference: groupValue(quote, kind) ?? groupValue(quote, undefined),
  }
}

export async function fetchQuoted(
  { market, strikes, rows }: QuotedLayout,
  kind: number | undefined,
  handle: AbortController,
): Promise<FetchedSurface> {
  const keys = rows.map(({ members }) => members.map((one) => one?.prod_code_all as string))
  const quotes = await getAllReal(keys.flat().filter(Boolean), FIELDS, handle)

  const atm = strikes.findIndex(({ value }) => value === ATM)
  const atmRate = atmRateOf(keys.map((row) => quotes[row[atm]!]).find(Boolean)?.volatility_type)
  const indexed = strikes.map((strike, index) => ({ ...strike, index }))
  const columns = alongStrikeAxis(market, indexed, atmRate)
  return {
    columns: columns.map(({ value }) => value),
    terms: rows.map(({ term }) => term),
    points: keys.map((row) =>
      columns.map(({ index }) => quotedPoint(market, quotes[row[index]!], kind)),
    ),
    records: Object.values(quotes),
  }
}

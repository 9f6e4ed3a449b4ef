/*
 * Reads the options of an exchange's variety and makes the quotes of a volatility surface from
 * them. The varieties give the sector that the chain is loaded by; the chain's pairs are then
 * passed to the fetch of quotes, which can be repeated without loading the chain again. Of each
 * pair one option is quoted, chosen by the price of its underlying, and strikes become columns
 * while expiries become terms.
 */
import { zuf } from '@/app_shell/zuf'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { SnapshotRecord } from '@/contract/security'
import type { Choice } from '@/dictionaries/choices'
import { indicatorRows } from '@/market_data/requests/dataBrowser'
import { getAllReal } from '@/market_data/requests/real'
import { isTooWide, type SurfaceQuotePoint } from './grid'
import type { FetchedSurface } from './surfaceQuotes'

/** A call and the put with the same terms; all three securities by their key texts. */
export interface ExchangeOptionPair {
  call: string
  /**
   * Missing where the list of puts has no entry at the call's index.
   */
  put?: string
  underlying: string
  strike: number
  /** "2027-01-15" */
  expiry: string
}

const [LAST_TRADING_DAY, STRIKE] = [39548, 39554]

const sectorsBelow = (sector: number | string) => zuf.api.fin.plate.getPlateChildById(sector)

/** The varieties of an exchange, whose sectors' names end in "期权". */
export const exchangeVarieties = async (exchange: number): Promise<Choice[]> =>
  (await sectorsBelow(exchange)).map(({ prod_name, sectornum }) => ({
    name: prod_name.slice(0, -2),
    value: String(sectornum),
  }))

/** The options of the financial futures exchange are written on Shanghai's indices. */
const marketOfUnderlying = (optionMarket: string) =>
  optionMarket.replace(/-O$/, '').replace('CCFX', 'XSHG')

export async function loadChain(variety: string, handle: AbortController) {
  // The first sector below a variety is taken for the calls and the second for the puts. A variety
  // with fewer sectors gets empty lists rather than an error.
  const [calls = [], puts = []] = await Promise.all(
    (await sectorsBelow(Number(variety)))
      .slice(0, 2)
      .map(({ sectornum }) => zuf.api.fin.plate.getPlateProductsById(sectornum as number)),
  )
  // Only the calls are asked for their terms; a put is taken to share those of the call at its
  // index, so both lists must come in the same order.
  const [rows, quotes] = await Promise.all([
    indicatorRows(
      calls.map(({ gilcode }) => gilcode),
      [LAST_TRADING_DAY, STRIKE],
    ),
    getAllReal(
      calls.map(({ hscode }) => hscode),
      'underlying',
      handle,
    ),
  ])
  const termsOf = new Map(rows.map((row) => [row.secucode, row]))
  return calls.flatMap(({ gilcode, hscode, finance_mic }, index): ExchangeOptionPair[] => {
    const { [STRIKE]: strike, [LAST_TRADING_DAY]: expiry } = termsOf.get(gilcode) ?? {
      secucode: '',
    }
    const code = groupValue<string>(quotes[hscode], undefined, 'underlying')
    // A call without a strike, an expiry or an underlying has no place on the surface and is
    // dropped together with its put.
    if (!strike || !expiry || !code) return []
    return [
      {
        call: hscode,
        put: puts[index]?.hscode,
        underlying: `${code}.${marketOfUnderlying(finance_mic)}`,
        strike: Number(strike),
        expiry: String(expiry).slice(0, 10),
      },
    ]
  })
}

/** The option of a pair that is out of the money: that is the one that trades. */
export const chosenOf = ({ call, put, strike }: ExchangeOptionPair, price?: number) =>
  price !== undefined && strike >= price ? call : put

/** Month and day, unless two expiries would then read the same. */
export function expiryLabels(expiries: readonly string[]) {
  const short = expiries.map((date) => date.slice(5))
  // The short form holds only if no two are equal: 2026-12-15 and 2027-12-15 would both read
  // "12-15", so then all dates keep their years.
  return new Set(short).size === short.length ? short : expiries
}

function listedPoint(quote: SnapshotRecord | undefined, reference?: number): SurfaceQuotePoint {
  // A missing side becomes NaN, which counts as no side and so drops nothing.
  const [bid, ask] = [quote?.bid_grp, quote?.offer_grp].map((side) => parseFloat(String(side)))
  const volatility = groupValue(quote, undefined, 'implied_volatility')
  // Sides of 1 and 4 remove the volatility, but the reference stays, since filling the gap may
  // need it.
  return { volatility: isTooWide(bid, ask) ? undefined : volatility, reference }
}

const FIELDS = 'bid_grp,offer_grp,implied_volatility,data_timestamp,market_date'

export async function fetchListed(
  chain: readonly ExchangeOptionPair[],
  handle: AbortController,
): Promise<FetchedSurface> {
  const distinct = <T>(read: (pair: ExchangeOptionPair) => T) => [...new Set(chain.map(read))]
  // The underlyings come first, because their prices decide which option of each pair is asked for
  // next.
  const underlyings = await getAllReal(
    distinct((pair) => pair.underlying),
    'last_px',
    handle,
  )
  const priceOf = (pair: ExchangeOptionPair) => groupValue(underlyings[pair.underlying], undefined)
  const keyOfPair = (pair: ExchangeOptionPair) => chosenOf(pair, priceOf(pair))
  // A pair whose chosen option is a missing put asks for nothing; its point below then has a
  // reference at most.
  const quotes = await getAllReal(
    chain.flatMap((pair) => keyOfPair(pair) ?? []),
    FIELDS,
    handle,
  )

  // Without a comparison numbers would sort as text, with 10 before 9. The expiries are ISO dates,
  // for which the order of text is that of time.
  const strikes = distinct((pair) => pair.strike).sort((a, b) => a - b)
  const expiries = distinct((pair) => pair.expiry).sort()
  const points = expiries.map((expiry) =>
    strikes.map((strike) => {
      // If several pairs share an expiry and a strike, the first in the chain wins. Where there is
      // none, the point is left as a gap.
      const pair = chain.find((one) => one.expiry === expiry && one.strike === strike)
      return pair && listedPoint(quotes[keyOfPair(pair) ?? ''], priceOf(pair))
    }),
  )
  const terms = expiryLabels(expiries)
  return { columns: strikes.map(String), terms, points, records: Object.values(quotes) }
}

/*
 * Works out what was dealt: the day's totals, the last minutes, the number of deals, the split
 * into two sides, and volume against its usual pace or the float. Totals pass through countOf and
 * moneyOf unless the security's pricing brings tallies of its own.
 */
import { NO_VALUE } from '@/contract/security'
import { shownPrice } from '../../market'
import { volumeOfBeat } from '../../market/day/beats'
import type { Quote } from '../../market/quote'
import { isIndex } from '../../market/security'
import { tallyOf } from '../../market/trading/sides'
import { dealsOf, lateTicks } from '../../market/trading/ticks'
import { countOf, moneyOf, round } from '../numbers'
import { floatOf } from '../worth'
import { traded, type Fields } from './reading'

const turnoverInMinutes = (minutes: number) =>
  traded(({ security, path, minute, volume, turnover }) => {
    // The path holds running totals, so a difference tells what was dealt meanwhile: at minute 10
    // a span of 3 subtracts index 7. Early in the day the index stops at 0.
    const before = Math.max(0, minute - minutes)
    return moneyOf(security, {
      volume: volume - path.volumes[before]!,
      turnover: turnover - path.turnovers[before]!,
    })
  })

/**
 * A pair of amount and balance, or undefined for a security whose pricing has none, which lets the
 * callers fall back with ??.
 */
const talliesOf = ({ security, volume, moment }: Quote) =>
  security.pricing?.().tallies?.(volume, moment.dayIndex)

export const volumeFields: Fields = {
  business_amount: ({ quote }) => talliesOf(quote)?.[0] ?? countOf(quote.security, quote.volume),
  business_balance: ({ quote }) => talliesOf(quote)?.[1] ?? moneyOf(quote.security, quote),
  current_amount: traded(({ security, moment, path, change, volume }) =>
    volume ? countOf(security, volumeOfBeat(security, moment.dayIndex, path, change)) : 0,
  ),
  // Indices do not trade: nobody counts the deals of their members.
  business_count({ quote }) {
    const { security, volume } = quote
    if (isIndex(security)) return NO_VALUE
    // Only tapes of the mainland show them; to count the trades of everything else would take long.
    const isCounted = security.kind.rule === 'share'
    // An estimate of six lots a deal: a volume of 60000 with lots of 100 counts as 100 deals.
    if (!isCounted) return Math.round(volume / security.kind.lot / 6)
    return lateTicks(quote).reduce(
      (sum, tick) => sum + dealsOf(tick, security),
      tallyOf(quote).deals,
    )
  },
  business_amount_am: ({ quote }) => quote.lateVolume,
  business_balance_am: ({ quote }) => Math.round(quote.lateVolume * shownPrice(quote)),
  // Taken as the remainder, so that this and business_amount_out add up to the volume.
  business_amount_in: ({ quote }) => quote.volume - tallyOf(quote).bought,
  business_amount_out: ({ quote }) => tallyOf(quote).bought,
  vol_ratio: traded((quote, { source }) => {
    // Minute 0 counts as 1, or nothing would be expected yet and there would be no ratio. At 100 a
    // minute, 4500 by minute 30 gives 1.5.
    const expected = source.market.facts(quote.security).minuteVolume * Math.max(1, quote.minute)
    return expected ? round(quote.volume / expected, 2) : NO_VALUE
  }),
  turnover_1mins: turnoverInMinutes(1),
  turnover_3mins: turnoverInMinutes(3),
  turnover_5mins: turnoverInMinutes(5),
  // In per cent.
  turnover_ratio({ quote, source }) {
    const float = floatOf(source, quote.security)
    return float ? round((quote.volume / float) * 100, 4) : NO_VALUE
  },
}

/*
 * Derives figures for trading before the opening and after the close of US securities from the
 * regular quote, the security's seed and the clock. Nothing is stored, so a row is computed anew
 * on every request. The same positional row feeds both the table of snapshots and the reader that
 * picks out one figure for a ranking, so the two cannot differ in method. Securities of other
 * markets are left out of the table and read as NO_VALUE.
 */
import { NO_VALUE } from '@/contract/security'
import { IsUSA } from '@/dictionaries/market/keyTests'
import { list } from '../../http/call'
import { unitOf } from '../../market/history/closes'
import { wobble } from '../../market/models/walk'
import { fraction } from '../../market/random'
import type { Security } from '../../market/security'
import { beijingSpans } from '../../market/time/timeline'
import type { Reading } from '../fields'
import { percent } from '../numbers'
import type { Answer } from '../routes'
import type { QuoteSource } from '../source'

/**
 * Rows match these names by position alone: four leading values, then five for each side. A change
 * of order here needs the same change in extendedRow and in side.
 */
const fields = (
  'prod_code hq_type_code trade_section data_timestamp prev_last_px prev_change prev_change_rate ' +
  'pre_volume prev_preclose_px post_last_px post_change post_change_rate post_volume post_preclose_px'
).split(' ')

const Section = { Before: 1, Open: 2, After: 3 } as const

const noSide = [NO_VALUE, NO_VALUE, NO_VALUE, NO_VALUE, NO_VALUE]

/** Minutes of trading before the opening, as far as they count to the new day, and after the close. */
const [EARLY, LATE] = [45, 240]

const hasExtendedHours = ({ market }: Security) => IsUSA({ finance_mic: market })

/** Trades before the opening and after the close. */
function extendedRow({ market }: QuoteSource, security: Security) {
  const { moment, previous, last, time } = market.quote(security)
  const unit = unitOf(security)
  const now = market.clock.now() / 60_000
  const spans = beijingSpans(security, moment.dayIndex)
  /** The price wanders to where it ends. */
  const side = (base: number, salt: number, minutes: number, length: number) => {
    // Held at 0 until the side begins and at 1 once it is over, so a finished session keeps its
    // final price.
    const passed = Math.min(1, Math.max(0, minutes / length))
    const end = fraction(security.seed, moment.dayIndex, salt) - 0.5
    // The factor passed * (1 - passed) is zero at both ends, so the detour shifts neither the
    // start nor the final price.
    const detour = 0.4 * passed * (1 - passed) * wobble(security.seed + salt, now, 3)
    // With a base of 10000, an end of 0.25 and a side that is over, the change is 10000 * 0.25 *
    // 0.012 = 30.
    const change = Math.round(base * (end * passed + detour) * 0.012)
    // Funds and warrants have no number of shares.
    const usual = security.floating * 2e-5 || security.kind.volume / 100
    const most = usual * fraction(security.seed, moment.dayIndex, salt + 1)
    const volume = Math.ceil(most * passed)
    return [(base + change) / unit, change / unit, percent(change, base), volume, base / unit]
  }
  // Every status besides PRETR and TRADE counts as after the close.
  const section =
    moment.status === 'PRETR'
      ? Section.Before
      : moment.status === 'TRADE'
        ? Section.Open
        : Section.After
  // The early side starts from the previous close and the late one from the last price. Each uses
  // its salt and the next number, so 181 and 183 do not overlap.
  return [
    security.code,
    `${security.market}.${security.type}`,
    section,
    Math.max(1, time % 86_400_000),
    ...side(previous, 181, now - spans[0]!.open + EARLY, EARLY),
    // That evening has not come yet.
    ...(section === Section.After ? side(last, 183, now - spans.at(-1)!.close, LATE) : noSide),
  ]
}

/** Reads a figure of the extended hours for a ranking; nothing for any other field. */
export function extendedReader(field: string) {
  const index = /^(prev|post)_/.test(field) ? fields.indexOf(field) : -1
  if (index < 0) return undefined
  return ({ source, quote: { security } }: Reading) =>
    hasExtendedHours(security) ? extendedRow(source, security)[index]! : NO_VALUE
}

export function extendedTable(source: QuoteSource, keys: string[]) {
  const rows = keys.flatMap((key) => {
    const security = source.market.universe.find(key)
    return security && hasExtendedHours(security)
      ? [[key, extendedRow(source, security)] as const]
      : []
  })
  return { fields, ...Object.fromEntries(rows) }
}

export const extendedHours: Answer = (source, params) => ({
  data: { snapshot_prepost: extendedTable(source, list(params, 'en_prod_code')) },
})

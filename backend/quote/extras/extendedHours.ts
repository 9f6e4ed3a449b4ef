import { NO_VALUE } from '@/contract/security'
import { list } from '../../http/call'
import { unitOf } from '../../market/history/closes'
import { fraction } from '../../market/random'
import type { Security } from '../../market/security'
import type { Reading } from '../fields'
import { percent } from '../numbers'
import type { Answer } from '../routes'
import type { QuoteSource } from '../source'

const fields = (
  'prod_code hq_type_code trade_section data_timestamp prev_last_px prev_change prev_change_rate ' +
  'pre_volume prev_preclose_px post_last_px post_change post_change_rate post_volume post_preclose_px'
).split(' ')

const Section = { Before: 1, Open: 2, After: 3 } as const

const noSide = [NO_VALUE, NO_VALUE, NO_VALUE, NO_VALUE, NO_VALUE]

/** Trades before the opening and after the close, as US shares have them. */
function extendedRow({ market }: QuoteSource, security: Security) {
  const { moment, previous, last, time } = market.quote(security)
  const unit = unitOf(security)
  const side = (base: number, salt: number) => {
    const change = Math.round(base * (fraction(security.seed, moment.dayIndex, salt) - 0.5) * 0.012)
    const volume = Math.round(
      security.floating * 2e-5 * fraction(security.seed, moment.dayIndex, salt + 1),
    )
    return [(base + change) / unit, change / unit, percent(change, base), volume, base / unit]
  }
  const section =
    moment.status === 'PRETR'
      ? Section.Before
      : moment.status === 'TRADE'
        ? Section.Open
        : Section.After
  return [
    security.code,
    `${security.market}.${security.type}`,
    section,
    Math.max(1, time % 86_400_000),
    ...side(previous, 181),
    // That evening has not come yet.
    ...(section === Section.After ? side(last, 183) : noSide),
  ]
}

/** Reads one of these figures for a ranking; nothing for any other field. */
export function extendedReader(field: string) {
  const index = /^(prev|post)_/.test(field) ? fields.indexOf(field) : -1
  if (index < 0) return undefined
  return ({ source, quote }: Reading) => extendedRow(source, quote.security)[index]!
}

export function extendedTable(source: QuoteSource, keys: string[]) {
  const rows = keys.flatMap((key) => {
    const security = source.market.universe.find(key)
    return security ? [[key, extendedRow(source, security)] as const] : []
  })
  return { fields, ...Object.fromEntries(rows) }
}

export const extendedHours: Answer = (source, params) => ({
  data: { snapshot_prepost: extendedTable(source, list(params, 'en_prod_code')) },
})

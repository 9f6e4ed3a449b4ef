import { text, type Params } from '../../http/call'
import { spansOf, stampOf } from '../../market/time/moments'
import { tradeRules } from '../../market/time/rules'
import type { HistoryTable } from '../historyTable'
import { round } from '../numbers'
import { dayIndexOf, type QuoteSource } from '../source'

/** Points travel under the names of ticks, whichever fields were asked for. */
const fields = ['business_time', 'hq_px', 'business_amount', 'business_count']

/** The points of a curve's last release until the day asked for; nothing if the code is no such curve. */
export function releasedCurve(source: QuoteSource, params: Params): HistoryTable | undefined {
  const key = text(params, 'prod_code')
  const curve = source.market.universe.find(key)
  const points = curve?.pricing?.().points
  if (!curve || !points) return undefined
  const date = text(params, 'start_date_time').slice(0, 8)
  const release = spansOf(tradeRules[curve.kind.rule], dayIndexOf(source, curve, { date }))[0]!
  const rows = points(release.close).map((point) => [
    stampOf(release.open),
    round(point.rate),
    Math.round(point.factor * 1e6),
    point.date,
  ])
  return { fields, [key]: rows }
}

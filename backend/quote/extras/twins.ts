import { list, number, text } from '../../http/call'
import { shownPrice, type Market } from '../../market'
import { keyOf, type Security } from '../../market/security'
import { percent } from '../numbers'
import type { Answer } from '../routes'
import { findAsked } from '../source'

/** Companies that are listed twice: by the A share's key, its H and its B share. */
interface Twins {
  H?: Security
  B?: Security
}

const held = new WeakMap<Market, Map<string, Twins>>()

function twinsOf(market: Market): Map<string, Twins> {
  let twins = held.get(market)
  if (!twins) {
    held.set(market, (twins = new Map()))
    for (const security of market.universe.all) {
      const kind = security.market === 'XHKG-M' ? 'H' : security.type === 'ESB' ? 'B' : undefined
      if (!kind || !security.underlying) continue
      twins.set(security.underlying, { ...twins.get(security.underlying), [kind]: security })
    }
  }
  return twins
}

/** The twin of each share: its code with the market second, its market third. */
export const twinCodes: Answer = (source, params) => {
  const kind = text(params, 'filter') as keyof Twins
  const table: Record<string, unknown> = {
    fields: ['prod_code', 'hq_type_code', 'underlying_type'],
  }
  for (const { key, security } of findAsked(source, list(params, 'en_prod_code'))) {
    const twin = twinsOf(source.market).get(key)?.[kind]
    const underlying = twin ? [kind, keyOf(twin), twin.market] : []
    table[key] = [security.code, `${security.market}.${security.type}`, underlying]
  }
  return { data: table }
}

/** The pair that turns a twin's price into yuan, by its market. */
const pairs: Record<string, string> = { 'XHKG-M': 'HKDCNY', XSHG: 'USDCNY', XSHE: 'HKDCNY' }

/** 1 A over B, 2 A over H, 3 H over A, in per cent. */
export const premiumRates: Answer = (source, params) => {
  const type = number(params, 'qsp_premium_query_type', 1)
  const isDown = number(params, 'sort_type', 1) === 1
  const price = (security: Security) => shownPrice(source.market.quote(security))
  const now = Math.floor(source.market.clock.now() / 60_000)
  const yuan = ({ market }: Security) => source.market.models.currencies.spot(pairs[market]!)(now)
  const rows = findAsked(source, list(params, 'en_prod_code')).map(({ key, security }) => {
    const twin = twinsOf(source.market).get(key)?.[type === 1 ? 'B' : 'H']
    const own = price(security)
    const other = twin ? price(twin) * yuan(twin) : 0
    const premium_rate = type === 3 ? percent(other - own, own) : percent(own - other, other)
    return {
      prod_code: security.code,
      hq_type_code: security.market,
      underlying_grp: twin ? [{ prod_code: twin.code, premium_rate }] : [],
    }
  })
  const rate = (row: (typeof rows)[number]) => row.underlying_grp[0]?.premium_rate ?? -Infinity
  rows.sort((a, b) => (isDown ? rate(b) - rate(a) : rate(a) - rate(b)))
  return { data: { qsp_ab_premium: rows } }
}

import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { depthFields } from '../fields/orderBook'
import { rootOf } from '../market/tableMarkets'
import { percentOf } from '../market/values'
import { words } from '../words'

/** A record that names its market: either alone or in front of its type. */
export type MarketRecord = { finance_mic?: string; hq_type_code?: string }

export const marketOf = ({ finance_mic, hq_type_code = '' }: MarketRecord) =>
  finance_mic || rootOf(hq_type_code)

/** Markets where a price may well be 0. */
const zeroPriceMarkets = new Set(
  words('CFETS RDNQ MMCFES BONDCFES FXCFES TQRM-DIS TQRM-IPS TQRM-SPD'),
)

const quotedThere = new Set(
  words(`
    last_px business_final_px preclose_px open_px high_px low_px close_px buy_price
    business_amount business_balance sell_price
  `),
)

const prices = new Set([
  ...words(`
    last_px wavg_px open_px high_px low_px close_px up_px down_px settlement prev_settlement
    preclose_px buy_price sell_price buy_ytm sell_ytm
  `),
  ...Object.keys(depthFields('buy_price', 2, 15)),
  ...Object.keys(depthFields('sell_price', 2, 15)),
])

/** Whether a field's value says anything: a share has no price of 0. */
export function checkDataValidity(field: string, value: unknown, security: MarketRecord): boolean {
  const market = marketOf(security)
  if (value == null || value === '' || value === '--' || !market) return false
  if (zeroPriceMarkets.has(market)) return value !== NO_VALUE || !quotedThere.has(field)
  return !prices.has(field) || (value !== NO_VALUE && Number(value) !== 0)
}

const priceOf = (value: unknown) => (value === NO_VALUE ? NaN : Number(value))

/** Works the change out against the last trade of the day before, where there is one. */
export function handlePxChange(snapshot: Partial<SnapshotRecord>) {
  const base = priceOf(snapshot.business_final_px)
  const change = priceOf(snapshot.last_px) - base
  const isKnown = !Number.isNaN(change)
  Object.assign(snapshot, {
    px_change: isKnown ? change : '--',
    px_change_rate: !isKnown ? '--' : base === 0 ? 0 : percentOf(change, base),
  })
}

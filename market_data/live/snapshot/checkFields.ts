import { NO_VALUE } from '@/contract/security'
import { snapshotFields } from '@/dictionaries/fields/snapshot'
import { words } from '@/dictionaries/words'

type Check = (value: unknown) => unknown

function asNumber(value: unknown) {
  if (typeof value === 'number') return value
  const number = typeof value === 'string' && value.trim() ? Number(value) : NaN
  return Number.isFinite(number) ? number : NO_VALUE
}

const asText: Check = (value) => (typeof value === 'string' ? value : undefined)

function checkGroup(group: unknown) {
  if (!group || typeof group !== 'object') return null
  return Object.fromEntries(
    Object.entries(group).map(([field, value]) => [field, checkField(field, value)]),
  )
}

/** Whatever screens round, colour or count in units is a number, and so is what they compute with. */
const numbers = [
  ...[...snapshotFields]
    .filter(([, info]) => info.valueBrushType || info.useChineseUnit || 'precision' in info)
    .map(([field]) => field),
  ...words(`
    market_date hq_market_date data_timestamp trade_mins tick_size shares_per_hand avg_px
    prev_settlement business_final_px business_count business_amount_am business_balance_am
  `),
]

const checks = new Map<string, Check>([
  ...numbers.map((field) => [field, asNumber] as const),
  ...words('prod_code prod_name hq_type_code trade_status bid_grp offer_grp').map(
    (field) => [field, asText] as const,
  ),
  ['business_data_grp', (groups) => (Array.isArray(groups) ? groups.map(checkGroup) : undefined)],
])

/** A server's value as the type that screens rely on: a number in a text is read, anything else is no value. */
export function checkField(field: string, value: unknown): unknown {
  const check = checks.get(field)
  return check ? check(value) : value
}

import { NO_VALUE } from '@/contract/security'
import { snapshotFields } from '@/dictionaries/fields/snapshot'
import { soundValue } from '@/dictionaries/market/soundRecords'
import { toFigure } from '@/dictionaries/market/values'
import { words } from '@/dictionaries/words'

type Check = (value: unknown) => unknown

const asNumber: Check = (value) => toFigure(value) ?? NO_VALUE

const asText: Check = (value) => (typeof value === 'string' ? value : undefined)

/**
 * A side of the book that nobody offers on any more may have no value, as a sector's best members before the first deal:
 * what stood there before is gone.
 */
const asEntries: Check = (value) => (value === null || value === NO_VALUE ? '' : asText(value))

function checkGroup(group: unknown) {
  if (!group || typeof group !== 'object') return null
  const checked: Record<string, unknown> = {}
  for (const [field, given] of Object.entries(group)) {
    const value = checkField(field, given)
    if (value !== undefined) checked[field] = value
  }
  return checked
}

/** Whatever screens round, colour or count in units is a number, and so is what they compute with. */
const numbers = [
  ...[...snapshotFields]
    .filter(([, info]) => info.valueBrushType || info.useChineseUnit || 'precision' in info)
    .map(([field]) => field),
  ...words(`
    avg_px prev_settlement business_final_px business_count business_amount_am business_balance_am
  `),
]

const checks = new Map<string, Check>([
  ...numbers.map((field) => [field, asNumber] as const),
  // What is not known of a security itself, such as its decimals, is left out: others may know it.
  ...words('market_date hq_market_date data_timestamp trade_mins tick_size shares_per_hand').map(
    (field) => [field, toFigure] as const,
  ),
  ...words('prod_code prod_name hq_type_code trade_status').map(
    (field) => [field, asText] as const,
  ),
  ...words('bid_grp offer_grp rise_grp').map((field) => [field, asEntries] as const),
  ['business_data_grp', (groups) => (Array.isArray(groups) ? groups.map(checkGroup) : undefined)],
])

/**
 * A server's value as the type that screens rely on; nothing for what is not known. A price or an amount without a value
 * says so: pushed, it takes the place of the one before.
 */
export function checkField(field: string, value: unknown): unknown {
  const check = checks.get(field)
  return check ? check(value) : (soundValue(field, value) ?? undefined)
}

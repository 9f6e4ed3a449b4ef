import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { IsFutures } from '@/dictionaries/market/keyTests'
import { isFigure, isGiven } from '@/dictionaries/market/values'
import { words } from '@/dictionaries/words'
import { isMoneyMarket } from './interbankQuotes'
import type { ListedSecurity } from './listedSecurity'
import { offerTypes } from './twinQuotes'

/** A security with the values that quotes have brought; what is missing has not come yet. */
export interface LiveRow extends ListedSecurity {
  /** By column, how its value changed last: 1 rose, 2 fell. Whoever has shown it sets it back to 0. */
  animateColor: Record<string, 0 | 1 | 2>
}

export const toLiveRow = (security: ListedSecurity): LiveRow => ({ ...security, animateColor: {} })

type Read = (quote: SnapshotRecord) => unknown

/** The entries of a level in an order-book text, and their number. */
const levelEntries: Partial<Record<string, number>> = { price: 0, size: 1, ytm: 3 }
const LEVEL = 4

/** Reads one entry without taking the whole text apart. */
function entryAt(text: string, index: number) {
  let start = 0
  for (; index > 0; index--) {
    start = text.indexOf(',', start) + 1
    if (!start) return NO_VALUE
  }
  const end = text.indexOf(',', start)
  const entry = text.slice(start, end < 0 ? undefined : end)
  return entry ? Number(entry) : NO_VALUE
}

const bookOf = (side: string) => (side === 'buy' ? 'bid_grp' : 'offer_grp')

/** "buy_price_2" is the second level's price. Some records name the best prices themselves. */
function levelReader(field: string, side: string, entry: string, level = '1'): Read {
  const group = bookOf(side)
  const index = (Number(level) - 1) * LEVEL + levelEntries[entry]!
  return (quote) => {
    const levels = quote[group]
    return quote[field] ?? (typeof levels === 'string' ? entryAt(levels, index) : undefined)
  }
}

const known = (value: unknown) => (value === NO_VALUE ? undefined : value)

interface WorkedOut {
  /** What an export asks the servers for in place of the column itself. */
  fields: readonly string[]
  read: Read
}

/** A column gets the fields that it names here, and no others. */
const from = <Name extends string>(
  fields: readonly Name[],
  read: (quote: Pick<SnapshotRecord, Name | 'prod_code_all' | 'hq_type_code'>) => unknown,
): WorkedOut => ({ fields, read })

/** Columns that are worked out of the fields of a quote, or show one in another form. */
const workedOut: Partial<Record<string, WorkedOut>> = {
  /** The strongest member of a sector: its code, then its name. */
  rise_grp: from(['rise_grp'], ({ rise_grp }) =>
    typeof rise_grp === 'string' ? rise_grp.split(',')[1] || NO_VALUE : rise_grp,
  ),
  current_amount: from(
    ['current_amount', 'shares_per_hand'],
    ({ current_amount, shares_per_hand, prod_code_all }) => {
      if (!isGiven(current_amount) || current_amount === NO_VALUE) return current_amount
      const lot = IsFutures(prod_code_all as string) ? 1 : shares_per_hand || 1
      return Number(current_amount) / lot
    },
  ),
  speculation_degree: from(['business_amount', 'amount'], ({ business_amount, amount }) => {
    if (!isGiven(business_amount) || !isGiven(amount)) return undefined
    const [dealt, held] = [known(business_amount), known(amount)].map(Number)
    return dealt && held ? dealt / held : NO_VALUE
  }),
  iopv: from(['iopv', 'debt_fund_value'], ({ iopv, debt_fund_value, hq_type_code: type }) => {
    const value = isGiven(debt_fund_value) && !type.endsWith('ETF') ? debt_fund_value : iopv
    return isFigure(value) && type.startsWith('XSHE') ? value / 100 : value
  }),
}

const LEVEL_FIELD = /^(buy|sell)_(price|size|ytm)(?:_(\d+))?$/

function readerOf(field: string): Read {
  const [, side, entry, level] = LEVEL_FIELD.exec(field) ?? []
  return side
    ? levelReader(field, side, entry!, level)
    : (workedOut[field]?.read ?? ((quote) => quote[field]))
}

/** What cells are written and coloured by, whether or not it has a column. */
const references = [
  'preclose_px',
  'preclose_px_ytm',
  'business_final_px',
  'prev_settlement',
  'shares_per_hand',
  'tick_size',
  'trade_status',
  'data_timestamp',
  'display_prod_code',
]

/** What quotes are reshaped from, or cleared by: those of interbank markets, and of bond indices. */
const ingredients = words(`
  hq_type_code market_date data_name business_data_grp last_px px_change px_change_rate avg_px_rate
  business_amount
`)

/** The fields to ask a snapshot for, so that it fills these columns as a push does. */
export function quoteFieldsFor(ids: readonly string[]): string[] {
  const shown = ids
    .filter((id) => id !== 'index')
    .flatMap((id) => {
      const side = LEVEL_FIELD.exec(id)?.[1]
      return side ? bookOf(side) : (workedOut[id]?.fields ?? id)
    })
  return [...new Set([...shown, ...references, ...ingredients])]
}

export interface WrittenField {
  id: string
  /** Changes of the field are noted in `animateColor`. */
  backgroundRemind?: unknown
}

/** What twins told last: it stands where a security's own book is empty. Rows outlive their writers. */
const offers = new WeakMap<LiveRow, SnapshotRecord>()

/**
 * Writes quotes into rows, as far as the fields need them; without a quote, that the row's figures are out of date. The
 * fields of a row's second security, and all that it knows of that, carry a prefix.
 */
export function quoteWriter(fields: readonly WrittenField[], prefix = '') {
  const own = fields
    .filter(({ id }) => id !== 'index' && !id.includes('prod_code'))
    .map(({ id, backgroundRemind }) => {
      const field = id.slice(prefix.length)
      return { id, field, read: readerOf(field), isWatched: !!backgroundRemind }
    })
  const kept = references.map((name) => ({ name, id: prefix + name }))
  const typeId = `${prefix}hq_type_code`
  const outdatedId = `${prefix}is_outdated`

  return (row: LiveRow, quote?: SnapshotRecord) => {
    row[outdatedId] = !quote
    if (!quote) return
    const { hq_type_code: type } = quote
    const flashes = !isMoneyMarket(type)
    if (offerTypes.has(type)) offers.set(row, quote)
    for (const { id, field, read, isWatched } of own) {
      const value = read(quote)
      if (!isGiven(value)) continue
      const next = known(value === NO_VALUE ? (offers.get(row)?.[field] ?? value) : value)
      const last = row[id]
      if (next === last) continue
      row[id] = next
      if (isWatched && flashes && typeof next === 'number' && typeof last === 'number')
        row.animateColor[id] = next > last ? 1 : 2
    }
    for (const { name, id } of kept) if (isGiven(quote[name])) row[id] = known(quote[name])
    if (!row[typeId]) row[typeId] = type.slice(type.indexOf('.') + 1)
  }
}

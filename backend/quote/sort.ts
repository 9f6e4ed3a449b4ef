import { NO_VALUE } from '@/contract/security'
import { words } from '@/dictionaries/words'
import { list, number, text, type Params } from '../http/call'
import { buildDays } from '../market/buildDays'
import { AssetClass, assetClassOf, type Security } from '../market/security'
import { blockMembers } from './blocks'
import { columnValues } from './rankings'
import {
  findAsked,
  ownKey,
  securitiesOf,
  snapshotTable,
  type Asked,
  type QuoteSource,
} from './source'

/** Names that ask for the order of the list itself. */
const listOrder = new Set(['', 'rinking', 'index'])

const { Share, Fund, Bond, Currency } = AssetClass

/**
 * Most lists begin with what matters most, or is the newest. They are asked for "by code" and mean that order. From
 * above, or of securities that the request names, the codes themselves are meant; and always in these classes.
 */
const listedByCode: Record<'block' | 'market', readonly number[]> = {
  block: [Share, Fund, Bond, Currency],
  market: [Currency],
}

type ListKind = keyof typeof listedByCode | 'named'

const standsInOrder = (kind: ListKind, [first]: readonly Asked[]) =>
  kind !== 'named' && !!first && !listedByCode[kind].includes(assetClassOf(first.security))

/** What has no value stands last, whichever way the others go. */
const last = Number.POSITIVE_INFINITY

function byCode(asked: readonly Asked[], isDown: boolean) {
  const upwards = asked.toSorted((a, b) => (a.key < b.key ? -1 : 1))
  return isDown ? upwards.reverse() : upwards
}

const hasValue = (value: unknown) => value !== NO_VALUE && value !== ''

/** Numbers that stand for the values in their order: texts count by their place in the alphabet. */
function sortKeys(values: readonly unknown[]): (value: unknown) => number {
  const known = values.filter(hasValue)
  if (!known.some((value) => Number.isNaN(Number(value)))) return Number
  const texts = [...new Set(known.map(String))].sort()
  const order = new Map(texts.map((value, index) => [value, index]))
  return (value) => order.get(String(value))!
}

/** Ranks by one field, of the quote or of one of its groups. Only the wanted rows are ever written out. */
export function rank(
  source: QuoteSource,
  asked: readonly Asked[],
  field: string,
  isDown: boolean,
  businessType = 0,
): readonly Asked[] {
  if (listOrder.has(field)) return asked
  if (field === 'prod_code') return byCode(asked, isDown)
  const direction = isDown ? -1 : 1
  const values = columnValues(source, asked, field, businessType)
  const keyOf = sortKeys(values)
  const keys = Float64Array.from(values, (value) =>
    hasValue(value) ? keyOf(value) * direction : last,
  )
  const order = Uint32Array.from(asked, (_, index) => index)
  order.sort((a, b) => keys[a]! - keys[b]! || a - b)
  return Array.from(order, (index) => asked[index]!)
}

/** What a list answers when no fields are named; the members of a family also tell what they are. */
function usualFields([first]: readonly Asked[]): string[] {
  const own = first?.security.pricing?.().fields
  return [
    'prod_code',
    'hq_type_code',
    ...(own ? ['prod_name', 'last_px', 'market_date', ...Object.keys(own)] : []),
  ]
}

function page(source: QuoteSource, params: Params, asked: readonly Asked[], kind: ListKind) {
  // Lists of bonds send the lowest bit, and want all their members.
  const mask = BigInt(text(params, 'special_marker') || 0) & ~1n
  const wanted = mask
    ? asked.filter(({ security }) => (BigInt(security.marker) & mask) !== 0n)
    : asked
  const isDown = number(params, 'sort_type') === 1
  const businessType = number(params, 'sort_business_index')
  const field = text(params, 'sort_field_name')
  const ranked =
    field === 'prod_code' && !isDown && standsInOrder(kind, wanted)
      ? wanted
      : rank(source, wanted, field, isDown, businessType)
  const start = number(params, 'start_pos')
  const rows = ranked.slice(start, start + number(params, 'data_count', 10_000))
  const fields = list(params, 'fields')
  return snapshotTable(source, rows, fields.length ? fields : usualFields(rows))
}

type FindAsked = (source: QuoteSource, params: Params) => readonly Asked[]

const askedOfMarkets: FindAsked = (source, params) => {
  const markets = list(params, 'en_hq_type_code')
  return markets.length
    ? securitiesOf(source, markets)
    : findAsked(source, list(params, 'en_prod_code'))
}

const askedOfBlock: FindAsked = (source, params) => {
  const members = new Set(
    list(params, 'prod_code').flatMap((code) => [...blockMembers(source, code)]),
  )
  return [...members].map(ownKey)
}

export function sortSecurities(source: QuoteSource, params: Params) {
  const kind = list(params, 'en_hq_type_code').length ? 'market' : 'named'
  return page(source, params, askedOfMarkets(source, params), kind)
}

export const sortBlock = (source: QuoteSource, params: Params) =>
  page(source, params, askedOfBlock(source, params), 'block')

/** Columns that take a whole year, all deals of the day or all dividends the first time. */
const dearColumns = new Set(
  words(`
    w52_high_px w52_low_px business_count business_amount_in business_amount_out issue_px
    dividend_ratio
  `),
)

/** The first ranking of a day builds the day of each security, and reads what is dear. */
const preparing = (find: FindAsked) => (source: QuoteSource, params: Params) => {
  const field = text(params, 'sort_field_name')
  const securities = find(source, params).map(({ security }) => security)
  const read = (security: Security) => columnValues(source, [ownKey(security)], field, 0)
  return buildDays(source.market, securities, dearColumns.has(field) ? read : undefined)
}

export const prepareSort = preparing(askedOfMarkets)
export const prepareBlockSort = preparing(askedOfBlock)

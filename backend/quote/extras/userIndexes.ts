import { calendarOf, dayOfDate } from '../../market/calendar'
import { regionOf } from '../../market/closes'
import { hashText } from '../../market/random'
import { kinds, type Security } from '../../market/security'
import type { RecordStore } from '../../records/store'
import { fieldReader } from '../fields'
import { fieldsOfSet } from '../fieldSets'
import { readingOf, type QuoteSource } from '../source'
import { openRecord } from './userRecords'

/** The market of the indexes that users build for themselves; their codes are record ids. */
export const userIndexMarket = 'XUDQ-I'

interface IndexRecord {
  prod_codes: string[]
  /** 1 equal weights, 2 by all shares, 3 and 4 by floating ones. */
  calc_type: number
  calc_base_date: string
  /** The largest weight of a member, 0 for no cap. */
  calc_weight_high: number
}

/** The value of an index on its base date. */
const baseValue = 1000

/** Cuts weights at a cap and hands what is left to the others, until none is above it. */
function capped(weights: number[], cap: number): number[] {
  const total = weights.reduce((sum, weight) => sum + weight, 0)
  let shares = weights.map((weight) => weight / total)
  if (!cap || cap * shares.length <= 1) return cap ? shares.map(() => 1 / shares.length) : shares
  for (
    let round = 0;
    round < shares.length && shares.some((share) => share > cap + 1e-9);
    round++
  ) {
    const free = shares.filter((share) => share < cap).reduce((sum, share) => sum + share, 0)
    const over = shares.reduce((sum, share) => sum + Math.max(0, share - cap), 0)
    shares = shares.map((share) => (share >= cap ? cap : share * (1 + over / free)))
  }
  return shares
}

const weightOf = ({ shares, floating, base }: Security, type: number) =>
  type === 1 ? 1 : base * (type === 2 ? shares : floating)

function buildIndex(source: QuoteSource, id: string, name: string, record: IndexRecord) {
  const { universe, closes } = source.market
  const members = record.prod_codes.flatMap((key) => universe.find(key) ?? [])
  const weights = capped(
    members.map((member) => weightOf(member, record.calc_type)),
    record.calc_weight_high,
  )
  const day = dayOfDate(Number(record.calc_base_date))
  const parts = members.map((member, place) => {
    const price = closes.closeOf(member, calendarOf(regionOf(member)).indexAt(day))
    return { member, factor: (weights[place]! * baseValue * 100) / price }
  })
  return {
    code: id,
    market: userIndexMarket,
    type: 'MRI',
    name,
    kind: kinds.index,
    base: baseValue,
    seed: hashText(id),
    id,
    gilCode: '',
    category: 301,
    marker: 0,
    listed: day,
    shares: 0,
    floating: 0,
    industry: -1,
    region: -1,
    concepts: [],
    parts: () => parts,
  }
}

/** Lets the market know the users' own indexes as soon as one is asked for. */
export function serveUserIndexes(source: QuoteSource, store: RecordStore) {
  source.market.universe.findLate = (key) => {
    const [id = '', market] = key.split('.')
    const record = market === userIndexMarket ? store.find(id) : undefined
    const body = record && openRecord<IndexRecord>(record.value)
    return body ? buildIndex(source, id, record.name, body) : undefined
  }
}

/** The quote of an index as its subscribers read it. */
export function userIndexRow(source: QuoteSource, key: string) {
  const security = source.market.universe.find(key)
  if (!security) return undefined
  const reading = readingOf(source, { key, security })
  const row = Object.fromEntries(
    fieldsOfSet('index').map((name) => [name, fieldReader(name)(reading)]),
  )
  return { ...row, px_precision: security.kind.decimals, hq_type_code: security.market }
}

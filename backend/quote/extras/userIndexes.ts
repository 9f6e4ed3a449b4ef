import type { Market } from '../../market'
import { unitOf } from '../../market/history/closes'
import { kinds } from '../../market/kinds'
import { hashText } from '../../market/random'
import type { Security } from '../../market/security'
import { freeFloatOf } from '../../market/shares'
import { calendarOf, dateOfDay, dayOfDate } from '../../market/time/calendar'
import type { RecordStore } from '../../records/store'
import { asSent } from '../asSent'
import { fieldReader } from '../fields'
import { fieldsOfSet } from '../fieldSets'
import { userIndexMarket } from '../numbers'
import { readingOf, type QuoteSource } from '../source'
import { keptBaseDate } from './baseDays'
import { openRecord } from './userRecords'

interface IndexRecord {
  prod_codes: string[]
  /** 1 equal weights, 2 by all shares, 3 by floating and 4 by freely floating ones. */
  calc_type: number
  calc_base_date: string
  /** The largest weight of a member, 0 for no cap. */
  calc_weight_high: number
  /** The value on the base date. */
  base_point?: number
}

const USUAL_BASE = 1000

/** The rights of so many trading days to come are known to an index. */
const RIGHTS_AHEAD = 60

/** A year of minutes takes some 10 ms for each member: the old days of more than these go as a sector index's do. */
const MOST_ALWAYS_SUMMED = 20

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

/** The shares that count, by the method. */
const countedShares: Record<number, (member: Security) => number> = {
  2: ({ shares }) => shares,
  3: ({ floating }) => floating,
  4: freeFloatOf,
}

/** A member as the index has held it since the base day. */
function holdingOf({ closes, moment }: Market, member: Security, baseDay: number) {
  const lastKnown = moment(member).dayIndex + RIGHTS_AHEAD
  const rights = closes.rightsBetween(member, baseDay + 1, lastKnown + 1) ?? []
  // What a right takes off the price is held in more shares, so that the day does not move the index.
  const steps = rights.map(({ dayIndex }) => ({
    dayIndex,
    growth: closes.closeOf(member, dayIndex - 1) / closes.previousClose(member, dayIndex),
  }))
  return {
    member,
    price: closes.closeOf(member, baseDay),
    growthUntil: (day: number) =>
      steps.reduce((all, step) => (step.dayIndex <= day ? all * step.growth : all), 1),
  }
}

type Store = Pick<RecordStore, 'find' | 'list' | 'add'>

function buildIndex(
  { market }: QuoteSource,
  store: Store,
  id: string,
  name: string,
  record: IndexRecord,
) {
  const members = record.prod_codes.flatMap((key) => market.universe.find(key) ?? [])
  if (!members.length) return undefined
  const { days, indexAt } = calendarOf('china')
  // The user's calendar may be ahead of the market's, and a base needs a close.
  const lastClosed = market.moment(members[0]!).dayIndex - 1
  const closedAt = (date: number) => Math.min(lastClosed, indexAt(dayOfDate(date)))
  const asked = record.calc_base_date
  const usable = dateOfDay(days[closedAt(Number(asked))]!)
  const baseDay = closedAt(keptBaseDate(store, id, asked, usable))
  const base = record.base_point || USUAL_BASE

  const holdings = members.map((member) => holdingOf(market, member, baseDay))
  const sharesOf = countedShares[record.calc_type]
  const weights = capped(
    holdings.map(({ member, price }) =>
      sharesOf ? (price / unitOf(member)) * sharesOf(market.issued(member, baseDay)) : 1,
    ),
    record.calc_weight_high,
  )
  const level = base * 10 ** kinds.index.decimals
  const parts = (day = baseDay) =>
    holdings.map(({ member, price, growthUntil }, position) => ({
      member,
      factor: ((weights[position]! * level) / price) * growthUntil(day),
    }))
  return {
    code: id,
    market: userIndexMarket,
    type: 'MRI',
    name,
    kind: kinds.index,
    base,
    seed: hashText(id),
    id,
    gilCode: '',
    category: 301,
    marker: 0,
    listed: days[baseDay]!,
    shares: 0,
    floating: 0,
    industry: -1,
    region: -1,
    concepts: [],
    parts,
    isAlwaysSummed: members.length <= MOST_ALWAYS_SUMMED,
  }
}

/** Lets the market know the users' own indexes as soon as one is asked for. */
export function serveUserIndexes(source: QuoteSource, store: Store) {
  source.market.universe.findLate = (key) => {
    const [id = '', market] = key.split('.')
    const record = market === userIndexMarket ? store.find(id) : undefined
    const body = record && openRecord<IndexRecord>(record.value)
    return record && body?.prod_codes ? buildIndex(source, store, id, record.name, body) : undefined
  }
}

/** The quote of an index as its subscribers read it. */
export function userIndexRow(source: QuoteSource, key: string) {
  const security = source.market.universe.find(key)
  if (!security) return undefined
  const reading = readingOf(source, { key, security })
  const row = Object.fromEntries(
    fieldsOfSet('index').map((name) => [name, asSent(name, fieldReader(name)(reading))]),
  )
  return { ...row, px_precision: security.kind.decimals, hq_type_code: security.market }
}

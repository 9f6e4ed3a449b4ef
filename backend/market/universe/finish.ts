/*
 * Turns a draft, which may leave much unsaid, into a complete security. Gaps are filled from a
 * seed made of the market's seed, the code and the market, so the same input gives the same
 * security again. Values that the draft states win over drawn ones, except that the marker of a
 * share is added to.
 */
import { gilCodeMap } from '@/dictionaries/codes/gilCodes'
import { deviation, fraction, hash, hashText } from '../random'
import type { Security } from '../security'
import { dayOfDate, orNextOpen } from '../time/calendar'
import { kindOf, type Draft } from './draft'
import { shareMarker } from './markers'
import { lastDay } from './newShares'
import { concepts, regions } from './sectors'

const isShare = (draft: Draft) =>
  draft.industry !== undefined &&
  (draft.category < 104 || draft.category === 106 || draft.category === 107)

/**
 * One array serves all securities that are no shares, so it must not be changed in place.
 */
const none: number[] = []

const conceptsOf = (own: number) => [
  hash(own, 57) % concepts.length,
  hash(own, 58) % concepts.length,
  hash(own, 59) % concepts.length,
]

const firstDay = dayOfDate(20040101)

/** Kinds that came to the exchanges later than the others. */
const beginnings: Partial<Record<string, number>> = {
  KSH: 20190722,
  LXJJ: 20190722,
  'EM.LOF': 20041220,
  'EM.ETF': 20050223,
  'CB.RET': 20210621,
}

function listingDay({ listed, industry, type }: Draft, own: number, present: number): number {
  if (listed) return listed
  const beginning = beginnings[type]
  if (industry === undefined && !beginning) return firstDay
  const today = Math.min(present, lastDay)
  // Most securities have been listed for long, and a few came every month.
  const age = fraction(own, 53)
  const oldest = beginning ? dayOfDate(beginning) : firstDay
  // The root pushes dates towards the beginning: an age of 0.25 becomes 0.5, half way back, so
  // only draws below a quarter land in the newer half.
  return orNextOpen(Math.floor(today - (today - oldest) * Math.sqrt(age)))
}

/** Makes a security of what its list says about it. */
export function finish(draft: Draft, index: number, seed: number, today: number): Security {
  const { code, market, type } = draft
  // The place in the list is left out, so adding securities before this one does not change its
  // chances.
  const own = hash(seed, hashText(`${code}.${market}`))
  const share = isShare(draft)
  // The exponential keeps the count positive around 600 million: a deviation of 1 gives about 1.48
  // billion. Without an industry or a stated count it is 0, and so is the floating part.
  const shares =
    draft.shares ??
    (draft.industry === undefined ? 0 : Math.round(6e8 * Math.exp(deviation(own, 54) * 0.9)))
  // The default id comes from the index: 5 gives "1000005". Reordering drafts therefore changes
  // ids.
  return {
    index,
    code,
    market,
    type,
    name: draft.name,
    kind: kindOf(draft),
    tradeOn: undefined,
    base: draft.base,
    seed: own,
    id: draft.id ?? String(1_000_000 + index),
    gilCode: draft.gilCode ?? `${code}.${gilCodeMap[market]?.marketCode ?? market}`,
    category: draft.category,
    marker: Number(draft.marker ?? 0) + (share ? shareMarker(draft, own) : 0),
    listed: listingDay(draft, own, today),
    shares,
    floating: Math.round(shares * (0.45 + fraction(own, 55) * 0.55)),
    industry: draft.industry ?? -1,
    region: share ? (draft.region ?? hash(own, 56) % regions.length) : -1,
    concepts: share ? (draft.concepts ?? conceptsOf(own)) : none,
    underlying: draft.underlying,
    expiry: draft.expiry,
    strike: draft.strike,
    call: draft.call,
    parts: draft.parts,
    bond: draft.bond,
    fund: draft.fund,
    pricing: undefined,
    record: undefined,
  }
}

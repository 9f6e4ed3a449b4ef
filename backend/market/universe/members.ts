/*
 * Turns a family's members into drafts and gives their prices a lever that can move them.
 * pricingOf defers the work until the pricing is asked for, and withLever then wraps the price
 * series so that they add the lever's value at each minute. companionOf hands on the security's
 * pricing, so that both records move together.
 */
import { once } from '@/dictionaries/once'
import { Lever } from '../models/lever'
import type { Series } from '../models/walk'
import type { Security } from '../security'
import type { Draft } from './draft'
import type { Family, Member, Pricing } from './family'

/** Gives a pricing that names no lever one of its own. */
function withLever(pricing: Pricing): Pricing & { lever: Lever } {
  // A pricing with its own lever is taken as it is: none of its series is wrapped.
  if (pricing.lever) return { ...pricing, lever: pricing.lever }
  const lever = new Lever()
  // Remembers the wrapper of each series, so one that serves as both price and settlement remains
  // one and the same function.
  const moved = new Map<Series, Series>()
  const move = (series: Series) => {
    if (!moved.has(series)) moved.set(series, (minute) => series(minute) + lever.at(minute))
    return moved.get(series)!
  }
  const groups =
    pricing.groups &&
    Object.fromEntries(
      Object.entries(pricing.groups).map(([type, one]) => [type, one && move(one)]),
    )
  // These go through without the lever. Fields are copied by name, so a new field of Pricing must
  // be added here and below, or this branch drops it.
  const { holds, issuedAt, fields, sizes, groupFields, points, tallies, contracts } = pricing
  const price = move(pricing.price)
  const settlement = pricing.settlement && move(pricing.settlement)
  return {
    price,
    settlement,
    lever,
    holds,
    issuedAt,
    groups,
    fields,
    sizes,
    groupFields,
    points,
    tallies,
    contracts,
  }
}

export const draftOf = (family: Family, member: Member): Draft =>
  Object.assign(
    {
      market: family.market,
      type: family.type,
      kind: family.kind,
      category: family.category,
      base: 0,
    },
    member,
  )

/**
 * Each run of withLever may create a new lever, so the call goes through once.
 */
export function pricingOf({ pricing }: Member): Security['pricing'] {
  return pricing && once(() => withLever(pricing()))
}

/** A member's companion record: it is the member, and shares its lever, but for what it names. */
export function companionOf(
  member: Member,
  security: Security,
  ending: string,
): Member | undefined {
  const changes = member.companions?.()[ending]
  if (!changes) return undefined
  // A code that does not end in .T stays unchanged. The changes are spread last, so they may
  // replace even the code and the pricing.
  const code = member.code.replace(/\.T$/, ending)
  return { ...member, code, pricing: security.pricing, companions: undefined, ...changes }
}

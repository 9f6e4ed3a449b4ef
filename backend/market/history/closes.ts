import type { Series } from '../models/walk'
import { deviation } from '../random'
import { isIndex, type Part, type Security } from '../security'
import { onStep } from '../steps'
import { minuteAfter } from '../time/moments'
import { beijingSpans } from '../time/timeline'
import { lastDealOf } from '../trading/deals'
import { isLatecomer } from '../universe/newShares'
import { createExRights, isOpenEnd, referencePrice, yearLength } from './exRights'
import { createReturns } from './returns'
import { FREE_DAYS, lastTradedIndex, listingIndex } from './tradedDays'

/**
 * The closing prices of all days. Years of a security's history are parted into blocks whose ends are
 * known at once; the days of a block lead from one end to the other and are computed when asked for.
 * Prices are whole numbers of the smallest change.
 */
const blockLength = 256

/** The block in which prices are near a security's base price. */
const presentBlock = 22

interface Block {
  /** Prices after each day; the first is the close of the block before. */
  closes: Int32Array
  lastUse: number
}

/** What a price of 1 is as the market counts prices: in whole numbers of their smallest change. */
export const unitOf = ({ kind }: Security) => (kind.tick ? 1 / kind.tick : 10 ** kind.decimals)

/** Highest and lowest price that the limit allows, from the previous close. */
export function limitsOf(security: Security, previous: number): [down: number, up: number] {
  const part = security.kind.limit / 100
  if (!part) return [security.kind.isSigned ? -Infinity : 1, Infinity]
  return [Math.max(1, Math.round(previous * (1 - part))), Math.round(previous * (1 + part))]
}

/** From this block on the broad indices are made of their members' days. */
const FIRST_OF_MEMBERS = presentBlock - 1

/** The last days of a block keep its end within reach of their limits. */
const HOMEWARD_DAYS = 8

export type Closes = ReturnType<typeof createCloses>

export function createCloses(
  seed: number,
  /** The shares behind an index. */
  membersOf: (index: Security) => readonly Security[],
) {
  const exRights = createExRights(
    (security, year) =>
      priceAt(security, Math.round((year * yearLength) / blockLength)) / unitOf(security),
  )
  const blocks = new Map<number, Block>()
  let use = 0

  const { marketReturnsOf, fillReturns } = createReturns(seed)

  /** How far open-end funds are from their base price, as logarithms, for each of them has begun at one yuan. */
  const shifts = new Map<number, number>()
  function shiftOf(security: Security): number {
    const known = isOpenEnd(security) ? shifts.get(security.index) : 0
    if (known !== undefined) return known
    shifts.set(security.index, 0)
    const first = listingIndex(security)
    // The fund's dividends come later, and are judged by prices that are not known yet.
    const closes = buildBlock(security, Math.floor(first / blockLength), [])
    const shift = Math.log(unitOf(security) / closes[(first % blockLength) + 1]!)
    shifts.set(security.index, shift)
    return shift
  }

  /** The logarithm of the price at the beginning of a block: it wanders around the base price. */
  function anchor(security: Security, block: number): number {
    const { volatility, beta } = security.kind
    const step = (Math.hypot(volatility, beta * 0.8) / 100) * Math.sqrt(blockLength) * 0.55
    const wander = (at: number) => {
      let sum = 0
      let weight = 1
      for (let back = 0; back < 12; back++) {
        sum += weight * deviation(security.seed, at - back, 74)
        weight *= 0.82
      }
      return sum
    }
    const base = Math.log(security.base * unitOf(security)) + shiftOf(security)
    return base + step * (wander(block) - wander(presentBlock))
  }

  const priceAt = (security: Security, block: number) =>
    onStep(security, Math.max(1, Math.round(Math.exp(anchor(security, block)))))

  /** A block's returns, before they are led to its end. */
  const returns = new Float64Array(blockLength)

  /** All days of a block hang together: who comes in the middle of one joins with the next. */
  const isMemberFrom = (share: Security, first: number) =>
    !isLatecomer(share) || listingIndex(share) + FREE_DAYS <= first

  /** An index does what its members do on the whole. */
  function fillReturnsOfMembers(members: readonly Security[], block: number) {
    const first = block * blockLength
    const moves = new Float64Array(blockLength)
    let all = 0
    for (const member of members) {
      const closes = blockOf(member, block)
      const unit = unitOf(member)
      const weight = (closes[0]! / unit) * member.floating
      const rights = exRights.rightsBetween(member, first, first + blockLength)
      const listed = member.region >= 0 ? listingIndex(member) - first : -FREE_DAYS
      all += weight
      for (let i = 0; i < blockLength; i++) {
        const before = closes[i]!
        // A new share joins once it has found its price.
        if (closes[i + 1] === before || (i >= listed && i < listed + FREE_DAYS)) continue
        const right = rights?.find(({ dayIndex }) => dayIndex === first + i)
        const base = right ? referencePrice(before, unit, right) : before
        moves[i]! += weight * (closes[i + 1]! / base - 1)
      }
    }
    let sum = 0
    for (let i = 0; i < blockLength; i++) sum += returns[i] = moves[i]! / all
    return { days: blockLength, sum }
  }

  function buildBlock(
    security: Security,
    block: number,
    // Rights come first: their prices may ask for other blocks, which are made in the same place.
    rights = exRights.rightsBetween(security, block * blockLength, (block + 1) * blockLength),
  ): Int32Array {
    const { kind } = security
    const first = block * blockLength
    const end = priceAt(security, block + 1)
    const target = Math.log(end)
    const unit = unitOf(security)
    const freeFrom = security.region >= 0 ? listingIndex(security) : Infinity
    const closes = new Int32Array(blockLength + 1)
    closes[0] = priceAt(security, block)
    // Nobody deals in fear: it has a mood of its own.
    const isOfMembers = isIndex(security) && kind.volume > 0 && block >= FIRST_OF_MEMBERS
    const members = isOfMembers ? membersOf(security).filter((one) => isMemberFrom(one, first)) : []
    let { days: daysLeft, sum: ahead } = members.length
      ? fillReturnsOfMembers(members, block)
      : fillReturns(returns, security, first)
    for (let i = 0; i < blockLength; i++) {
      const dayIndex = first + i
      const right = rights?.find((one) => one.dayIndex === dayIndex)
      const base = right ? referencePrice(closes[i]!, unit, right) : closes[i]!
      const change = returns[i]!
      if (change === 0) {
        closes[i + 1] = base
        continue
      }
      const drift = (target - Math.log(base) - ahead) / daysLeft
      ahead -= change
      daysLeft--
      let price = onStep(security, Math.round(base * Math.exp(change + drift)))
      // The next block begins with this one's end.
      if (kind.limit && daysLeft < HOMEWARD_DAYS) {
        const reach = (1 + kind.limit / 110) ** daysLeft
        price = Math.round(Math.min(end * reach, Math.max(end / reach, price)))
      }
      // Most days stay so far from their limits that nobody need compute these.
      if (Math.abs(price - base) * 200 > base * kind.limit) {
        const isFreeDay = dayIndex >= freeFrom && dayIndex < freeFrom + FREE_DAYS
        const [down, up] = isFreeDay ? [1, Infinity] : limitsOf(security, base)
        price = Math.min(up, Math.max(down, price))
      }
      closes[i + 1] = price
    }
    return closes
  }

  /** Blocks of the present stay; those that a chart asked for make room for others. */
  function blockOf(security: Security, block: number): Int32Array {
    const key = security.index * 64 + block
    let held = blocks.get(key)
    if (!held) {
      if (blocks.size > 24_000) {
        for (const [old, { lastUse }] of blocks) if (lastUse < use - 12_000) blocks.delete(old)
      }
      held = { closes: buildBlock(security, block), lastUse: 0 }
      blocks.set(key, held)
    }
    held.lastUse = ++use
    return held.closes
  }

  /** What a model says at the last trade until the end of a day. */
  function closeBy(price: Series, security: Security, dayIndex: number): number {
    const day = lastTradedIndex(security, dayIndex)
    const issuedAt = security.pricing?.().issuedAt?.[0]
    if (issuedAt !== undefined && day < listingIndex(security)) return issuedAt * unitOf(security)
    const minute = minuteAfter(beijingSpans(security, day), lastDealOf(security, day))
    // A whole number as the paths hold it, without a negative zero.
    return onStep(security, Math.round(price(minute) * unitOf(security))) | 0
  }

  function closeOf(security: Security, dayIndex: number): number {
    if (security.pricing) return closeBy(security.pricing().price, security, dayIndex)
    const { parts } = security
    if (parts) {
      let sum = 0
      for (const part of parts(dayIndex)) {
        const [factor, fixed] = countingOf(part, dayIndex)
        sum += fixed + (factor && closeOf(part.member, dayIndex) * factor)
      }
      return Math.round(sum)
    }
    const block = Math.floor(dayIndex / blockLength)
    return blockOf(security, block)[dayIndex - block * blockLength + 1]!
  }

  /** How many times its price a new share was worth after its first days. */
  const firstGains = new Map<Security, number>()

  /**
   * What a member's price adds to its index on a day: so much for each unit, or something fixed. A new share joins at
   * the price that it finds in its first days. It stands there all the while, and what came before leads to it; but an
   * index that had begun before it goes on from where it was.
   */
  function countingOf(
    { member, factor, joined = 0, isLate }: Part,
    dayIndex: number,
  ): [factor: number, fixed: number] {
    if (isLate) return dayIndex > joined ? [factor, -closeOf(member, joined) * factor] : [0, 0]
    if (dayIndex > joined) return [factor, 0]
    const before = joined - FREE_DAYS
    if (dayIndex > before) return [0, closeOf(member, joined) * factor]
    let gain = firstGains.get(member)
    if (!gain) firstGains.set(member, (gain = closeOf(member, joined) / closeOf(member, before)))
    return [factor * gain, 0]
  }

  /** The price that a day's change is measured from. */
  function previousClose(security: Security, dayIndex: number): number {
    if (security.parts || security.pricing) return closeOf(security, dayIndex - 1)
    const block = Math.floor(dayIndex / blockLength)
    const close = blockOf(security, block)[dayIndex - block * blockLength]!
    return referencePrice(close, unitOf(security), exRights.exRightOf(security, dayIndex))
  }

  return {
    exRightOf: exRights.exRightOf,
    exRightsUntil: exRights.exRightsUntil,
    rightsBetween: exRights.rightsBetween,
    marketReturnsOf,
    closeBy,
    closeOf,
    countingOf,
    previousClose,
    /**
     * The price that the change since an earlier close is measured from: rights that a share has lost since then do not
     * count as a fall, and a new one counts from its issue price.
     */
    closeSince(security: Security, since: number, today: number): number {
      const first = listingIndex(security)
      const isNew = since < first && security.region >= 0
      const close = isNew
        ? previousClose(security, first)
        : closeOf(security, Math.max(first, since))
      const rights = exRights.rightsBetween(security, Math.max(first, since) + 1, today + 1) ?? []
      return rights.reduce((price, right) => referencePrice(price, unitOf(security), right), close)
    },
    /** Lets a day close elsewhere, after a price was set by hand; the days behind it go on from there. */
    setClose(security: Security, dayIndex: number, price: number) {
      if (security.parts) return
      firstGains.delete(security)
      const block = Math.floor(dayIndex / blockLength)
      const closes = blockOf(security, block)
      const index = dayIndex - block * blockLength + 1
      const factor = price / closes[index]!
      for (let i = index; i < closes.length; i++) {
        closes[i] = Math.max(1, Math.round(closes[i]! * factor))
      }
    },
  }
}

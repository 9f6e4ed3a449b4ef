import { fraction, hash } from '../random'
import type { Security } from '../security'
import { listingIndex } from './tradedDays'

/** Trading days of a year, about. */
export const yearLength = 244

export interface ExRight {
  /** The index of the day on which the share trades without the right. */
  dayIndex: number
  /** New shares for each one held. */
  bonus: number
  /** Money for each share. */
  cash: number
  /** Shares offered for each one held, and what one of them costs. */
  issue: number
  issuePrice: number
}

/** What one share becomes, and the money that its holder is left with. */
export const effectOf = ({ bonus, cash, issue, issuePrice }: ExRight) => ({
  shares: 1 + bonus + issue,
  paid: cash - issue * issuePrice,
})

/** Whether a security is an open-end fund that picks shares. */
export const isOpenEnd = ({ fund, market }: Security) =>
  fund?.style === 'mixed' && market === 'QPLRVT'

const paysOut = (security: Security) => security.region >= 0 || isOpenEnd(security)

/** The rights that shares and funds lose; `priceIn` tells what one costs about the beginning of a year. */
export function createExRights(priceIn: (security: Security, year: number) => number) {
  /** Once a year in early summer most companies pay, and some hand out shares. */
  function meetingOf(security: Security, year: number) {
    const own = hash(security.seed, year, 73)
    const dayIndex = year * yearLength + 100 + (own % 40)
    if (dayIndex <= listingIndex(security) || fraction(own, 1) > 0.75) return undefined
    const bonus =
      !security.fund && fraction(own, 2) < 0.12 ? Math.ceil(fraction(own, 3) * 5) / 10 : 0
    return { own, dayIndex, bonus }
  }

  const cheapest = new Map<number, number[]>()

  /**
   * The least that a share of a year has cost until then, about. Adjusting forward takes every dividend off all earlier
   * prices, so dividends that are small against this one never bring a price below 0.
   */
  function cheapestUntil(security: Security, year: number): number {
    const known = cheapest.get(security.index) ?? []
    cheapest.set(security.index, known)
    const listed = Math.floor(listingIndex(security) / yearLength)
    for (let next = known.length; next <= year; next++) {
      const price = next < listed ? Infinity : priceIn(security, next)
      const shares = 1 + (meetingOf(security, next - 1)?.bonus ?? 0)
      known.push(Math.min(price, (known.at(-1) ?? Infinity) / shares))
    }
    return known[year]!
  }

  function exRightOfYear(security: Security, year: number): ExRight | undefined {
    const meeting = meetingOf(security, year)
    if (!meeting) return undefined
    const { own, dayIndex, bonus } = meeting
    const share = 0.004 + fraction(own, 4) * 0.03
    const cash = Math.ceil(cheapestUntil(security, year) * share * 1000) / 1000
    // A few companies ask their holders for new money now and then.
    const asks = !security.fund && fraction(security.seed, 78) < 0.06 && fraction(own, 5) < 0.25
    const issue = asks ? Math.ceil(fraction(own, 6) * 3) / 10 : 0
    return {
      dayIndex,
      bonus,
      cash,
      issue,
      issuePrice: issue && Math.ceil(security.base * 50) / 100,
    }
  }

  function exRightOf(security: Security, dayIndex: number): ExRight | undefined {
    const dayOfYear = dayIndex % yearLength
    if (!paysOut(security) || dayOfYear < 100 || dayOfYear >= 140) return undefined
    const year = (dayIndex - dayOfYear) / yearLength
    return meetingOf(security, year)?.dayIndex === dayIndex
      ? exRightOfYear(security, year)
      : undefined
  }

  /** The rights that a share loses in some days, of which most have none. */
  function rightsBetween(security: Security, from: number, until: number): ExRight[] | undefined {
    if (!paysOut(security)) return undefined
    let rights: ExRight[] | undefined
    for (let year = Math.floor(from / yearLength); year * yearLength < until; year++) {
      const dayIndex = meetingOf(security, year)?.dayIndex ?? -1
      if (dayIndex >= from && dayIndex < until) (rights ??= []).push(exRightOfYear(security, year)!)
    }
    return rights
  }

  /** All rights that a share has been traded without until a day, oldest first. */
  function exRightsUntil(security: Security, dayIndex: number): ExRight[] {
    if (!paysOut(security)) return []
    const years = Array.from({ length: Math.floor(dayIndex / yearLength) + 1 }, (_, year) => year)
    return years
      .flatMap((year) => exRightOfYear(security, year) ?? [])
      .filter((right) => right.dayIndex <= dayIndex)
  }

  return { exRightOf, rightsBetween, exRightsUntil }
}

/** The close that a day's change is measured from, once a right is gone. */
export function referencePrice(close: number, unit: number, right: ExRight | undefined): number {
  if (!right) return close
  const { shares, paid } = effectOf(right)
  return Math.max(1, Math.round((close - paid * unit) / shares))
}

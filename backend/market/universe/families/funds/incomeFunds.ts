/*
 * Builds the money-market and bond funds, which earn by interest and not by holding an index. Both
 * families number and name their members through one helper and draw their differences from the
 * seed and the code, so a fund comes out the same on every run. A money fund keeps a flat price
 * and carries its yield as a separate income series, while a bond fund puts coupon and yield moves
 * into the price itself.
 */
import { DAY, wobble, YEAR } from '../../../models/walk'
import { fraction, hash } from '../../../random'
import { dayOfDate, orNextOpen } from '../../../time/calendar'
import type { Family, Member } from '../../family'
import { houseOf, openFundMake } from '../../funds'

function seriesOf(first: number, words: string[], make: (code: string, word: string) => Member) {
  // Fifteen codes in a row share a word: from 3001, index 17 gives code 003018 and the second
  // word.
  return Array.from({ length: words.length * 15 }, (_, index) => {
    const code = `00${first + index}`
    const member = make(code, words[Math.floor(index / 15)]!)
    return { ...member, gilCode: `${code}.OF`, traits: openFundMake.traits }
  })
}

/** A share is always worth one yuan; what it earns is paid out day by day. */
const moneyFunds: Family = {
  ...openFundMake,
  members: ({ seed, curves }) =>
    seriesOf(3001, ['现金增利货币', '天天收益货币'], (code, word) => {
      const own = hash(seed, Number(code), 18)
      const income = (minute: number) =>
        curves.yieldOf('repo', 0.25, minute) -
        fraction(own) * 0.3 +
        wobble(own, minute, 5 * DAY) * 0.04
      return {
        code,
        name: houseOf(code) + word,
        base: 1,
        fund: { style: 'money', house: houseOf(code), income },
        pricing: () => ({ price: () => 1 }),
      }
    }),
}

const CLOSE = 15 * 60

/** Bond funds begin at one yuan, earn their coupons, and lose by their duration when yields rise. */
const bondFunds: Family = {
  ...openFundMake,
  members: ({ seed, curves }) =>
    seriesOf(4001, ['纯债债券', '信用债债券', '中短债债券'], (code, word) => {
      const chance = (salt: number) => fraction(seed, Number(code), salt)
      // A chance of 0.5 gives 20180315, which then moves to an open day.
      const listed = orNextOpen(dayOfDate((2011 + Math.floor(chance(19) * 14)) * 10_000 + 315))
      const coupon = 0.022 + chance(20) * 0.015
      const duration = word.startsWith('中短') ? 0.6 + chance(21) : 2 + chance(21) * 3
      return {
        code,
        name: houseOf(code) + word,
        base: 1,
        listed,
        fund: { style: 'bond', house: houseOf(code) },
        pricing() {
          // Yields come in per cent; the exponent below needs fractions.
          const rateAt = (minute: number) => curves.yieldOf('treasury', duration, minute) / 100
          const start = listed * DAY + CLOSE
          // Measuring yields against this one makes the exponent zero at the first close, so the
          // price starts at exactly one. With a duration of 2, a rise of 0.01 in yields then costs
          // about 2 per cent.
          const atStart = rateAt(start)
          return {
            price: (minute) =>
              Math.exp((coupon * (minute - start)) / YEAR - duration * (rateAt(minute) - atStart)),
          }
        },
      }
    }),
}

export const incomeFundFamilies = [moneyFunds, bondFunds]

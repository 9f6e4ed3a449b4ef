import { DAY, wobble, YEAR } from '../../../models/walk'
import { fraction, hash } from '../../../random'
import { dayOfDate } from '../../../time/calendar'
import type { Family, Member } from '../../family'
import { houseOf, openFundMake } from '../../funds'

/** The minute at which a bond fund is worth what its base says, at this yield. */
const home = { minute: dayOfDate(20261225) * DAY, rate: 1.8 }

function seriesOf(first: number, words: string[], make: (code: string, word: string) => Member) {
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

/** They earn their coupons, and lose by their duration when yields rise. */
const bondFunds: Family = {
  ...openFundMake,
  members: ({ seed, curves }) =>
    seriesOf(4001, ['纯债债券', '信用债债券', '中短债债券'], (code, word) => {
      const chance = (salt: number) => fraction(seed, Number(code), salt)
      const base = 1.05 + chance(19) * 0.35
      const coupon = 0.022 + chance(20) * 0.015
      const duration = word.startsWith('中短') ? 0.6 + chance(21) : 2 + chance(21) * 3
      function price(minute: number) {
        const rise = (curves.yieldOf('treasury', duration, minute) - home.rate) / 100
        return base * Math.exp((coupon * (minute - home.minute)) / YEAR - duration * rise)
      }
      return {
        code,
        name: houseOf(code) + word,
        base,
        fund: { style: 'bond', house: houseOf(code) },
        pricing: () => ({ price }),
      }
    }),
}

export const incomeFundFamilies = [moneyFunds, bondFunds]

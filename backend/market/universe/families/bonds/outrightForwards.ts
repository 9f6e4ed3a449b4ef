import { NO_VALUE } from '@/contract/security'
import { netPrice, yearsLeft, yieldOfPrice } from '../../../models/bonds'
import { Lever } from '../../../models/lever'
import { DAY, type Series } from '../../../models/walk'
import { round } from '../../../round'
import type { Security } from '../../../security'
import { dayOfDate } from '../../../time/calendar'
import type { Family, Ground, GroupMoment, Member } from '../../family'

/** Days until delivery. */
const terms = [7, 14, 21, 30, 45, 60, 90, 120, 150, 180, 270, 365]

const dealing = { deals: 0.15, volume: 8e8 }

function forwardOn(underlying: Security, days: number, { bonds, curves }: Ground): Member {
  const code = `BF${String(days).padStart(4, '0')}`
  return {
    code,
    name: `${underlying.name}远期${days}天`,
    traits: dealing,
    listed: underlying.listed,
    pricing() {
      const bond = underlying.bond!()
      const [lever, repo] = [new Lever(), curves.moneyRate('repo', days)]
      const deliveryOf = (minute: number) => Math.floor(minute / DAY) + days
      // What the bond earns over its financing until delivery, the buyer gets as yield.
      const rate: Series = (minute) => {
        const spot = bonds.fairYield(bond, minute)
        const carry = ((spot - repo(minute)) * days) / 365
        return spot + carry / yearsLeft(bond, deliveryOf(minute)) + lever.at(minute)
      }
      const price: Series = (minute) => netPrice(bond, rate(minute), deliveryOf(minute))
      const meanYield = ({ mean, minute }: GroupMoment) =>
        mean && yieldOfPrice(bond, mean, deliveryOf(minute))
      return {
        lever,
        price,
        groups: { 1: rate, 2: price },
        groupFields: {
          1: (at) => ({ wavg_px: round(meanYield(at) ?? NO_VALUE) }),
          2: ({ mean }) => ({ wavg_px: round(mean ?? NO_VALUE) }),
        },
        fields: {
          contract_type: code,
          data_description: underlying.gilCode.replace('.IB', ''),
          data_name: underlying.name,
        },
      }
    },
  }
}

/** Forwards on single bonds: the youngest of the state's that last well beyond every delivery, and have some history. */
export const outrightForwards: Family = {
  market: 'BONDCFES',
  type: 'FBFR',
  typeNames: { FBFR: '债券远期' },
  kind: 'interbankBond',
  category: 505,
  changes: 'byDay',
  lateMembers(ground) {
    const today = dayOfDate(ground.date)
    const underlyings: Security[] = []
    // A bond's terms are made when they are first read: no more of them than are needed.
    for (const one of ground.all) {
      if (underlyings.length === terms.length) break
      const isSeasoned = one.type === 'FBR' && one.listed < today - 180
      if (isSeasoned && yearsLeft(one.bond!(), today) > 3) underlyings.push(one)
    }
    return underlyings.map((one, index) => forwardOn(one, terms[index]!, ground))
  },
}

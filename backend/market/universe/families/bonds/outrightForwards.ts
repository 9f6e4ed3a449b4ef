import { NO_VALUE } from '@/contract/security'
import { netPrice, yearsLeft, yieldOfPrice } from '../../../models/bonds'
import { Lever } from '../../../models/lever'
import { DAY, type Series } from '../../../models/walk'
import { round } from '../../../round'
import type { Security } from '../../../security'
import { dayOfDate } from '../../../time/calendar'
import type { Family, Ground, GroupMoment, Member } from '../../family'
import { LONGEST_LISTED } from './bondIssues'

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

/** The last bonds of so many years that were issued until then, for they stay in the lists for eleven. */
const [LONG, CHOSEN_ON] = [20, dayOfDate(20260601)]

/** How long ago a bond was issued then, or the one that had its place before it. */
function ageOf({ bond }: Security): number {
  const age = (CHOSEN_ON - bond!().issued) % LONGEST_LISTED
  return age < 0 ? age + LONGEST_LISTED : age
}

/** Forwards on single bonds of the state. Each keeps its bond until that gives its place to the next one. */
export const outrightForwards: Family = {
  market: 'BONDCFES',
  type: 'FBFR',
  typeNames: { FBFR: '债券远期' },
  kind: 'interbankBond',
  category: 505,
  changes: 'byDay',
  lateMembers(ground) {
    const underlyings = ground.all
      .filter(
        ({ type, category, bond }) => type === 'FBR' && category === 501 && bond!().years >= LONG,
      )
      .sort((a, b) => ageOf(a) - ageOf(b))
    return terms.map((days, index) => forwardOn(underlyings[index]!, days, ground))
  },
}

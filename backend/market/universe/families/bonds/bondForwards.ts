/*
 * Lists two contracts for each underlying bond and prices them from the yield curve. The day's
 * date picks the delivery months, each month gives a forward price, and deals, quotes and
 * settlement all start from that one middle. They also share a lever, so what moves one record of
 * a contract moves the other two.
 */
import { netPrice } from '../../../models/bonds'
import type { SpreadName } from '../../../models/curves'
import { thirdWednesday } from '../../../models/lastDays'
import { Lever } from '../../../models/lever'
import { DAY, wobble, YEAR, type Series } from '../../../models/walk'
import { hashText } from '../../../random'
import { dayOfDate } from '../../../time/calendar'
import { monthDigits, monthOfDate } from '../../../time/months'
import type { Family, Ground, Member } from '../../family'
import { quotingOf } from './dealers'

type Underlying = [code: string, name: string, spread: SpreadName, years: number]

const underlyings: Underlying[] = [
  ['CDB10', '国开10年', 'developmentBank', 10],
  ['CDB5', '国开5年', 'developmentBank', 5],
  ['CDB3', '国开3年', 'developmentBank', 3],
  ['ADBC10', '农发10年', 'policyBank', 10],
  ['ADBC5', '农发5年', 'policyBank', 5],
]

/** Prices are quoted in steps of this, and the best two lie some of them apart. */
const STEP = 0.005

/** What a new bond that pays 3 % will cost on the day of delivery, by today's curve. */
function forwardPrice(
  [, , spread, years]: Underlying,
  delivery: number,
  { curves }: Ground,
): Series {
  const standard = { issued: 0, matures: years * 365, years, coupons: years, coupon: 3 }
  return (minute) => {
    // From delivery on the wait is zero, and the forward yield becomes today's yield for the whole
    // term.
    const until = Math.max(0, (delivery * DAY - minute) / YEAR)
    // Yield times term is what is earned until then; the difference of two such sums, spread over
    // the bond's years, is the forward yield. With 2 % for 0.25 years and 2.5 % for 10.25, it is
    // (25.625 - 0.5) / 10 = 2.5125 %.
    const earned = (term: number) => curves.yieldOf(spread, term, minute) * term
    return netPrice(standard, (earned(until + years) - earned(until)) / years, 0)
  }
}

function contractOf(underlying: Underlying, month: number, ground: Ground): Member {
  const contract = `${underlying[0]}_${monthDigits(month)}`
  const name = underlying[1] + monthDigits(month)
  // Taken from the contract's name, so its wobble does not depend on its place in the list.
  const seed = hashText(contract)
  const delivery = thirdWednesday(month)
  const lever = new Lever()
  const forward = forwardPrice(underlying, delivery, ground)
  const middle: Series = (minute) => forward(minute) + lever.at(minute)
  // Rounding away from the middle leaves five or six steps between the two: at 100.001 the bid is
  // 99.985 and the offer 100.015. The quarter step makes them move at different moments.
  const bid: Series = (minute) => Math.floor(middle(minute) / STEP - 2.25) * STEP
  const offer: Series = (minute) => Math.ceil(middle(minute) / STEP + 2.25) * STEP
  const fields = { contract_type: contract, data_name: name }
  return {
    code: `${contract}.T`,
    name,
    gilCode: `${contract}.IB`,
    traits: dealing,
    listed: delivery - 365,
    pricing: () => ({
      lever,
      // tanh stays within one step of the middle, and the quotes are at least 2.25 steps off, so
      // deals lie between bid and offer.
      price: (minute) => middle(minute) + STEP * Math.tanh(wobble(seed, minute, 7)),
      fields,
    }),
    companions: () => ({
      '.Q': {
        type: 'FBSQ',
        kind: 'bondQuote',
        traits: undefined,
        pricing: () => ({
          lever,
          fields,
          price: (minute) => (bid(minute) + offer(minute)) / 2,
          groups: { 2: bid, 3: offer },
          ...quotingOf(seed, [2], [3]),
        }),
      },
      '.S': {
        type: 'FBSS',
        kind: 'bondValuation',
        traits: undefined,
        pricing: () => ({ lever, fields, price: middle }),
      },
    }),
  }
}

const dealing = { deals: 0.3, volume: 3e9 }

/** The last months of the next two quarters whose contracts have not been delivered. */
function deliveryMonths(date: number) {
  const now = monthOfDate(date)
  // On the third Wednesday itself the contract is still listed; the day after, the search starts
  // from the next month.
  const month = dayOfDate(date) > thirdWednesday(now) ? now + 1 : now
  const first = month + 2 - (month % 3)
  return [first, first + 3]
}

/** Standard forwards: ".T" has a contract's deals, ".Q" its best quotes, ".S" its settlement. */
export const bondForwards: Family = {
  market: 'BONDCFES',
  type: 'FBSR',
  typeNames: { FBSR: '标准债券远期', FBSQ: '标准债券远期报价', FBSS: '标准债券远期结算' },
  kind: 'interbankBond',
  category: 505,
  changes: 'byDay',
  members: (ground) =>
    underlyings.flatMap((underlying) =>
      deliveryMonths(ground.date).map((month) => contractOf(underlying, month, ground)),
    ),
}

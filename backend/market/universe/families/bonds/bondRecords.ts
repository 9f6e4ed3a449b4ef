import { NO_VALUE } from '@/contract/security'
import {
  accruedInterest,
  netPrice,
  riskOf,
  untilExercise,
  valuationMinuteOf,
  yieldOfPrice,
  yieldOfTraded,
  type Bond,
} from '../../../models/bonds'
import { Lever } from '../../../models/lever'
import { DAY, wobble, type Series } from '../../../models/walk'
import { round } from '../../../round'
import { Side } from '../../../trading/ticks'
import type { GroupMoment, Ground, OwnField, Pricing } from '../../family'
import { delayed, delayedTime } from '../delayed'
import { quotingOf } from './dealers'

const dayOf = (minute: number) => Math.floor(minute / DAY)

function riskAt(bond: Bond, minute: number, price: number) {
  const rate = yieldOfTraded(bond, price, dayOf(minute))
  return rate === undefined ? undefined : riskOf(bond, rate, dayOf(minute))
}

/** To as many decimals as bonds are quoted with, if there is anything to round. */
export const rounded = (value?: number) => (value === undefined ? undefined : round(value))

/** What follows from a bond's cash flows at the price that is shown. */
export function bondFields(bond: Bond): Record<string, OwnField> {
  const risk =
    (name: keyof ReturnType<typeof riskOf>): OwnField =>
    (minute, last) =>
      rounded(riskAt(bond, minute, last)?.[name])
  return {
    mac_duration: risk('duration'),
    effective_duration: risk('modifiedDuration'),
    convexity: risk('convexity'),
    interest_rate: (minute) => round(accruedInterest(bond, dayOf(minute))),
    exercise_ytm(minute, last) {
      const ended = untilExercise(bond, dayOf(minute))
      return ended && rounded(yieldOfTraded(bond, last, dayOf(minute), ended))
    },
  }
}

/** Bonds are issued at this price, and so at the yield of their coupon. */
export const PAR = 100

/** Yields are quoted in tenths of a basis point. */
const STEP = 0.001

/** Nobody offers some of the companies' bonds. */
const isBidOnly = ({ issuerRating, seed }: Bond) => issuerRating !== undefined && seed % 20 === 0

/** Whose order was taken: 1 a bid, 4 an offer. */
const takenSides: Partial<Record<number, number>> = { [Side.Sold]: 1, [Side.Bought]: 4 }

/** The amount is in hundredths. */
function dealFields(deal: ReturnType<GroupMoment['lastDeal']>) {
  if (!deal) return { last_business_balance: NO_VALUE, bs_type: NO_VALUE }
  return {
    last_business_balance: Math.round(deal.turnover * 100),
    bs_type: takenSides[deal.side] ?? 0,
  }
}

/** The records of a bond. Deals and valuations have a yield (1) and a net price (2). */
export function recordsOf(bond: Bond, name: string, number: string, { bonds }: Ground) {
  const lever = new Lever()
  const fields = { data_name: name, data_description: number, ...bondFields(bond) }
  const priceOf =
    (rate: Series): Series =>
    (minute) =>
      netPrice(bond, rate(minute), dayOf(minute))

  function ofYield(rate: Series): Pricing {
    const price = priceOf(rate)
    const issuedAt = { 0: PAR, 1: bond.coupon, 2: PAR }
    return { fields, price, issuedAt, groups: { 1: rate, 2: price } }
  }

  function figuresAt({ minute, last, lastDeal }: GroupMoment, wavg_px = NO_VALUE) {
    const risk = riskAt(bond, minute, last)
    return {
      wavg_px,
      effective_duration: rounded(risk?.modifiedDuration) ?? NO_VALUE,
      convexity: rounded(risk?.convexity) ?? NO_VALUE,
      ...dealFields(lastDeal()),
    }
  }

  /** The best bid and the best offer, as price (2, 3) and as yield (6, 7). */
  function bestQuotes(half: number, seed: number, shown: Series = (minute) => minute): Pricing {
    const middle = (minute: number) =>
      bonds.fairYield(bond, minute) + lever.at(minute) + 0.0008 * wobble(seed, minute, 7)
    const bid: Series = (minute) => Math.ceil((middle(shown(minute)) + half) / STEP) * STEP
    const offer: Series | undefined = isBidOnly(bond)
      ? undefined
      : (minute) => Math.floor((middle(shown(minute)) - half) / STEP) * STEP
    return {
      lever,
      fields,
      price: priceOf((minute) => (bid(minute) + (offer ?? bid)(minute)) / 2),
      issuedAt: { 0: PAR, 2: PAR, 3: PAR, 6: bond.coupon, 7: bond.coupon },
      groups: { 2: priceOf(bid), 3: offer && priceOf(offer), 6: bid, 7: offer },
      ...quotingOf(seed, [2, 6], [3, 7]),
    }
  }

  return {
    deals: (): Pricing =>
      Object.assign(
        ofYield((minute) => bonds.dealYield(bond, minute) + lever.at(minute)),
        {
          lever,
          groupFields: {
            1: (at: GroupMoment) =>
              figuresAt(at, at.mean && round(yieldOfPrice(bond, at.mean, dayOf(at.minute)))),
            2: (at: GroupMoment) => figuresAt(at, at.mean && round(at.mean)),
          },
        },
      ),

    // No whole number of steps, so that one side moves on before the other.
    quotes: () => bestQuotes(bond.issuerRating ? 0.01525 : 0.00425, bond.seed),

    /** Orders without names: closer together than the makers' quotes, and told late. */
    anonymousQuotes: (): Pricing => ({
      ...bestQuotes(0.00175, bond.seed + 1, delayed),
      groupFields: undefined,
      fields: { ...fields, data_timestamp: delayedTime },
    }),

    closeValuation: () =>
      ofYield((minute) => bonds.valuedYield(bond, 'CFETS', valuationMinuteOf(dayOf(minute)))),

    runningValuation: () => ofYield((minute) => bonds.valuedYield(bond, 'CFETS', minute)),
  }
}

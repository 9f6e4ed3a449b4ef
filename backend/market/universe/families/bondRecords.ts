import {
  accruedInterest,
  netPrice,
  riskOf,
  untilExercise,
  valuationMinuteOf,
  yieldOfPrice,
  type Bond,
} from '../../models/bonds'
import { NO_VALUE } from '@/contract/security'
import { Lever } from '../../models/lever'
import { DAY, wobble, type Series } from '../../models/walk'
import { round } from '../../round'
import type { GroupMoment, Ground, OwnField, Pricing } from '../family'
import { quotingOf } from './dealers'

const dayOf = (minute: number) => Math.floor(minute / DAY)

const riskAt = (bond: Bond, minute: number, price: number) =>
  riskOf(bond, yieldOfPrice(bond, price, dayOf(minute)), dayOf(minute))

/** What follows from a bond's cash flows at the price that is shown. */
export function bondFields(bond: Bond): Record<string, OwnField> {
  const risk =
    (name: keyof ReturnType<typeof riskOf>): OwnField =>
    (minute, last) =>
      round(riskAt(bond, minute, last)[name])
  return {
    mac_duration: risk('duration'),
    effective_duration: risk('modifiedDuration'),
    convexity: risk('convexity'),
    interest_rate: (minute) => round(accruedInterest(bond, dayOf(minute))),
    exercise_ytm(minute, last) {
      const ended = untilExercise(bond, dayOf(minute))
      return ended && round(yieldOfPrice(ended, last, dayOf(minute)))
    },
  }
}

/** Yields are quoted in tenths of a basis point. */
const STEP = 0.001

/** Nobody offers some of the companies' bonds. */
const isBidOnly = ({ issuerRating, seed }: Bond) => issuerRating !== undefined && seed % 20 === 0

/** The records of a bond. Deals and valuations have a yield (1) and a net price (2). */
export function recordsOf(bond: Bond, name: string, { bonds }: Ground) {
  const lever = new Lever()
  const fields = { data_name: name, ...bondFields(bond) }
  const priceOf =
    (rate: Series): Series =>
    (minute) =>
      netPrice(bond, rate(minute), dayOf(minute))

  function ofYield(rate: Series): Pricing {
    const price = priceOf(rate)
    return { fields, price, groups: { 1: rate, 2: price } }
  }

  function figuresAt({ minute, last }: GroupMoment, wavg_px = NO_VALUE) {
    const { modifiedDuration, convexity } = riskAt(bond, minute, last)
    return { wavg_px, effective_duration: round(modifiedDuration), convexity: round(convexity) }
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

    /** The best bid and the best offer, as price (2, 3) and as yield (6, 7). */
    quotes(): Pricing {
      // No whole number of steps, so that one side moves on before the other.
      const half = bond.issuerRating ? 0.01525 : 0.00425
      const middle: Series = (minute) =>
        bonds.fairYield(bond, minute) + lever.at(minute) + 0.0008 * wobble(bond.seed, minute, 7)
      const bid: Series = (minute) => Math.ceil((middle(minute) + half) / STEP) * STEP
      const offer: Series | undefined = isBidOnly(bond)
        ? undefined
        : (minute) => Math.floor((middle(minute) - half) / STEP) * STEP
      return {
        lever,
        fields,
        price: priceOf((minute) => (bid(minute) + (offer ?? bid)(minute)) / 2),
        groups: { 2: priceOf(bid), 3: offer && priceOf(offer), 6: bid, 7: offer },
        ...quotingOf(bond.seed, [2, 6], [3, 7]),
      }
    },

    closeValuation: () =>
      ofYield((minute) => bonds.valuedYield(bond, 'CFETS', valuationMinuteOf(dayOf(minute)))),

    runningValuation: () => ofYield((minute) => bonds.valuedYield(bond, 'CFETS', minute)),
  }
}

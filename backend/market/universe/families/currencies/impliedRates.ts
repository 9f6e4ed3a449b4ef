/*
 * Works out what a foreign currency earns according to its swap points. Every curve pairs one of
 * two spots with one of three yuan rates, and has an entry for each term of that yuan rate. An
 * entry reads the points from the inquiry swap of the same term, so that swap has to exist under
 * the expected code.
 */
import { tenorYears } from '@/dictionaries/format/tenors'
import { words } from '@/dictionaries/words'
import type { SwapIndex } from '../../../models/curves'
import type { Series } from '../../../models/walk'
import { onDemand, termEntry, type Block } from '../../blocks'
import type { Family, Ground } from '../../family'
import { fixedAt } from '../fixedAt'
import { pairOf } from './currencyPairs'
import { pointOf, yearsOf } from './currencyTerms'
import { growthAt, rateOfGrowth } from './interest'

interface YuanRate {
  /**
   * Joined to the spot's mark in codes and block names: CPR and 3S give CPR3S.
   */
  mark: string
  terms: string[]
  of: (term: string, ground: Ground) => Series
}

const closingCurve = (mark: string, index: SwapIndex, terms: string): YuanRate => ({
  mark,
  terms: words(terms),
  of(term, { curves }) {
    // The curve is read at the length that the term's name tells, while the interest below runs
    // over the actual days.
    const [at, years] = [curves.swapCurve(index), tenorYears(term)]
    return (minute) => at(years, minute)
  },
})

const yuanRates: YuanRate[] = [
  {
    mark: 'S',
    terms: words('ON 1W 2W 1M 3M 6M 9M 1Y'),
    of: (term, { priceOf }) => fixedAt('shibor', priceOf(`CNYSHIBOR${term}.MMCFES`)),
  },
  closingCurve('3S', 'Shibor_3M', '1W 2W 1M 2M 3M 6M 9M 1Y 18M 2Y 3Y'),
  closingCurve('7R', 'FR007', '1W 2W 1M 2M 3M 6M 9M 1Y 18M 2Y 3Y'),
]

/** The morning's parity, or the market's middle at the time. */
const spotRates = { CPR: (spot: Series) => fixedAt('parity', spot), MQR: (spot: Series) => spot }

function curveBlock(currency: string, spotMark: keyof typeof spotRates, rate: YuanRate): Block {
  const [pair, marks] = [pairOf(`${currency}CNY`), spotMark + rate.mark]
  const entries = rate.terms.map((term) => {
    const name = `${currency}隐含利率${term}`
    return termEntry(`${currency}IIR${marks}${term}.C`, term, { name }, (ground) => {
      const spot = spotRates[spotMark](pair.priceOf(ground))
      const yuan = rate.of(term, ground)
      const points = ground.priceOf(`${pair.code}SWAP${term}.T.FXCFES`)
      const yearsAt = yearsOf(term)
      // With it, lending the currency and selling it forward earns what the yuan does.
      const price: Series = (minute) => {
        // Forward over spot. At a spot of 7 and -700 points of 0.0001 it is 0.99, so 2% on the
        // yuan for one year becomes 1.02 / 0.99 - 1, about 3.03%.
        const premium = 1 + (points(minute) * pointOf(pair)) / spot(minute)
        const years = yearsAt(minute)
        // Both calls need the same years, as these also decide between simple and compound
        // interest.
        return rateOfGrowth(growthAt(yuan(minute), years) / premium, years)
      }
      const groups = { 3: spot, 4: yuan, 5: price, 6: points }
      return { price, groups, fields: { money_type: pair.code } }
    })
  })
  return [`${currency}.IIR.${marks}.C.XBFX`, entries]
}

/** What the swap points say that a foreign currency earns. They are released with the closing curves. */
export const impliedRates: Family = {
  market: 'FXCFES',
  type: 'FVL',
  typeNames: { FVL: '外币隐含利率曲线' },
  kind: 'closingCurve',
  category: 801,
  ...onDemand(/\.IIR\./, () =>
    words('USD EUR HKD JPY GBP').flatMap((currency) =>
      (['CPR', 'MQR'] as const).flatMap((spot) =>
        yuanRates.map((rate) => curveBlock(currency, spot, rate)),
      ),
    ),
  ),
}

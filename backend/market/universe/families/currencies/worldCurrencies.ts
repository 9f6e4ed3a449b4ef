/*
 * Lists the international spot quotes of currency pairs and of gold and silver. Pairs come from
 * crossing the major currencies with all others, joined with two lists written out by hand; metals
 * are priced by the ounce in most of the same currencies. Both take the shape of an `Underlying`,
 * so one function makes all the members.
 */
import { words } from '@/dictionaries/words'
import type { Kind } from '../../../kinds'
import { currencyOf } from '../../../models/currencyTable'
import { hashText } from '../../../random'
import type { Family, Ground, Member } from '../../family'
import { dealerOf } from '../bonds/dealers'
import { pairOf, spotPricing, type Underlying } from './currencyPairs'

/** Each of these is quoted in all the others, and in the `minors`. */
const majors = words('USD EUR JPY GBP CAD AUD NZD CHF HKD CNH')
/**
 * The order matters: only the first eight, up to TRY, also have prices for metals.
 */
const minors = words('SGD SEK NOK DKK PLN ZAR MXN TRY RUB THB TWD INR KRW')

/**
 * These come first in the list and are priced with 2 steps instead of 4.
 */
const busiest = words(`
  USDCNH EURUSD GBPUSD USDJPY AUDUSD NZDUSD USDCAD USDCHF USDHKD USDSGD EURGBP EURJPY EURCHF GBPJPY
  AUDJPY CNHJPY EURCNH GBPCNH AUDCNH HKDCNH CNHHKD
`)

/**
 * The crosses don't reach these, since the base is no major or the quote is in neither list.
 */
const further = words(`
  USDBRL USDCZK USDCLP USDHUF USDMYR USDPHP USDIDR EURCZK EURHUF CNHPHP SGDCNH MYRCNH INRCNH THBCNH
  ZARCNH SEKCNH NOKCNH IDRCNH TWDUSD TWDJPY TWDHKD TWDCNH SGDJPY SGDHKD MXNJPY ZARJPY NOKSEK
`)

const against = (base: string, quotes: readonly string[]) =>
  quotes.filter((quote) => quote !== base).map((quote) => base + quote)

const metals = [
  { code: 'XAU', name: '黄金', commodity: 'gold', decimals: 2 },
  { code: 'XAG', name: '白银', commodity: 'silver', decimals: 3 },
] as const

/** An ounce of a metal in a currency. */
const ounceOf = (metal: (typeof metals)[number], quote: string): Underlying => ({
  code: metal.code + quote,
  name: `${metal.name}对${currencyOf(quote).name}`,
  decimals: metal.decimals,
  unit: 1,
  priceOf({ commodities, currencies }) {
    // Metals are priced in dollars, so 4000 dollars at 7 to the dollar make 28000.
    const [{ spot }, rate] = [commodities(metal.commodity), currencies.spot(`USD${quote}`)]
    return (minute) => spot(minute) * rate(minute)
  },
  leverOf: ({ commodities }) => commodities(metal.commodity).lever,
})

/** What every international quote tells: its pair, how much of it is meant, and the bank behind it. */
export const worldFieldsOf = ({ code, unit }: Underlying, seed = hashText(code)) => ({
  money_type: code,
  interest_days: unit,
  // Depends on the minute, so it is passed as a function and not as a fixed name.
  data_name_ext: (minute: number) => dealerOf(seed, 0, minute),
})

const memberOf = (
  pair: Underlying,
  type: string,
  steps: number,
  ground: Ground,
  traits?: Partial<Kind>,
): Member => ({
  code: `${pair.code}.ZIVE`,
  type,
  name: `${pair.name}即期报价`,
  traits: { decimals: pair.decimals, ...traits },
  pricing: () => ({ ...spotPricing(pair, steps, ground), fields: worldFieldsOf(pair) }),
})

export const worldCurrencies: Family = {
  market: 'RDNQ',
  type: 'FSQ',
  typeNames: { FSQ: '国际外汇即期', GFSQ: '国际贵金属即期' },
  kind: 'pair',
  category: 801,
  lateMembers(ground) {
    // Ten majors, each against nine others and 13 minors, make 220 pairs.
    const crosses = majors.flatMap((base) => against(base, [...majors, ...minors]))
    // The set drops repeated pairs such as EURUSD and keeps the place where each came first, so
    // the busiest stay in front.
    const pairs = [...new Set([...busiest, ...crosses, ...further])].map(pairOf)
    const ounces = metals.flatMap((metal) =>
      [...majors, ...minors.slice(0, 8)].map((quote) => ounceOf(metal, quote)),
    )
    return [
      ...pairs.map((pair) => memberOf(pair, 'FSQ', busiest.includes(pair.code) ? 2 : 4, ground)),
      ...ounces.map((ounce) => memberOf(ounce, 'GFSQ', 15, ground, { rule: 'metal' })),
    ]
  },
}

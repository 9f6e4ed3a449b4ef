/*
 * Quotes currency option volatilities for the world market and for the Chinese interbank market.
 * Quotes and curves go through one function that reads the pair's surface and sets a bid and an
 * ask around the middle; deals take the middle at the forward and add fields that stay empty until
 * something has traded. A further set of curves gives the deltas of dollar options against the
 * yuan for each choice of yuan rate and spot. The lists at the end hold no prices of their own:
 * they gather the rows of blocks built by the same functions.
 */
import type { FieldValue } from '@/contract/security'
import { tenorDays, tenorYears } from '@/dictionaries/format/tenors'
import {
  deltaBlockOf,
  deltaCurveName,
  rmbRates,
  spotRates,
} from '@/dictionaries/options/deltaCurves'
import { FxSide, optionMarkets } from '@/dictionaries/options/markets'
import { ATM, deltaCaption, fxQuoteKinds } from '@/dictionaries/options/strikes'
import { words } from '@/dictionaries/words'
import { distribution } from '../../../models/options'
import { quotedVolatility, smilePoint } from '../../../models/smiles'
import { DAY, type Series } from '../../../models/walk'
import { round } from '../../../round'
import { dateOfDay } from '../../../time/calendar'
import { timestampOf } from '../../../time/moments'
import { blockRow, onDemand, termEntry, type Block } from '../../blocks'
import type { Family, FieldOfMoment, Ground, Pricing } from '../../family'
import { pairOf } from '../currencies/currencyPairs'
import { expiryOf, pointOf, pointsOf, yearsOf } from '../currencies/currencyTerms'
import { growthAt, rateOfGrowth } from '../currencies/interest'
import { fixedAt } from '../fixedAt'

const terms = words('1W 2W 3W 1M 2M 3M 6M 9M 1Y 18M 2Y 3Y')

/** The middle of a kind of quote, and the two sides around it. */
function sidesOf(pair: string, kind: string, term: string, { surfaces }: Ground) {
  // Terms are taken at their nominal length here, so the spread of a quote does not drift with the
  // calendar.
  const years = tenorYears(term)
  const middle = quotedVolatility(surfaces(pair), kind, years)
  // Short terms and far strikes are quoted wider, differences of strikes narrower.
  const share = { RR: 0.4, BF: 0.15 }[kind.slice(2)] ?? 1
  // Half the distance from bid to ask, in points of volatility. At one year it is 0.06 + 0.16 /
  // 13, about 0.072; a 10P takes one and a half times that, about 0.108, and a 10RR only 0.4 of
  // this again, about 0.043.
  const half = share * (0.06 + 0.16 / (1 + 12 * years)) * (kind.startsWith('10') ? 1.5 : 1)
  const groups: Pricing['groups'] = {
    [FxSide.Middle]: middle,
    [FxSide.Bid]: (minute) => middle(minute) - half,
    [FxSide.Ask]: (minute) => middle(minute) + half,
  }
  return { price: middle, groups }
}

const worldPairs = words('USDCNY USDCNH EURUSD USDJPY GBPUSD AUDUSD USDCAD USDKRW')
/**
 * The won has five terms instead of twelve, so its blocks are shorter than those of the other
 * pairs.
 */
const termsOfPair = (pair: string) => (pair === 'USDKRW' ? words('1M 2M 3M 6M 1Y') : terms)

function worldBlocks(pair: string): Block[] {
  const { axes, blockOf } = optionMarkets.XBFXOPV
  const type = `${pair}_OPT`
  return axes!.strikes.map((strike) => [
    blockOf({ name: pair, value: type }, strike),
    termsOfPair(pair).map((term) => {
      const name = `${pair} ${deltaCaption(strike.value)} ${term}`
      return termEntry(pair + strike.value + term, term, { type, name }, (ground) => {
        const years = tenorYears(term)
        const forward = ground.currencies.forward(pair, years)
        // The surface knows strikes by delta; moneyness turns one into a ratio to the forward,
        // from which the field below makes a rate.
        const { moneyness } = smilePoint(ground.surfaces(pair), strike.value, years)
        return {
          ...sidesOf(pair, strike.value, term, ground),
          fields: { excution_px: (minute) => round(forward(minute) * moneyness(minute)) },
        }
      })
    }),
  ])
}

const worldOptions: Family = {
  market: 'XBFXOPV',
  type: 'USDCNY_OPT',
  typeNames: Object.fromEntries(worldPairs.map((pair) => [`${pair}_OPT`, pair])),
  kind: 'fxVolatility',
  category: 801,
  ...onDemand(/\.XBFXOPV$/, () => worldPairs.flatMap(worldBlocks)),
}

const yuanPairs = words('USDCNY EURCNY JPYCNY HKDCNY GBPCNY')

/** Nobody bids for the longest far puts. */
const quoteBlock = (pair: string, kind: string): Block => [
  `${pair}.${kind}.OPT.Q.NT.XBFX`,
  terms.map((term) => {
    const identity = { type: 'FOQ', name: `${pair} ${deltaCaption(kind)} ${term}` }
    return termEntry(`${pair}${kind}${term}.Q`, term, identity, (ground) => {
      const sides = sidesOf(pair, kind, term, ground)
      // The groups are made anew on each call, so taking the bid away here leaves the curve of the
      // same strike and term with both sides.
      if (kind === '10P' && term === '3Y') sides.groups[FxSide.Bid] = undefined
      return sides
    })
  }),
]

/**
 * This term is listed among the deals but kept silent, and its market date is set to zero.
 */
const WITHOUT_DEALS = '18M'

/** A field of the last deal, of which there is none before the day's first. */
const ofDeal =
  (read: (volatility: number) => FieldValue): FieldOfMoment =>
  (_, last, dealTime) =>
    dealTime() === undefined ? undefined : read(last)

/**
 * Most fields wait for a first deal. With a volatility of 5 and a quarter of a year, a plain
 * option costs 0.4 × 5 × 0.5 = 1 per cent and a straddle 2.
 */
const dealFields = (term: string, isStraddle: boolean): Pricing['fields'] => ({
  volatility: ofDeal((volatility) => volatility),
  option_portfolio_type: ofDeal(() => (isStraddle ? '跨式' : '普通欧式')),
  // In per cent of the amount; a straddle is two options.
  option_fee_rate: ofDeal((volatility) =>
    round((isStraddle ? 0.8 : 0.4) * volatility * Math.sqrt(tenorYears(term))),
  ),
  option_fee_type: ofDeal(() => 'Term%'),
  // Unlike the fields above, this one is filled without a deal too, from moment zero.
  data_timestamp: (_, __, dealTime) => timestampOf(dealTime() ?? 0),
  ...(term === WITHOUT_DEALS && { market_date: 0 }),
})

/**
 * Every third term, beginning with the second, is a straddle: 2W, 2M, 9M and 2Y. All twelve are
 * priced at the forward strike, whatever the portfolio type.
 */
const dealBlock = (pair: string): Block => [
  `${pair}.OPT.T.NT.XBFX`,
  terms.map((term, index) => {
    const traits = { volume: 2e9, deals: 0.25, silence: term === WITHOUT_DEALS ? 1 : 0 }
    const identity = { type: 'FOT', name: `${pair}期权 ${term}`, traits }
    return termEntry(`${pair}OPT${term}`, term, identity, ({ surfaces }) => ({
      price: quotedVolatility(surfaces(pair), ATM, tenorYears(term)),
      fields: dealFields(term, index % 3 === 1),
    }))
  }),
]

/**
 * The curves exist for the dollar against the yuan alone, and share their numbers with the quotes
 * of that pair.
 */
const curveBlock = (kind: string): Block => [
  `USDCNYOPTVOL.${kind}.C.XBFX`,
  terms.map((term) => {
    const identity = { type: 'FOV', name: `${deltaCaption(kind)} ${term}` }
    const pricing = (ground: Ground) => sidesOf('USDCNY', kind, term, ground)
    return termEntry(`USDCNY${kind}${term}.C`, term, identity, pricing)
  }),
]

/** Rates in per cent, and deltas, travel as whole numbers. */
const millionths = (value: number) => Math.round(value * 1e6)

/** The option at the forward. Its dollar rate is what the swap points imply, given the RMB rate and the spot. */
function deltaPricing(term: string, rmbRate: number, spotRate: number, ground: Ground): Pricing {
  const { curves, surfaces, lastOf } = ground
  // Two measures of time are kept apart: the nominal years for volatility, and the years from a
  // given minute to the actual dates for interest.
  const [years, yearsAt, dollar] = [tenorYears(term), yearsOf(term), pairOf('USDCNY')]
  const expiryDay = expiryOf(term)
  // Choice 1 is the Shibor of the term, held from one fixing to the next; 2 is the swap curve on
  // three-month Shibor, and the rest use the one on FR007. The swap curves move all day.
  const native: Series =
    rmbRate === 1
      ? fixedAt('shibor', curves.moneyRate('shibor', tenorDays(term)))
      : (minute) => curves.swapCurve(rmbRate === 2 ? 'Shibor_3M' : 'FR007')(years, minute)
  const points = pointsOf(dollar, term, ground)
  // Takes the last price and no minute, so strike and dollar rate use the present spot even when
  // asked about another minute.
  const spot = () => lastOf(spotRate === 1 ? 'USDCNY.CPR.FXCFES' : 'USDCNY.T.FXCFES')
  // Swap points are counted in the pair's smallest quoted unit and must be scaled before they are
  // added to a rate.
  const strike: Series = (minute) => spot() + points(minute) * pointOf(dollar)
  // Covered interest parity solved for the dollar side. If yuan grow by 1.02, spot is 7.2 and the
  // forward 7.1, dollars must grow by 1.02 × 7.2 / 7.1, about 1.034.
  const foreignGrowth: Series = (minute) =>
    (growthAt(native(minute), yearsAt(minute)) * spot()) / strike(minute)
  // With the strike at the forward, the usual d1 shrinks to half the volatility times the root of
  // time; 200 does the halving and turns per cent into a fraction. At a volatility of 4 over one
  // year that is 0.02, so a call has 0.508 before discounting and a put -0.492. Dividing by the
  // dollar growth gives the spot delta.
  const delta = (sign: number) => (minute: number, volatility: number) =>
    millionths(
      (sign * distribution((sign * volatility * Math.sqrt(years)) / 200)) / foreignGrowth(minute),
    )
  return {
    price: quotedVolatility(surfaces('USDCNY'), ATM, years),
    fields: {
      start_rest_date: (minute) => dateOfDay(expiryDay(minute)),
      // Calendar days from the day of the minute, not trading days.
      interest_days: (minute) => expiryDay(minute) - Math.floor(minute / DAY),
      native_rate: (minute) => millionths(native(minute)),
      // Growth over the term is turned back into a yearly rate with the same years that built it,
      // so that both rates can be compared.
      foreign_rate: (minute) => millionths(rateOfGrowth(foreignGrowth(minute), yearsAt(minute))),
      swap_point: (minute) => round(points(minute), 2),
      spot_px: spot,
      excution_px: (minute) => round(strike(minute), 6),
      rise_opt: delta(1),
      drop_opt: delta(-1),
    },
  }
}

const deltaBlock = (rmbRate: number, spotRate: number): Block => [
  deltaBlockOf(rmbRate, spotRate),
  terms.map((term) =>
    termEntry(
      `USDCNY${deltaCurveName(rmbRate, spotRate)}${term}.C`,
      term,
      { type: 'FOD', name: `USDCNY Delta参数 ${term}` },
      (ground) => deltaPricing(term, rmbRate, spotRate, ground),
    ),
  ),
]

/**
 * These entries are asked for under XBFX, though the family's own market is FXCFES. The delta
 * curves come last, one block for each pair of yuan rate and spot.
 */
const interbankOptions: Family = {
  market: 'FXCFES',
  type: 'FOQ',
  typeNames: {
    FOQ: '外汇期权报价',
    FOT: '外汇期权成交',
    FOV: '外汇期权隐含波动率曲线',
    FOD: '外汇期权Delta参数曲线',
  },
  kind: 'interbankFxVolatility',
  category: 801,
  ...onDemand(/\.XBFX$/, () => [
    ...yuanPairs.flatMap((pair) => fxQuoteKinds.map((kind) => quoteBlock(pair, kind))),
    ...yuanPairs.map(dealBlock),
    ...fxQuoteKinds.map(curveBlock),
    ...rmbRates.flatMap((rate) => spotRates.map((spot) => deltaBlock(rate.value, spot.value))),
  ]),
}

/** The lists of a pair's quotes go by the market's older name. */
const interbankLists: Family = {
  market: 'XBFX',
  type: 'FXOPT.T.NT',
  kind: 'interbankFxVolatility',
  category: 801,
  ...onDemand(/^(XBFX|FXBK)\./, () => [
    ['XBFX.FXOPT.T.NT', yuanPairs.map((pair) => blockRow(dealBlock(pair), 'FXOPT.T.NT', pair))],
    [
      'XBFX.USDCNYOPTVOL.C',
      fxQuoteKinds.map((kind) => blockRow(curveBlock(kind), 'USDCNYOPTVOL.C', deltaCaption(kind))),
    ],
    ...yuanPairs.map((pair): Block => {
      const type = `${pair}.OPT.Q.NT`
      // A row is made from the very block that a quote request would get, so codes and prices in
      // the list cannot differ from it.
      const rowOf = (kind: string) => blockRow(quoteBlock(pair, kind), type, deltaCaption(kind))
      return [`FXBK.${type}`, fxQuoteKinds.map(rowOf)]
    }),
  ]),
}

export const fxVolatilities = [worldOptions, interbankOptions, interbankLists]

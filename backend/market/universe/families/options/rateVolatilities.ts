/*
 * Makes the quote families for volatilities of interest-rate options: swaptions and caps on world
 * rates, and options on the two loan prime rates between Chinese banks. A code is put together
 * from a rate, a term and a strike, and kept with a function that prices it once it gets a ground.
 * That function turns the term into a span and the strike into a rule on the forward, joins both
 * in a rate option, and reads normal or log-normal volatilities off it. Blocks of such entries are
 * handed to the families as functions, and the last family shows the interbank blocks themselves
 * as rows.
 */
import { tenorYears } from '@/dictionaries/format/tenors'
import { namedAsTheyAre, type Choice } from '@/dictionaries/choices'
import { optionMarkets } from '@/dictionaries/options/markets'
import { ATM, pointsFromTheMoney } from '@/dictionaries/options/strikes'
import { words } from '@/dictionaries/words'
import type { Curve, SwapIndex } from '../../../models/curves'
import { logNormal, type RateOption } from '../../../models/smiles'
import type { Series } from '../../../models/walk'
import { round } from '../../../round'
import { blockRow, onDemand, termEntry, type Block } from '../../blocks'
import { readRows } from '../../draft'
import type { Family, Ground, Pricing } from '../../family'

/** The rate that an option is written on. */
interface BaseRate {
  currency: string
  /**
   * Gives rates in per cent for a number of years and a minute.
   */
  curveOf: (ground: Ground) => Curve['at']
}

/** Years until the option is exercised, when the rate begins to run, and for how long it does. */
interface Span {
  expiry: number
  start: number
  length: number
}

/**
 * The rate of a swaption begins to run on the day of exercise, so 1Y×5Y has expiry 1, start 1 and
 * length 5.
 */
const swaptionSpan = (expiry: string, swapTenor: string): Span => ({
  expiry: tenorYears(expiry),
  start: tenorYears(expiry),
  length: tenorYears(swapTenor),
})

/** A cap is a row of options, the mean one of which ends half way. */
const capSpan = (term: string): Span => ({
  expiry: tenorYears(term) / 2,
  start: 0,
  length: tenorYears(term),
})

type Strike = RateOption['strikeAt']

/**
 * Strikes are written in basis points and rates are in per cent, hence the division: "ATM+50"
 * makes 4.5 of a forward of 4. The strike moves along with the forward.
 */
const besideForward = (strike: string): Strike => {
  const distance = pointsFromTheMoney(strike) / 100
  return (forward) => forward + distance
}

/**
 * The forward is what the curve earns between start and end, spread over the length. With 2 per
 * cent for 1 year and 3 for 3 years, the two years between pay (3 × 3 - 2 × 1) / 2 = 3.5. From a
 * start of 0 it is the curve's own rate for the length, which must not be 0.
 */
function rateOption(rate: BaseRate, span: Span, strikeAt: Strike, ground: Ground): RateOption {
  const { expiry, start, length } = span
  const curve = rate.curveOf(ground)
  const surface = ground.surfaces(`rate ${rate.currency}`)
  const forward: Series = (minute) =>
    (curve(start + length, minute) * (start + length) - curve(start, minute) * start) / length
  // Long rates move less than short ones.
  const basisPoints = 10_000 * (1.08 - (0.3 * length) / (length + 10))
  return {
    forward,
    strikeAt,
    // The surface takes the distance from the money as a fraction, so 50 basis points go in as
    // 0.005. A strike relative to the forward keeps its distance when rates move, while that of a
    // fixed strike changes. The factor brings the result to basis points: 9300 for a length of 10
    // years, about 10527 for 1 year.
    normalAt: (now, minute) =>
      basisPoints * surface.at((strikeAt(now) - now) / 100, expiry, minute),
  }
}

const strikeOf =
  ({ forward, strikeAt }: RateOption): Series =>
  (minute) =>
    round(strikeAt(forward(minute)))

/** How far the shifted model shifts rates, in per cent. */
const SHIFT = 3

/**
 * The groups follow the order normal, log-normal, shifted log-normal, and the price is the first
 * of them. A log-normal group can be undefined, as for a strike below 0 without a shift. The
 * caller's fields come last and so win over the strike set here.
 */
function inThreeModels(option: RateOption, { now }: Ground, fields?: Pricing['fields']): Pricing {
  const normal: Series = (minute) => option.normalAt(option.forward(minute), minute)
  return {
    price: normal,
    groups: { 1: normal, 2: logNormal(option, 0, now), 3: logNormal(option, SHIFT, now) },
    fields: { excution_px: strikeOf(option), ...fields },
  }
}

/** The beginning of the codes, the name, and what the rate pays over its currency's curve. */
const worldRates = readRows(`
  USDSO USD_SOFR 0
  USDLO USD_LIBOR 0.26
  JPYTO JPY_TONA 0
  JPYLO JPY_LIBOR 0.04
  HKDHO HKD_HIBOR 0.15
  GBPOA GBP_SONIA 0
  EURST EUR_ESTR 0
  EURIO EUR_EURIBOR 0.12
  AUDOC AUD_AONIA 0
  AUDBB AUD_Bills 0.1
`).map(([prefix = '', name = '', spread]) => {
  const currency = name.slice(0, 3)
  // The spread is in per cent like the curve, so USD_LIBOR stands 0.26 above the dollar curve at
  // all terms. The curve is looked up from the ground at pricing, not when the table is read.
  const curveOf: BaseRate['curveOf'] = ({ curves }) => {
    const [{ at }, above] = [curves.of(currency), Number(spread)]
    return (years, minute) => at(years, minute) + above
  }
  return { prefix, name, caption: name.replace('_', ' '), currency, curveOf }
})

type WorldRate = (typeof worldRates)[number]

/**
 * The ending turns the names of the rates into types, so the default type is one of them for
 * either ending. The market goes into the pattern as it stands and must hold no special
 * characters.
 */
const worldFamily = (market: string, ending: string, blocksOf: (rate: WorldRate) => Block[]) =>
  ({
    market,
    type: `USD_SOFR${ending}`,
    typeNames: Object.fromEntries(worldRates.map(({ name, caption }) => [name + ending, caption])),
    kind: 'volatility',
    category: 703,
    ...onDemand(new RegExp(`\\.${market}$`), () => worldRates.flatMap(blocksOf)),
  }) satisfies Family

const expiries = words('1M 3M 6M 1Y 2Y 3Y 5Y 7Y 10Y 15Y 20Y')

const swaptions = worldFamily('XBSWOPV', '_OPT', (rate) => {
  const { axes, blockOf } = optionMarkets.XBSWOPV
  const type = `${rate.name}_OPT`
  // One block has one strike and one swap tenor, and runs through the expiries. The code joins
  // prefix, expiry, swap tenor and strike, as in USDLO1M10YATM.
  const block = (skew: Choice, swapTenor: string): Block => [
    blockOf({ name: rate.caption, value: type }, skew, swapTenor),
    expiries.map((expiry) => {
      const name = `${rate.caption} ${expiry}×${swapTenor} ${skew.value}`
      const code = rate.prefix + expiry + swapTenor + skew.value
      return termEntry(code, expiry, { type, name }, (ground) => {
        const span = swaptionSpan(expiry, swapTenor)
        const option = rateOption(rate, span, besideForward(skew.value), ground)
        return inThreeModels(option, ground, { business_left_term: swapTenor })
      })
    }),
  ]
  return axes!.strikes.flatMap((skew) => axes!.swapTenors.map(({ value }) => block(skew, value)))
})

const capTerms = words('1Y 2Y 3Y 4Y 5Y 7Y 10Y 12Y 15Y 20Y')

/**
 * At the money, Number serves as the identity, so the strike is the forward itself. Other strikes
 * are absolute rates in per cent and stay put while the forward moves, unlike the offsets of
 * swaptions.
 */
function capPricing(rate: BaseRate, strike: string, term: string, ground: Ground): Pricing {
  const fixed = Number(strike)
  const option = rateOption(rate, capSpan(term), strike === ATM ? Number : () => fixed, ground)
  return inThreeModels(option, ground, {
    volatility_type:
      strike === ATM ? (minute) => `ATM (${option.forward(minute).toFixed(2)})` : strike,
  })
}

const caps = worldFamily('XBCFOPV', '_CAP', (rate) => {
  const { axes, blockOf } = optionMarkets.XBCFOPV
  const type = `${rate.name}_CAP`
  return axes!.strikes.map((strike) => [
    blockOf({ name: rate.name, value: type }, strike),
    capTerms.map((term) =>
      termEntry(
        `${rate.prefix}${strike.value}CAP${term}`,
        term,
        { type, name: `${rate.caption} ${strike.value} CAP ${term}` },
        (ground) => capPricing(rate, strike.value, term, ground),
      ),
    ),
  ])
})

const loanRates: SwapIndex[] = ['LPR1Y', 'LPR5Y']

/** Between banks the last price is the strike; ticks and bars are those of the log-normal volatility. */
function interbankPricing(index: SwapIndex, span: Span, strike: string, fields: Pricing['fields']) {
  const rate: BaseRate = { currency: 'CNY', curveOf: ({ curves }) => curves.swapCurve(index) }
  // Index, span and strike are bound beforehand, and the ground comes later, as termEntry expects
  // of a pricing.
  return (ground: Ground): Pricing => {
    const option = rateOption(rate, span, besideForward(strike), ground)
    return {
      price: logNormal(option, 0, ground.now)!,
      fields: {
        last_px: strikeOf(option),
        // The last price handed in is the log-normal volatility, since that is the price here. It
        // needs a field of its own because last_px is taken by the strike.
        volatility: (_, last) => last,
        ...fields,
      },
    }
  }
}

const interbankCapBlocks = (index: SwapIndex) =>
  optionMarkets.XBMM.axes!.strikes.map((offset): Block => {
    // Offsets come without the letters that pointsFromTheMoney and the codes use: "+5BP" becomes
    // "ATM+5BP". The field volatility_type keeps the bare offset.
    const strike = offset.value === ATM ? ATM : ATM + offset.value
    return [
      optionMarkets.XBMM.blockOf({ name: index, value: index }, offset),
      words('3M 6M 9M 1Y 18M 2Y 3Y 4Y 5Y').map((term) =>
        termEntry(
          `${index}${term}CAP${strike}.C`,
          term,
          { type: 'CCFIV', name: `${index} 上下限期权 ${term} ${strike}` },
          interbankPricing(index, capSpan(term), strike, { volatility_type: offset.value }),
        ),
      ),
    ]
  })

/**
 * Five strikes by seven swap tenors give 35 blocks for an index, with nine expiries in a block.
 * Strikes vary slowest.
 */
const interbankSwaptionBlocks = (index: SwapIndex) =>
  namedAsTheyAre(words('ATM ATM-25 ATM-50 ATM+25 ATM+50')).flatMap((skew) =>
    words('6M 9M 1Y 2Y 3Y 4Y 5Y').map((swapTenor): Block => [
      optionMarkets['XBMM.SWN'].blockOf({ name: index, value: index }, skew, swapTenor),
      words('1M 2M 3M 6M 9M 1Y 18M 2Y 3Y').map((expiry) =>
        termEntry(
          `${index}SWN${expiry}${swapTenor}${skew.value}.C`,
          expiry,
          { type: 'CIV', name: `${index} 互换期权 ${expiry}×${swapTenor} ${skew.value}` },
          interbankPricing(index, swaptionSpan(expiry, swapTenor), skew.value, {
            contract_type: `${skew.value}_${swapTenor}`,
          }),
        ),
      ),
    ]),
  )

const interbank = { kind: 'interbankRateVolatility', category: 703 } as const

const interbankOptions: Family = {
  ...interbank,
  market: 'MMCFES',
  type: 'CIV',
  typeNames: { CIV: '利率互换期权波动率', CCFIV: '利率上下限期权波动率' },
  ...onDemand(/^(CAP|SWN)\./, () =>
    loanRates.flatMap((index) => [...interbankCapBlocks(index), ...interbankSwaptionBlocks(index)]),
  ),
}

const interbankKinds = [
  ['CAP', '利率上下限期权', interbankCapBlocks],
  ['SWN', '利率互换期权', interbankSwaptionBlocks],
] as const

/**
 * Two kinds by two indices make four types, from CAP.LPR1Y to SWN.LPR5Y. The default type of the
 * lists below must be among them.
 */
const interbankTypes = interbankKinds.flatMap(([heading, title, blocksOf]) =>
  loanRates.map((index) => ({
    type: `${heading}.${index}`,
    name: index + title,
    // A function, so that no block is built before the list is asked for.
    blocks: () => blocksOf(index),
  })),
)

const interbankLists: Family = {
  ...interbank,
  market: 'XBMM',
  type: 'SWN.LPR1Y',
  typeNames: Object.fromEntries(interbankTypes.map(({ type, name }) => [type, name])),
  ...onDemand(/^XBMM\./, () =>
    interbankTypes.map(({ type, name, blocks }) => [
      `XBMM.${type}`,
      blocks().map((block) => blockRow(block, type, name)),
    ]),
  ),
}

export const rateVolatilities = [swaptions, caps, interbankOptions, interbankLists]

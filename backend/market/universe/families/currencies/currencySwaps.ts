/*
 * Builds the swap points, the outright forwards and the curves of both for interbank, gold and
 * international trading. A `Venue` holds what differs between places of trading, and the block
 * builders combine it with an underlying and its terms. Only swap blocks work out points from the
 * model. Forwards and curves read them back from the swap's record by its code, so codes must be
 * formed alike on both sides. Apart from the dollar's listed members, the blocks are handed to
 * `onDemand` with a pattern for their names.
 */
import { forwardTenor, tenorYears } from '@/dictionaries/format/tenors'
import { swapsBehind } from '@/dictionaries/market/forwards'
import { words } from '@/dictionaries/words'
import type { Kind } from '../../../kinds'
import type { Series } from '../../../models/walk'
import { hashText } from '../../../random'
import { blockRow, membersOf, onDemand, termEntry, type Block } from '../../blocks'
import type { Family, Ground, Pricing } from '../../family'
import {
  crossPairs,
  goldContracts,
  pairOf,
  sidesAround,
  yuanPairs,
  type Underlying,
} from './currencyPairs'
import { deliveryOf, halfSpreadOf, pointOf, pointsOf } from './currencyTerms'
import { worldFieldsOf } from './worldCurrencies'

const usualTerms = words('ON TN SN 1W 2W 1M 2M 3M 6M 9M 1Y')
const allTerms = words('ON TN SN 1W 2W 3W 1M 2M 3M 4M 5M 6M 9M 1Y 18M 2Y 3Y 4Y 5Y')

/**
 * Only `allTerms` holds 4Y and 5Y, so these two exceptions concern the inquiry venue alone.
 */
const WITHOUT_OFFER = '4Y'
const WITHOUT_DEALS = '5Y'

/** Beyond a year there is a deal now and then. */
function traitsOf(term: string): Partial<Kind> {
  // An empty result leaves the kind's own traits as they are. From 18M to 4Y silence is 0, for 5Y
  // it is 1.
  if (tenorYears(term) <= 1) return {}
  return { deals: 0.2, standsStill: true, silence: term === WITHOUT_DEALS ? 1 : 0 }
}

/** A place where swaps are traded. */
interface Venue {
  /**
   * Ends the key under which points are read back, so it has to equal the market of the family
   * that holds the swaps.
   */
  market: string
  /** The ending of its blocks. */
  blocks: string
  /**
   * Part of the codes and of the block names. It keeps two venues for the same pair apart.
   */
  infix: 'SWAP' | 'CSWAP'
  terms: string[]
  caption: string
  deals: string
  quotes: string
  /** How many times closer than usual bids and offers lie together. */
  narrowness: number
  rule: Kind['rule']
}

/**
 * The other two venues are spread from this one, so a change here reaches them wherever they don't
 * set the field themselves.
 */
const inquiry: Venue = {
  market: 'FXCFES',
  blocks: 'XBFX',
  infix: 'SWAP',
  terms: allTerms,
  caption: '掉期',
  deals: 'FWRX',
  quotes: 'FWQX',
  narrowness: 1,
  rule: 'foreignExchange',
}
const matching: Venue = {
  ...inquiry,
  infix: 'CSWAP',
  terms: usualTerms,
  caption: '掉期撮合',
  deals: 'FWRC',
  quotes: 'FWQC',
  narrowness: 2,
}
const goldInquiry: Venue = {
  ...inquiry,
  market: 'AUCFES',
  blocks: 'XBAU',
  terms: usualTerms,
  deals: 'GWRX',
  quotes: 'GWQX',
  rule: 'interbank',
}

const fieldsOf = ({ code, unit }: Underlying) => ({ money_type: code, contract_unit: unit })

/** Takes the offers away from the term that has none: they are then sent without a value. */
function offering(term: string, pricing: Pricing, ...offers: number[]): Pricing {
  // The caller names the group numbers that hold offers, as they differ between a swap and a
  // curve.
  if (term !== WITHOUT_OFFER) return pricing
  const each = <T>(value: T) => Object.fromEntries(offers.map((type) => [type, value]))
  // The groups keep their keys with undefined as the value, and come after the spread so that they
  // replace the prices. Leaving the keys out would let the offers through.
  return { ...pricing, groups: { ...pricing.groups, ...each(undefined) }, sizes: each(() => 0) }
}

/**
 * USDCNY for 1W gives USDCNYSWAP1W at the inquiry venue and USDCNYCSWAP1W at the matching one.
 * Swaps are entered and read back by this code.
 */
const swapCode = ({ code }: Underlying, { infix }: Venue, term: string) => code + infix + term

const swapBlock = (underlying: Underlying, venue: Venue): Block => [
  `${underlying.code}.${venue.infix}.T.NT.${venue.blocks}`,
  venue.terms.map((term) => {
    const { rule } = venue
    const identity = {
      type: venue.deals,
      name: `${underlying.name} ${term}${venue.caption}`,
      traits: { rule, ...traitsOf(term) },
      // The companion carries the quotes under a type of its own, and follows the same trading
      // rule as the deals.
      companions: () => ({ '.Q': { type: venue.quotes, traits: { rule } } }),
    }
    return termEntry(`${swapCode(underlying, venue, term)}.T`, term, identity, (ground) => {
      const price = pointsOf(underlying, term, ground)
      // Narrowness divides the distance: a half spread of 3 points becomes 1.5 in matching.
      const groups = sidesAround(price, halfSpreadOf(term, ground) / venue.narrowness)
      // Group 3 is the offer.
      return offering(term, { price, groups, fields: fieldsOf(underlying) }, 3)
    })
  }),
]

/** The points of a swap as its record has them, so that what is made of them follows a price set by hand. */
const tradedPoints = (underlying: Underlying, venue: Venue, term: string, ground: Ground) =>
  ground.priceOf(`${swapCode(underlying, venue, term)}.T.${venue.market}`)

/**
 * Adds the points of the swaps behind a forward to the spot, or takes them off, as the direction
 * tells. With a spot of 7.0000, one swap at -700 points, a point of 0.0001 and direction 1, the
 * forward is 6.9300.
 */
function outrightOf(underlying: Underlying, venue: Venue, term: string, ground: Ground): Series {
  const { terms, direction } = swapsBehind(term)
  // The series are looked up once, outside the function that runs for each minute.
  const swaps = terms.map((one) => tradedPoints(underlying, venue, one, ground))
  const [spot, point] = [underlying.priceOf(ground), direction * pointOf(underlying)]
  return (minute) => swaps.reduce((price, points) => price + points(minute) * point, spot(minute))
}

const forwardBlock = (underlying: Underlying, venue: Venue, type: string): Block => [
  `${underlying.code}.FWD.T.NT.${venue.blocks}`,
  venue.terms.map((term) => {
    // The label goes into the code and the name only. Points, traits and delivery still need the
    // swap's own term.
    const label = forwardTenor(term)
    const identity = {
      type,
      name: `${underlying.name} ${label}远期`,
      traits: { rule: venue.rule, decimals: underlying.decimals, ...traitsOf(term) },
    }
    return termEntry(`${underlying.code}FWD${label}.T`, label, identity, (ground) => {
      const price = outrightOf(underlying, venue, term, ground)
      const fields = { ...fieldsOf(underlying), start_rest_date: deliveryOf(term) }
      return { price, groups: { 1: price }, fields, lever: underlying.leverOf(ground) }
    })
  }),
]

/** Points and outright rates in one record: it counts as finely as the rates, and tells the decimals of the points. */
const curveBlock = (pair: Underlying, venue: Venue, type: string): Block => [
  `${pair.code}.${venue.infix}.C.NT.XBFX`,
  venue.terms.map((term) => {
    // Of the longer terms only 5Y takes over the traits of its swap. 18M to 4Y keep a regular
    // curve although their deals are rare.
    const isSilent = term === WITHOUT_DEALS
    const traits = { decimals: 4, ...(isSilent && traitsOf(term)) }
    const identity = { type, name: `${pair.name} ${term}掉期曲线`, traits }
    return termEntry(`${swapCode(pair, venue, term)}.C`, term, identity, (ground) => {
      const half = halfSpreadOf(term, ground) / venue.narrowness
      // The middle comes from the swap's record, as does the forward's below, so both halves of
      // the curve follow the same points.
      const points = sidesAround(tradedPoints(pair, venue, term, ground), half)
      // As far apart as the spot's best quotes and those of the swaps behind the forward.
      const rateHalf =
        ground.currencies.halfSpread() / 10 ** pair.decimals +
        swapsBehind(term).terms.length * half * pointOf(pair)
      // Groups 1, 4 and 5 hold the rate with its lower and upper side, groups 6, 2 and 3 the same
      // for the points. With four decimals, a spot half spread of 1, one swap with a half of 2 and
      // a point of 0.0001, the rate's sides lie 0.0003 from its middle.
      const rates = sidesAround(outrightOf(pair, venue, term, ground), rateHalf)
      const groups = {
        1: rates[1],
        2: points[2],
        3: points[3],
        4: rates[2],
        5: rates[3],
        6: points[1],
      }
      const fields = { ...fieldsOf(pair), tick_size: 2, start_rest_date: deliveryOf(term) }
      // The record's price is the points, although group 1 is the outright rate. Two groups are
      // offers here, one for each half.
      return offering(term, { price: points[1], groups, fields }, 3, 5)
    })
  }),
]

/**
 * The counts cut the list of yuan pairs from its start, so the order of `yuanPairs` decides which
 * pairs have curves.
 */
const curveLists = [
  { list: 'FXSWAP.C.NT', venue: inquiry, type: 'FWL', count: 6 },
  { list: 'FXCSWAP.C.NT', venue: matching, type: 'FWCSL', count: 3 },
].map(({ list, venue, type, count }) => ({
  list,
  blocks: () =>
    yuanPairs()
      .slice(0, count)
      .map((pair) => curveBlock(pair, venue, type)),
}))

const swapPoints = { kind: 'swapPoints', category: 801 } as const

/** The dollar's swaps and forwards are listed, so that a search finds them. */
const interbankSwaps: Family = {
  ...swapPoints,
  market: 'FXCFES',
  type: 'FWRX',
  typeNames: {
    FWRX: '外汇掉期',
    FWRC: '外汇掉期撮合',
    FWL: '外汇掉期曲线',
    FWCSL: '外汇掉期撮合曲线',
  },
  // Built by the same function as the blocks on demand, so the listed swaps cannot differ from
  // those in the dollar's block.
  lateMembers: (ground) => membersOf(swapBlock(pairOf('USDCNY'), inquiry), ground),
  ...onDemand(/SWAP\.[TC]\.NT\.XBFX$/, () => [
    ...[...yuanPairs(), ...crossPairs()].flatMap((pair) =>
      [inquiry, matching].map((venue) => swapBlock(pair, venue)),
    ),
    ...curveLists.flatMap(({ blocks }) => blocks()),
  ]),
}

const interbankForwards: Family = {
  market: 'FXCFES',
  type: 'FFRX',
  typeNames: { FFRX: '外汇远期' },
  kind: 'interbankPair',
  category: 801,
  // Among currencies only the inquiry venue has forwards. Matching adds swaps and curves.
  lateMembers: (ground) => membersOf(forwardBlock(pairOf('USDCNY'), inquiry, 'FFRX'), ground),
  ...onDemand(/\.FWD\.T\.NT\.XBFX$/, () =>
    [...yuanPairs(), ...crossPairs()].map((pair) => forwardBlock(pair, inquiry, 'FFRX')),
  ),
}

/**
 * Its rows stand for whole blocks, one for each pair with a curve. The first six letters of a
 * block's name give the pair, as USDCNY in USDCNY.SWAP.C.NT.XBFX, so this relies on pair codes of
 * six letters.
 */
const pairsWithCurves: Family = {
  ...swapPoints,
  market: 'XBFX',
  type: 'FXSWAP.C.NT',
  ...onDemand(/^XBFX\.FXC?SWAP\./, () =>
    curveLists.map(({ list, blocks }) => [
      `XBFX.${list}`,
      blocks().map((block) => blockRow(block, list, block[0].slice(0, 6))),
    ]),
  ),
}

/**
 * One family for two types: the forwards pass GFRX, the swaps take theirs from the venue. The
 * category has to come after the spread to replace the shared one.
 */
const goldSwaps: Family = {
  ...swapPoints,
  market: 'AUCFES',
  type: 'GWRX',
  typeNames: { GWRX: '黄金掉期', GFRX: '黄金远期' },
  category: 401,
  ...onDemand(/\.XBAU$/, () =>
    goldContracts.flatMap((contract) => [
      swapBlock(contract, goldInquiry),
      forwardBlock(contract, goldInquiry, 'GFRX'),
    ]),
  ),
}

const swappedAbroad = words(`
  USDCNH EURUSD GBPUSD USDJPY AUDUSD NZDUSD USDCAD USDCHF USDHKD USDSGD EURGBP EURJPY EURCHF GBPJPY
  EURCNH
`)

function worldBlock(pair: Underlying): Block {
  // A new array, since the splice below would otherwise change the terms of the other venues too.
  const terms = [...usualTerms, '18M', '2Y', '3Y']
  // The offshore yuan's list has the spot date in its place among the others.
  if (pair.code === 'USDCNH') terms.splice(terms.indexOf('SN'), 0, 'SPOT')
  const entries = terms.map((term) => {
    const code = `${pair.code}SWAP${term}.ZIVE`
    const identity = {
      name: `${pair.name} ${term}掉期`,
      traits: { rule: 'aroundTheClock' },
    } as const
    return termEntry(code, term, identity, (ground) => {
      // Days are counted by the world's calendar and not by China's, so a term can differ in
      // length from the interbank swap of the same name.
      const price = pointsOf(pair, term, ground, 'world')
      const groups = sidesAround(price, halfSpreadOf(term, ground) * 1.5)
      // The seed is the swap's own code, so the bank shown is drawn separately for each term and
      // not shared with the pair's spot quote.
      return { price, groups, fields: worldFieldsOf(pair, hashText(code)) }
    })
  })
  return [`${pair.code}.SWAP.VEPUFX`, entries]
}

const worldSwaps: Family = {
  ...swapPoints,
  market: 'RDNQ',
  type: 'FWQ',
  typeNames: { FWQ: '国际外汇掉期' },
  ...onDemand(/\.VEPUFX$/, () => swappedAbroad.map(pairOf).map(worldBlock)),
}

export const currencySwapFamilies = [
  interbankSwaps,
  interbankForwards,
  pairsWithCurves,
  goldSwaps,
  worldSwaps,
]

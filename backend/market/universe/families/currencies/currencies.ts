/*
 * Builds the interbank market's families of spot pairs, parities, indices and gold. Each way of
 * trading is a row of data that spotFamily turns into a family; the pairs and gold contracts come
 * as Underlying, and spotPricing gives their price, sides and lever. What a member adds to that
 * are fields such as money_type and, for spot pairs, the official close. Models are reached
 * through the ground when pricing() is called.
 */
import { words } from '@/dictionaries/words'
import { currencyOf } from '../../../models/currencyTable'
import { DAY, type Series } from '../../../models/walk'
import { round } from '../../../round'
import type { Family, Ground, Member } from '../../family'
import { crossPairs, goldContracts, spotPricing, yuanPairs, type Underlying } from './currencyPairs'

const interbank = { market: 'FXCFES', category: 801 }

/** The minute of the day at which the official close is taken, while trading goes on. */
const CLOSING = 16 * 60 + 30

/**
 * Steps back to midnight and on to minute 990 of the same day. At 18:00 it returns the rounded
 * price of 16:30; at 10:00 it returns 0, since that day's close is yet to come.
 */
const officialClose = (price: Series, decimals: number) => (minute: number) => {
  const closing = minute - (minute % DAY) + CLOSING
  return minute < closing ? 0 : round(price(closing), decimals)
}

/** One way in which pairs are traded. */
interface Trading {
  type: string
  typeName: string
  /**
   * A function, so that the pairs are not built while the module loads.
   */
  pairs: () => Underlying[]
  /**
   * Follows the pair's code directly and may add letters before the dot: A.Q turns USDCNY into
   * USDCNYA.Q.
   */
  ending: string
  caption: string
  /** How far bid and offer lie from the deals, in steps of the last decimal. */
  steps: number
  /** The type of the record that has the best quotes behind these deals. */
  quotedAs?: string
}

/** Only the busiest pairs are auctioned or matched. */
const busiest = (pairs: () => Underlying[]) => () => pairs().slice(0, 10)

const DEALS = '外汇即期行情'

/**
 * Kept apart from the other tradings because its family is the one listed under members, ahead of
 * the rest.
 */
const inquiry: Trading = {
  type: 'FSRH',
  typeName: '人民币外汇即期',
  pairs: yuanPairs,
  ending: '.T',
  caption: DEALS,
  steps: 2,
  quotedAs: 'FSQX',
}

/**
 * Rows ending in .Q are quotes themselves and need no quotedAs; those ending in .T name the type
 * of their quote record. Where busiest is used, the first ten pairs are taken, so the order of
 * yuanPairs and crossPairs decides which are listed.
 */
const otherTradings: Trading[] = [
  {
    type: 'FSQJ',
    typeName: '人民币外汇即期竞价',
    pairs: yuanPairs,
    ending: 'A.Q',
    caption: '外汇即期竞价最优报价',
    steps: 4,
  },
  {
    type: 'FSQC',
    typeName: '人民币外汇即期撮合',
    pairs: busiest(yuanPairs),
    ending: 'ODM.Q',
    caption: '外汇即期撮合最优报价',
    steps: 1,
  },
  {
    type: 'FSRX',
    typeName: '外币对即期',
    pairs: crossPairs,
    ending: '.T',
    caption: DEALS,
    steps: 2,
    quotedAs: 'FFSQX',
  },
  {
    type: 'FSRJ',
    typeName: '外币对即期竞价',
    pairs: busiest(crossPairs),
    ending: 'A.T',
    caption: DEALS,
    steps: 3,
    quotedAs: 'FFSQX',
  },
  {
    type: 'FSRC',
    typeName: '外币对即期撮合',
    pairs: busiest(crossPairs),
    ending: 'ODM.T',
    caption: DEALS,
    steps: 1,
    quotedAs: 'FFSQC',
  },
]

/** Foreign pairs have the world's hours here, too: one day, and so one previous close. */
const hoursOf = ({ code }: Underlying) =>
  code.includes('CNY') ? undefined : ({ rule: 'aroundTheClock' } as const)

/**
 * The listing is the name of the property that will hold the members, so one function serves both
 * the first family and the late ones.
 */
function spotFamily(trading: Trading, listing: 'members' | 'lateMembers'): Family {
  const { type, typeName, pairs, ending, caption, steps, quotedAs } = trading
  const members = (ground: Ground) =>
    pairs().map((pair): Member => ({
      code: pair.code + ending,
      name: pair.name + caption,
      traits: { decimals: pair.decimals, ...hoursOf(pair) },
      pricing() {
        const pricing = spotPricing(pair, steps, ground)
        // A function of the minute among constant fields, so it changes from 0 to the close during
        // the day. It starts from the unrounded price and rounds to the pair's own decimals.
        const special_close_px = officialClose(pricing.price, pair.decimals)
        const fields = { money_type: pair.code, contract_unit: pair.unit, special_close_px }
        return { ...pricing, fields }
      },
      companions: quotedAs ? () => ({ '.Q': { type: quotedAs } }) : undefined,
    }))
  return {
    ...interbank,
    type,
    typeNames: { [type]: typeName },
    kind: 'interbankPair',
    [listing]: members,
  }
}

const parities: Family = {
  ...interbank,
  type: 'RBD',
  typeNames: { RBD: '人民币中间价' },
  kind: 'parity',
  lateMembers: (ground) =>
    yuanPairs().map((pair) => ({
      code: `${pair.code}.CPR`,
      name: `${pair.name}中间价`,
      traits: { decimals: pair.decimals },
      // The same price as the spot deals with sides two steps away, but without an official close.
      pricing: () => ({
        ...spotPricing(pair, 2, ground),
        fields: { money_type: pair.code, contract_unit: pair.unit },
      }),
    })),
}

/** What a currency is worth against a basket of others, written "EUR=58 JPY=14". */
function basketIndex(currency: string, level: number, basket: string, { currencies }: Ground) {
  const parts = words(basket).map((part) => {
    const [other = '', weight] = part.split('=')
    // How much of the other currency one unit usually buys. With 7 yuan and 154 yen to the dollar,
    // the yuan's usual rate in yen is 22.
    const usual = currencyOf(other).perDollar / currencyOf(currency).perDollar
    return { rate: currencies.spot(currency + other), usual, weight: Number(weight) / 100 }
  })
  return (minute: number) => {
    let sum = 0
    // A rate at its usual value adds nothing, as the logarithm of 1 is 0. The weights, in
    // hundredths, then make a geometric mean: a rate 10 percent above usual with a weight of 0.3
    // lifts the index by about 2.9 percent.
    for (const { rate, usual, weight } of parts) sum += weight * Math.log(rate(minute) / usual)
    return level * Math.exp(sum)
  }
}

const yuanBaskets: [code: string, name: string, level: number, basket: string][] = [
  ['CFETSRMB', 'CFETS', 101.2, 'USD=36 EUR=30 JPY=14 KRW=12 AUD=8'],
  ['BISRMB', 'BIS货币篮子', 105.6, 'USD=30 EUR=32 JPY=20 KRW=18'],
  ['SDRRMB', 'SDR货币篮子', 95.1, 'USD=50 EUR=33 JPY=9 GBP=8'],
]

const yuanIndices: Family = {
  ...interbank,
  type: 'RMBI',
  kind: 'parity',
  // The level is the index's value when all rates are at their usual ones, so changing it scales
  // the whole history and leaves the percentage moves alone.
  members: (ground) =>
    yuanBaskets.map(([code, name, level, basket]) => ({
      code: `${code}.I`,
      name: `${name}人民币汇率指数`,
      traits: { decimals: 2 },
      pricing() {
        const price = basketIndex('CNY', level, basket, ground)
        return { price, groups: { 1: price } }
      },
    })),
}

const dollarIndices: Family = {
  market: 'GL-USDIND',
  type: 'USDIND',
  kind: 'dollarIndex',
  category: 301,
  // USDX replaces the family's market and type with its own, while USDIND takes them from the
  // family. The basket is the same for both.
  members: (ground) =>
    [{ code: 'USDIND' }, { code: 'USDX', market: 'RDNQUSD', type: 'MRI.USD' }].map((identity) => ({
      ...identity,
      name: '美元指数',
      pricing: () => ({ price: basketIndex('USD', 108.1, 'EUR=62 JPY=15 GBP=13 CAD=10', ground) }),
    })),
}

const gold: Family = {
  market: 'AUCFES',
  type: 'GSRX',
  typeNames: { GSRX: '黄金即期询价' },
  kind: 'gold',
  category: 401,
  members: (ground) =>
    goldContracts.map((contract) => ({
      code: `${contract.code}.T`,
      name: `${contract.name}即期询价`,
      // Five steps at two decimals put bid and offer 0.05 yuan from the price.
      pricing: () => ({
        ...spotPricing(contract, 5, ground),
        fields: { money_type: contract.code },
      }),
      // Each contract brings two more records: its quotes, and a benchmark price with a name and
      // kind of its own.
      companions: () => ({
        '.Q': { type: 'GSQX' },
        '.B': {
          type: 'GBD',
          name: `${contract.name}基准价`,
          kind: 'parity',
          traits: { decimals: 2 },
        },
      }),
    })),
}

export const currencyFamilies = [
  // The market has the hours of its first member.
  spotFamily(inquiry, 'members'),
  ...otherTradings.map((trading) => spotFamily(trading, 'lateMembers')),
  parities,
  yuanIndices,
  dollarIndices,
  gold,
]

/*
 * Builds the families of currency pairs, parities, currency indices and gold from the currency and
 * commodity models. Pairs go through pairMember, which sets the code, name and decimals and defers
 * the model lookups to pricing(); parities and world quotes reuse it and replace the name. The
 * indices weigh several spot rates through basketIndex, and gold joins its dollar price to the
 * yuan rate. Prices are functions of the minute.
 */
import { words } from '@/dictionaries/words'
import { gramsPerOunce } from '../../models/commodities'
import { currencyOf } from '../../models/currencyTable'
import type { Series } from '../../models/walk'
import type { Family, Ground, Member, Pricing } from '../family'

const yuanPairs = words('USD EUR JPY HKD GBP AUD CAD CHF SGD NZD').map((base) => `${base}CNY`)

const worldPairs = words(`
  USDCNH EURUSD GBPUSD USDJPY AUDUSD NZDUSD USDCAD USDCHF USDHKD USDSGD EURGBP EURJPY EURCHF GBPJPY
  AUDJPY CNHJPY EURCNH GBPCNH AUDCNH HKDCNH CNHHKD
`)

/**
 * Cuts the pair after its third letter, so both codes must have three letters.
 */
const nameOf = (pair: string) =>
  `${currencyOf(pair.slice(0, 3)).name}对${currencyOf(pair.slice(3)).name}`

function decimalsOf(pair: string): number {
  // The order matters: CNHJPY also ends in JPY and would get two decimals if the general yen rule
  // came first. HKDCNH gets 5, while CNHHKD falls through to 4.
  if (pair.startsWith('HKD')) return 5
  return pair === 'CNHJPY' ? 3 : pair.endsWith('JPY') ? 2 : 4
}

/** The deal, and the buying and the selling side around it. */
const sidesAround = (price: Series, half: number): Pricing['groups'] => ({
  1: price,
  2: (minute) => price(minute) - half,
  3: (minute) => price(minute) + half,
})

function pairMember(pair: string, ending: string, { currencies }: Ground): Member {
  const decimals = decimalsOf(pair)
  return {
    code: pair + ending,
    name: nameOf(pair),
    traits: { decimals },
    pricing() {
      // Looked up inside pricing(), so listing the members does not yet ask for any rate.
      const spot = currencies.spot(pair)
      // The yen is counted by the hundred.
      const price = pair.startsWith('JPY') ? (minute: number) => spot(minute) * 100 : spot
      // The half spread is counted in steps of the last decimal: 2 steps at four decimals put the
      // sides 0.0002 from the price.
      const groups = sidesAround(price, currencies.halfSpread() / 10 ** decimals)
      return { price, groups, lever: currencies.leverOf(pair) }
    },
    companions: () => ({ '.Q': {} }),
  }
}

const interbank = { market: 'FXCFES', category: 801 }

const yuanSpot: Family = {
  ...interbank,
  type: 'FSRH',
  typeNames: { FSRH: '人民币外汇即期' },
  kind: 'interbankPair',
  members: (ground) => yuanPairs.map((pair) => pairMember(pair, '.T', ground)),
}

const crossSpot: Family = {
  ...interbank,
  type: 'FSRX',
  typeNames: { FSRX: '外币对即期' },
  kind: 'interbankPair',
  // Leaving out the pairs with CNH keeps 14 of the 21 world pairs.
  members: (ground) =>
    worldPairs
      .filter((pair) => !pair.includes('CNH'))
      .map((pair) => pairMember(pair, '.T', ground)),
}

const parities: Family = {
  ...interbank,
  type: 'RBD',
  typeNames: { RBD: '人民币中间价' },
  kind: 'parity',
  // The name has to follow the spread, or pairMember's own name would replace it. Pricing and the
  // .Q companion are taken over unchanged.
  members: (ground) =>
    yuanPairs.map((pair) => ({
      ...pairMember(pair, '.CPR', ground),
      name: `${nameOf(pair)}中间价`,
    })),
}

/** What a currency is worth against a basket of others, written "EUR=58 JPY=14". */
function basketIndex(currency: string, level: number, basket: string, { currencies }: Ground) {
  const parts = words(basket).map((part) => {
    const [other = '', weight] = part.split('=')
    // The usual rate is how much of the other currency one unit buys, the same way round as the
    // spot rate below, so their ratio is 1 when nothing has moved.
    const usual = currencyOf(other).perDollar / currencyOf(currency).perDollar
    return { rate: currencies.spot(currency + other), usual, weight: Number(weight) / 100 }
  })
  return (minute: number) => {
    let sum = 0
    // Adding weighted logarithms makes a weighted geometric mean, in which a doubling and a
    // halving of the same rate cancel out.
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
  // At the usual rates each index equals its level. The weights of a basket add up to 100, so a
  // rise of 1 percent against every currency in it lifts the index by 1 percent. A rise of 10
  // percent against the euro alone takes CFETS from 101.2 to about 104.14.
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
  kind: 'americanIndex',
  category: 301,
  // The same index under two codes; the second brings its own market and type. Both compute the
  // same basket, so their prices agree.
  members: (ground) =>
    [{ code: 'USDIND' }, { code: 'USDX', market: 'RDNQUSD', type: 'MRI.USD' }].map((identity) => ({
      ...identity,
      name: '美元指数',
      pricing: () => ({ price: basketIndex('USD', 108.1, 'EUR=62 JPY=15 GBP=13 CAD=10', ground) }),
    })),
}

const worldSpot: Family = {
  market: 'RDNQ',
  type: 'FSQ',
  typeNames: { FSQ: '国际外汇即期' },
  kind: 'pair',
  category: 801,
  // Unlike the interbank crosses, this list keeps the CNH pairs.
  members: (ground) =>
    worldPairs.map((pair) => ({
      ...pairMember(pair, '.ZIVE', ground),
      name: `${nameOf(pair)}即期报价`,
    })),
}

/** Yuan a gram; the digits of a code are its fineness. */
const gold: Family = {
  market: 'AUCFES',
  type: 'GSRX',
  kind: 'gold',
  category: 401,
  members: ({ commodities, currencies }) =>
    [9999, 9995].map((fineness) => ({
      code: `AU${fineness}.T`,
      name: `黄金${fineness}询价`,
      // Dollars an ounce times yuan a dollar, cut to the fineness and divided by the grams of an
      // ounce. At 3110.35 dollars and 7 yuan, AU9999 costs about 699.93 yuan a gram.
      pricing() {
        const { spot, lever } = commodities('gold')
        const yuan = currencies.spot('USDCNY')
        const price = (minute: number) =>
          (spot(minute) * yuan(minute) * fineness) / 10_000 / gramsPerOunce
        // The sides lie a fixed 0.05 yuan from the price, without the pairs' halfSpread.
        return { price, lever, groups: sidesAround(price, 0.05) }
      },
      companions: () => ({ '.Q': {}, '.B': { kind: 'parity', traits: { decimals: 2 } } }),
    })),
}

export const currencyFamilies = [
  yuanSpot,
  crossSpot,
  parities,
  yuanIndices,
  dollarIndices,
  worldSpot,
  gold,
]

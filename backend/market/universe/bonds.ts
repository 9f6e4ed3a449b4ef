/*
 * Drafts the convertible and straight bonds of the exchanges and the bonds between banks. Codes
 * and names count up with a running index, while base prices are drawn from the seed and that
 * index. Convertibles and corporates borrow names from the share drafts, so those must be made
 * first.
 */
import { SecurityFlag } from '@/dictionaries/identity/specialMarker'
import { fraction, hash } from '../random'
import type { Draft } from './draft'

const exchange = (code: string, market: string) => ({
  code,
  market,
  gilCode: `${code}.${market === 'XSHG' ? 'SH' : 'SZ'}`,
})

/** Convertible bonds of every twelfth company. */
export function convertibleDrafts(seed: number, shares: Draft[]): Draft[] {
  // exchange() gives every market but XSHG the suffix SZ, so companies of the NEEQ must not get
  // through here.
  const issuers = shares.filter(
    ({ market, kind }, place) => place % 12 === 5 && market !== 'NEEQ' && kind !== 'special',
  )
  // Both exchanges share one index, so the codes of each have gaps: index 0 in Shanghai is 110030,
  // index 1 in Shenzhen 123031.
  return issuers.map((issuer, index): Draft => {
    const isShanghai = issuer.market === 'XSHG'
    return {
      ...exchange(String((isShanghai ? 110000 : 123000) + 30 + index), issuer.market),
      type: 'D.CCF',
      name: `${issuer.name.slice(0, 2)}转债`,
      kind: 'convertible',
      base: 98 + fraction(seed, index, 21) * 50,
      category: 516,
      marker: SecurityFlag.ConvertibleBond,
      underlying: `${issuer.code}.${issuer.market}`,
      strike: issuer.base * (0.9 + fraction(seed, index, 22) * 0.5),
    }
  })
}

export function exchangeBondDrafts(seed: number, shares: Draft[]): Draft[] {
  const treasuries = Array.from({ length: 60 }, (_, index): Draft => {
    // Years repeat after 9 and numbers after 24, so a name would come back only after 72 bonds.
    const year = 18 + (index % 9)
    return {
      ...exchange(String(19590 + index).padStart(6, '0'), 'XSHG'),
      type: 'D.GBF',
      name: `${year}国债${String(1 + (index % 24)).padStart(2, '0')}`,
      kind: 'bond',
      base: 99 + fraction(seed, index, 23) * 8,
      category: 501,
    }
  })
  const corporates = Array.from({ length: 160 }, (_, index): Draft => {
    const isShanghai = index % 2 === 0
    const issuer = shares[hash(seed, index, 24) % shares.length]!
    return {
      ...exchange(String((isShanghai ? 155000 : 149000) + index), isShanghai ? 'XSHG' : 'XSHE'),
      type: 'D.CPF',
      name: `${20 + (index % 6)}${issuer.name.slice(0, 2)}${String(1 + (index % 4)).padStart(2, '0')}`,
      kind: 'bond',
      base: 98 + fraction(seed, index, 25) * 6,
      category: 508,
    }
  })
  return [...treasuries, ...corporates]
}

/**
 * In the same order as the digits that stand for each bank in the codes below.
 */
const policyBanks = ['国开', '农发', '进出']

/** Interbank bonds; a trailing ".T" is the record of their trades. */
export function interbankBondDrafts(seed: number): Draft[] {
  const treasuries = Array.from({ length: 80 }, (_, index): [string, string, number] => {
    const year = 20 + (index % 7)
    const number = String(1 + Math.floor(index / 7)).padStart(4, '0')
    return [`${year}${number}`, `${year}附息国债${number.slice(2)}`, 501]
  })
  const policy = Array.from({ length: 90 }, (_, index): [string, string, number] => {
    const year = 20 + (index % 7)
    const bank = index % 3
    // Seven years and three banks meet once in 21 places, then the number rises by five: index 0
    // gives 200202, index 21 gives 200207.
    const number = String(2 + bank + 5 * Math.floor(index / 21)).padStart(2, '0')
    return [
      `${year}${['02', '04', '03'][bank]!}${number}`,
      `${year}${policyBanks[bank]!}${number}`,
      505,
    ]
  })
  const seen = new Set<string>()
  // add() returns the set, which is truthy, so the first bond of a code stays. The index behind
  // the base counts what is left.
  return [...treasuries, ...policy]
    .filter(([code]) => !seen.has(code) && seen.add(code))
    .map(([number, name, category], index): Draft => ({
      code: `CN${number}.T`,
      market: 'BONDCFES',
      type: 'FBR',
      name,
      kind: 'interbankBond',
      base: 99 + fraction(seed, index, 26) * 7,
      category,
      gilCode: `${number}.IB`,
    }))
}

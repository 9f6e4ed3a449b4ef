/*
 * Supplies the short-term lending rates: Shibor, interbank repos, their fixings and the exchange
 * repos. Shibor is read straight off a money curve, while the traded repos add walks of their own
 * to it. The fixings have no model and take the price of the repo they are named after, so that
 * repo must be known to the ground under its code and market.
 */
import { tenorDays } from '@/dictionaries/format/tenors'
import { readRows } from '../draft'
import type { Family, Member } from '../family'

const shiborTerms = readRows(`
  ON 隔夜
  1W 1周
  2W 2周
  1M 1个月
  3M 3个月
  6M 6个月
  9M 9个月
  1Y 1年
`)

/**
 * No term counts as less than a day, so an overnight one still has a length to look up on the
 * curve.
 */
const daysOf = (term: string) => Math.max(1, tenorDays(term))

const shibor: Family = {
  market: 'MMCFES',
  type: 'CBSA',
  typeNames: { CBSA: 'SHIBOR' },
  kind: 'shibor',
  category: 309,
  members: ({ curves }) =>
    shiborTerms.map(([term = '', name]) => ({
      code: `CNYSHIBOR${term}`,
      name: `SHIBOR${name}`,
      pricing() {
        const price = curves.moneyRate('shibor', daysOf(term))
        return { price, groups: { 1: price, 2: price }, fields: { business_term: term } }
      },
    })),
}

/** Code, term, name and the amount of a day in units of 100 million. */
const repoRows = readRows(`
  DR001 1D 存款类隔夜回购 21000
  DR007 7D 存款类7天回购 1100
  DR014 14D 存款类14天回购 160
  R001 1D 隔夜质押式回购 58000
  R007 7D 7天质押式回购 7200
  R014 14D 14天质押式回购 1300
  R021 21D 21天质押式回购 240
  R1M 1M 1个月质押式回购 190
`)

/**
 * Codes that start with D are deals between banks and have a curve of their own; the fixings use
 * the same test to choose their type.
 */
const repoRate = (code: string) => (code.startsWith('D') ? 'bankRepo' : 'repo')

const repos: Family = {
  market: 'MMCFES',
  type: 'CPR',
  typeNames: { CPR: '质押式回购' },
  kind: 'moneyRate',
  category: 522,
  members: ({ curves, walks }) =>
    repoRows.map(([code = '', term = '', name = '', amount]) => ({
      code,
      name,
      traits: { volume: Number(amount) * 1e8 },
      pricing() {
        // DR007 and R007 both ask for seven days but read different curves, so the gap between
        // them comes from the curves as well as from their walks.
        const rate = curves.moneyRate(repoRate(code), daysOf(term))
        const own = walks(code, 0.012, 2)
        const price = (minute: number) => rate(minute) + own(minute)
        // The mean of all deals strays less than the last one.
        const mean = (minute: number) => rate(minute) + own(minute) / 3
        return { price, groups: { 1: price, 2: mean }, fields: { business_term: term } }
      },
    })),
  // Lists the five codes that start with R and leaves out the DR ones. Undefined means that the
  // block is not one of this family's.
  blockOf: (block) =>
    block === 'REPO.R.XBMM'
      ? repoRows.flatMap(([code = '']) => (code.startsWith('R') ? code : []))
      : undefined,
}

/** The morning's repos, fixed at its end. */
const repoFixings: Family = {
  market: 'MMCFES',
  type: 'CBR',
  typeNames: { CBR: '回购定盘利率', CBRD: '银银间回购定盘利率' },
  kind: 'repoFixing',
  category: 309,
  // Terms above 14 days are dropped, which leaves six fixings, from FDR001 to FR014.
  members: ({ priceOf }) =>
    repoRows
      .filter(([, term = '']) => daysOf(term) <= 14)
      .map(([code = '', term = '', name]) => ({
        code: `F${code}`,
        type: repoRate(code) === 'repo' ? 'CBR' : 'CBRD',
        name: `${name}定盘`,
        pricing() {
          const price = priceOf(`${code}.MMCFES`)
          return { price, groups: { 1: price, 2: price }, fields: { business_term: term } }
        },
      })),
}

/**
 * The order matters: Shenzhen codes count places in this list, while Shanghai codes contain the
 * days. Seven days is 204007 in one and 131805 in the other, so a term put in the middle would
 * renumber the Shenzhen codes after it.
 */
const exchangeDays = [1, 2, 3, 4, 7, 14, 28, 91, 182]

const exchangeRepos: Family = {
  market: 'XSHG',
  type: 'D.REPO',
  kind: 'repo',
  category: 522,
  members: ({ curves, walks }) =>
    exchangeDays.flatMap((days, place) =>
      [
        { market: 'XSHG', code: String(204000 + days), letters: 'GC' },
        { market: 'XSHE', code: String(131800 + place), letters: 'R-' },
      ].map(({ market, code, letters }): Member => ({
        market,
        code,
        name: letters + String(days).padStart(3, '0'),
        pricing() {
          const rate = curves.moneyRate('repo', days)
          // Savers' money comes and goes by the hour, and moves the shortest terms most.
          const savers = walks('savers', 0.09, 1)
          const own = walks(`repo ${code}`, 0.012, 1)
          return {
            // The savers' walk has one name for all terms and both exchanges, and shrinks with the
            // root of the term: at four days half of it is left.
            price: (minute) => rate(minute) + savers(minute) / Math.sqrt(days) + own(minute),
          }
        },
      })),
    ),
}

/** The rates that trade come first: a market's date is that of its first security. */
export const moneyFamilies = [repos, shibor, repoFixings, exchangeRepos]

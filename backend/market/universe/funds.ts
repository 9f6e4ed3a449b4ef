/*
 * Makes the drafts of three groups of funds: listed funds and property trusts on the two mainland
 * exchanges, and open-end funds quoted by net value. Names join a house with a theme or a kind of
 * estate, and prices and themes are drawn from the seed and the fund's place. Codes depend on the
 * place alone, so they stay the same under another seed.
 */
import { fraction, hash } from '../random'
import { dayOfDate } from '../time/calendar'
import type { Draft } from './draft'
import { withFreeName } from './names'
import { concepts, industries } from './sectors'

/**
 * The order counts: houses are picked by a number modulo the length of this list, so inserting one
 * renames funds.
 */
export const houses =
  '华夏 易方达 南方 嘉实 博时 广发 富国 汇添富 招商 国泰 华安 工银 鹏华 银华 天弘'.split(' ')

/** Funds that are numbered in a row belong to one house after the other. */
export const houseOf = (code: string) => houses[Number(code) % houses.length]!

/** What all funds share that are not traded on an exchange, but quoted by their net value. */
export const openFundMake = {
  market: 'QPLRVT',
  type: 'QPLRVT',
  kind: 'fund',
  category: 201,
  traits: { decimals: 4, levels: 0, silence: 0, volume: 0, volatility: 0.7 },
} as const

const fundIdentity = (code: string, market: string) => ({
  code,
  market,
  gilCode: `${code}.${market === 'XSHG' ? 'SH' : 'SZ'}`,
})

const estates = ['产业园', '高速', '物流', '保租房', '消费']

export function fundDrafts(seed: number): Draft[] {
  const themes = [...industries, ...concepts]
  const taken = new Set<string>()
  const listed = Array.from({ length: 120 }, (_, index): Draft => {
    const isShanghai = index % 3 === 0
    // Each further attempt moves the draw by 1000. With 120 funds, no attempt reuses the draw of
    // another fund.
    const { house, theme, name } = withFreeName((attempt) => {
      const chance = index + 1000 * attempt
      const house = houses[hash(seed, chance, 12) % houses.length]!
      const theme = themes[hash(seed, chance, 13) % themes.length]!
      return { house, theme, name: house + theme.slice(0, 4) }
    }, taken)
    // Codes go up in steps of three: index 1 gives 161003 in Shenzhen and index 3 gives 501009 in
    // Shanghai.
    return {
      ...fundIdentity(
        String((isShanghai ? 501000 : 161000) + index * 3),
        isShanghai ? 'XSHG' : 'XSHE',
      ),
      type: 'EM.LOF',
      name,
      kind: 'fund',
      fund: { style: 'mixed', house, theme },
      base: 0.8 + fraction(seed, index, 14),
      category: 204,
    }
  })
  const trusts = Array.from({ length: 40 }, (_, index): Draft => {
    const isShanghai = index % 2 === 0
    // The round shifts the estate, so a house that comes again gets another name: index 2 is house
    // 2 with estate 2, index 17 is house 2 in round 1 with estate 3.
    const [round, house] = [Math.floor(index / houses.length), index % houses.length]
    const name = `${houses[house]!}${estates[(house + round) % estates.length]!}REIT`
    return {
      ...fundIdentity(String((isShanghai ? 508000 : 180100) + index), isShanghai ? 'XSHG' : 'XSHE'),
      type: 'CB.RET',
      name,
      kind: 'fund',
      traits: { silence: 0, volatility: 0.9, volume: 3e6 },
      base: 2 + fraction(seed, index, 15) * 6,
      category: 204,
    }
  })
  // Ids follow from places in the list, so the trusts stay behind the listed funds.
  return [...listed, ...trusts]
}

/** Open-end funds whose managers pick shares of a theme. */
export function openFundDrafts(seed: number): Draft[] {
  const themes = [...industries, ...concepts]
  const taken = new Set<string>()
  return Array.from({ length: 200 }, (_, index): Draft => {
    // The first fund is 000001, and the next ones run on from 000012 to 000210.
    const code = String(index < 1 ? 1 : 11 + index).padStart(6, '0')
    const house = houses[index % houses.length]!
    const { theme, name } = withFreeName((attempt) => {
      const theme = themes[hash(seed, index + 1000 * attempt, 16) % 80]!
      return { theme, name: `${house}${theme.slice(0, 4)}混合` }
    }, taken)
    // Years run from 2008 to 2021. Draws of 0.5 for both year and month give 20150715, and orders
    // of magnitude below keep the date as YYYYMMDD.
    const founded = 2008 + Math.floor(fraction(seed, index, 18) * 14)
    const month = 1 + Math.floor(fraction(seed, index, 19) * 12)
    return {
      ...openFundMake,
      listed: dayOfDate(founded * 10_000 + month * 100 + 15),
      code,
      name,
      fund: { style: 'mixed', house, theme },
      base: 0.9 + fraction(seed, index, 17) * 2,
      gilCode: `${code}.OF`,
    }
  })
}

/*
 * Offers yield curves for kinds of bonds, term by term, along with the spreads of floating bonds
 * over their rates. Each row of the tables becomes a block with one entry per term, priced from
 * the market's shared curves. One family serves these blocks, the other lists the curves
 * themselves; both build from the same rows, so a new row appears in both.
 */
import { tenorYears } from '@/dictionaries/format/tenors'
import { words } from '@/dictionaries/words'
import type { SpreadName, SwapIndex } from '../../../models/curves'
import type { Series } from '../../../models/walk'
import { blockRow, onDemand, termEntry, type Block } from '../../blocks'
import type { Family } from '../../family'

const LONG = '1M 3M 6M 9M 1Y 2Y 3Y 5Y 7Y 10Y 15Y 20Y 30Y'
const MEDIUM = '1M 3M 6M 9M 1Y 2Y 3Y 5Y 7Y 10Y'
const FLOATING = '6M 1Y 2Y 3Y 5Y 7Y 10Y'

/**
 * `half` is how far bid and offer lie from the mean, in basis points. A floating bond is quoted by what it pays `over`
 * its rate.
 */
type Row = [
  code: string,
  name: string,
  spread: SpreadName,
  half: number,
  terms: string,
  over?: SwapIndex,
]

const yields: Row[] = [
  ['TSY', '国债', 'treasury', 0.75, LONG],
  ['CDB', '政策性金融债(国开行)', 'developmentBank', 0.75, LONG],
  ['EIBC', '政策性金融债(进出口行)', 'policyBank', 1, LONG],
  ['MUN', '地方政府债', 'localGovernment', 2, '1Y 2Y 3Y 5Y 7Y 10Y 15Y 20Y 30Y'],
  ['GSA', '政府支持机构债', 'agency', 2, MEDIUM],
  ['NCD', '同业存单(AAA)', 'deposit', 1, '1M 3M 6M 9M 1Y'],
  ['MTNAAA', '中期票据(AAA)', 'AAA', 2, MEDIUM],
  ['MTNAA+', '中期票据(AA+)', 'AA+', 3, MEDIUM],
  ['MTNAA', '中期票据(AA)', 'AA', 4, '6M 1Y 2Y 3Y 5Y'],
]

/**
 * These rows name a rate in the last column, and their values are spreads over it rather than
 * yields.
 */
const spreads: Row[] = [
  ['PFBSHIBOR', '政策性金融债(Shibor3M)', 'policyBank', 2, FLOATING, 'Shibor_3M'],
  ['PFBDR', '政策性金融债(DR007)', 'policyBank', 2, FLOATING, 'FDR007'],
  ['PFBDEPO', '政策性金融债(1年定存)', 'policyBank', 2, '6M 1Y 2Y 3Y 5Y', 'deposit'],
  ['MTNSHIBOR', '中期票据AAA(Shibor3M)', 'AAA', 3, '6M 1Y 2Y 3Y 5Y', 'Shibor_3M'],
]

/**
 * The ending goes into the keys of blocks and entries, the type into the identity of each entry.
 */
const lists = [
  { ending: 'RC', type: 'BRRC', rows: yields },
  { ending: 'SPRC', type: 'DBRRC', rows: spreads },
]

type List = (typeof lists)[number]

/**
 * The row "TSY" gives the block "TSY.RC.XBBD" with entries such as "TSY10Y.RC".
 */
const curveBlock = ([code, name, spread, half, terms, over]: Row, list: List): Block => [
  `${code}.${list.ending}.XBBD`,
  words(terms).map((term) => {
    const identity = { type: list.type, name: `${name} ${term}` }
    return termEntry(`${code}${term}.${list.ending}`, term, identity, ({ curves }) => {
      const years = tenorYears(term)
      // Without a rate to compare with, this stays undefined and 0 is subtracted below, which
      // leaves the plain yield.
      const floating = over && curves.swapCurve(over)
      const mean: Series = (minute) =>
        curves.yieldOf(spread, years, minute) - (floating?.(years, minute) ?? 0)
      // `half` is in basis points and the mean in percent, hence the division: a mean of 1.80 and
      // a half of 2 give 1.82 for the bid and 1.78 for the offer.
      const side = (sign: number) => (minute: number) => mean(minute) + (sign * half) / 100
      // Who buys wants the higher yield.
      return { price: mean, groups: { 1: mean, 6: side(1), 7: side(-1) } }
    })
  }),
]

const quoted = { kind: 'swapCurve', category: 309 } as const

/**
 * The pattern fits both lists, since "SPRC" ends in "RC" too.
 */
const tenors: Family = {
  ...quoted,
  market: 'BONDCFES',
  type: 'BRRC',
  typeNames: { BRRC: '实时收益率曲线', DBRRC: '浮动利率点差实时收益率曲线' },
  ...onDemand(/RC\.XBBD$/, () =>
    lists.flatMap((list) => list.rows.map((row) => curveBlock(row, list))),
  ),
}

const curveLists: Family = {
  ...quoted,
  market: 'XBBD',
  type: 'BOND.RC',
  ...onDemand(/^XBBD\.BOND\./, () =>
    lists.map((list) => {
      // Gives the keys "XBBD.BOND.RC" and "XBBD.BOND.SPRC", which must keep the beginning that the
      // pattern above asks for.
      const type = `BOND.${list.ending}`
      return [`XBBD.${type}`, list.rows.map((row) => blockRow(curveBlock(row, list), type, row[1]))]
    }),
  ),
}

export const yieldCurveFamilies = [tenors, curveLists]

/*
 * Decides which bonds stand in which list, and builds the points of the closing curves. A bond
 * family is handed the name of a block, looks up the test that belongs to it, runs that over the
 * securities of the ground and answers with codes; a name it doesn't know gives undefined, not an
 * empty list. Interbank lists start from the record of a bond's deals, whose code ends in T, and
 * swap that ending for the one of the record wanted. Curve points have no bonds behind them: they
 * are priced straight from the shared curves.
 */
import { tenorYears } from '@/dictionaries/format/tenors'
import { words } from '@/dictionaries/words'
import type { Bond } from '../../../models/bonds'
import type { SpreadName } from '../../../models/curves'
import type { Security } from '../../../security'
import { onDemand, termEntry, type Block } from '../../blocks'
import type { Family, Ground } from '../../family'
import { isLiquid } from './bonds'

const ofClass =
  (...classes: string[]) =>
  ({ bondClass }: Bond) =>
    classes.includes(bondClass)

/**
 * The term must match exactly. Years are months divided by 12, so 36, 60 and 120 months give the
 * whole numbers 3, 5 and 10 asked for here.
 */
const ofBanks = (term: number) => (bond: Bond) => bond.bondClass === 'FIZ' && bond.years === term

/** The interbank market's quotes by the class of their bonds. Banks raise their second tier for ten years. */
const quoteBlocks = new Map(
  Object.entries({
    TSY: ofClass('GZ'),
    PFB: ofClass('GK', 'FGK'),
    COM: ofBanks(3),
    COMT2: ofBanks(10),
    FB: ofBanks(5),
    MUN: ofClass('DFZ'),
    CP: ofClass('DR'),
    SCP: ofClass('CDR'),
    MTN: ofClass('ZP'),
    CORP: ofClass('QYZ'),
    ABS: ofClass('ABS'),
  }).map(([name, fits]) => [`${name}.Q.XBBD`, fits]),
)

/**
 * Securities without a bond are passed over before `fits` is called, so a test may rely on getting
 * one.
 */
const codesOf = ({ all }: Ground, market: string, fits: (bond: Bond) => boolean) =>
  all.filter((one) => one.market === market && one.bond && fits(one.bond())).map(({ code }) => code)

const quotedBonds: Family = {
  market: 'BONDCFES',
  type: 'FBCR',
  kind: 'interbankBond',
  category: 501,
  blockOf(block, ground) {
    const fits = quoteBlocks.get(block)
    const codes = fits && codesOf(ground, 'BONDCFES', fits)
    // A code with another ending is dropped, since the replacement would leave it as it is and
    // list the wrong record.
    return codes?.flatMap((code) => (code.endsWith('.T') ? code.replace(/T$/, 'Q') : []))
  },
}

/**
 * A missing issuer rating is what marks the state here. The security must have a bond, or the call
 * throws.
 */
const isOfState = ({ bond }: Security) => !bond!().issuerRating
const isMade = ({ kind }: Security) => isLiquid(kind)
const isBusy = (one: Security) => isMade(one) && isOfState(one)

/** The kinds of business beside the deals of the whole market: the ending of their records, and the bonds that have one. */
const businessKinds = new Map<string, [ending: string, has: (bond: Security) => boolean]>([
  ['BONDCFES.FBCR', ['Q', isMade]],
  ['BONDCFES.BCLR', ['XQ', isBusy]],
  ['BONDCFES.FBSCR', ['DQ', isMade]],
  ['BONDCFES.FBCLR', ['SQ', isBusy]],
  // Only a company's deals ever lie far off.
  ['BONDCFES.BCOQ', ['CT', isOfState]],
])

const bondsByKind: Family = {
  ...quotedBonds,
  // The type is compared first, so `has` meets only records of deals. For `BONDCFES.BCLR` a code
  // ending in `.T` comes out ending in `.XQ`, provided the bond is both liquid and without an
  // issuer rating.
  blockOf(list, { all }) {
    const [ending, has] = businessKinds.get(list) ?? []
    const bonds = has && all.filter((one) => one.type === 'FBR' && has(one))
    return bonds?.map(({ code }) => code.replace(/T$/, ending!))
  },
}

const corporateBonds = ['XSHG', 'XSHE'].map((market): Family => ({
  market,
  type: 'D.CPF',
  kind: 'bond',
  category: 508,
  // Both exchanges answer to this one block, each with the codes of its own market, which are
  // listed unchanged.
  blockOf: (block, ground) =>
    block === 'X03937.XI.VEPUIF' ? codesOf(ground, market, ofClass('GSZ')) : undefined,
}))

const LONG = '1Y 2Y 3Y 5Y 7Y 10Y 30Y'
const SHORT = '1M 3M 6M 9M 1Y'

/** Code, name, the class or rating whose curve it follows, basis points above that, and its terms. */
const closingCurves: [string, string, SpreadName, number, string][] = [
  ['TSY', '国债', 'treasury', 0, LONG],
  ['CDB', '国开行', 'developmentBank', 0, LONG],
  ['ADBC', '农发行', 'policyBank', 0.5, LONG],
  ['EIBC', '进出口行', 'policyBank', 0, LONG],
  ['GSA', '政府支持机构债', 'agency', 0, LONG],
  ['GSATD', '政府支持机构债(减税)', 'agency', -5, LONG],
  ['GCORPAAA+', '有担保企业债(AAA+)', 'AAA', -9, LONG],
  ['GCORPAAA', '有担保企业债(AAA)', 'AAA', -3, LONG],
  ['NGCORPAAA', '无担保企业债(AAA)', 'AAA', 1, LONG],
  ['CBB', '央行票据', 'treasury', 2, `${SHORT} 2Y 3Y`],
  ['MTNAAA+', '中期票据(AAA+)', 'AAA', -6, `${SHORT} 2Y 3Y 5Y`],
  ['MTNAAA', '中期票据(AAA)', 'AAA', 0, `${SHORT} 2Y 3Y 5Y`],
  ['MTNAAA-', '中期票据(AAA-)', 'AAA', 6, `${SHORT} 2Y 3Y 5Y`],
  ['CPAAA+', '短期融资券(AAA+)', 'AAA', -7, SHORT],
  ['CPAAA', '短期融资券(AAA)', 'AAA', -1, SHORT],
  ['CPAAA-', '短期融资券(AAA-)', 'AAA', 5, SHORT],
]

/** Points of a curve are quoted in basis points. */
const curveBlock = ([code, name, spread, above, terms]: (typeof closingCurves)[number]): Block => [
  `${code}.SC.XBBD`,
  words(terms).map((term) =>
    termEntry(
      `${code}${term}.SC`,
      term,
      { name: name + term, traits: { decimals: 2 } },
      ({ curves }) => ({
        // Yields are in percent, so the factor of 100 comes before the basis points are added: at
        // an AAA yield of 2.00, `MTNAAA+` with its -6 shows 194.
        price: (minute) => curves.yieldOf(spread, tenorYears(term), minute) * 100 + above,
      }),
    ),
  ),
]

/**
 * The pattern has to go with the block names that `curveBlock` makes: a curve named with another
 * ending would not match it.
 */
const termPoints: Family = {
  market: 'BONDCFES',
  type: 'SC',
  kind: 'closingCurve',
  category: 309,
  ...onDemand(/\.SC\.XBBD$/, () => closingCurves.map(curveBlock)),
}

/**
 * The first two share market and type, and are told apart only by the block names they know, which
 * don't overlap.
 */
export const bondListFamilies = [quotedBonds, bondsByKind, ...corporateBonds, termPoints]

/*
 * Turns tables of bond programmes into the securities of the interbank market and the exchanges.
 * Each row becomes a programme, the programme a list of issues for the day, and each issue a
 * member with a code, a liquidity and prices. Terms and records of a bond are worked out at first
 * use and then shared by its deals, quotes and valuations, which therefore agree with each other.
 * The two families differ in how they form codes, and only interbank bonds keep companion records.
 */
import { once } from '@/dictionaries/once'
import type { Kind } from '../../../kinds'
import { fraction, hash, hashText } from '../../../random'
import { dayOfDate } from '../../../time/calendar'
import type { Family, Ground, Member } from '../../family'
import { bondOf, issuersOf, issuesOf, stateIssuer, type Issue, type Programme } from './bondIssues'
import { recordsOf } from './bondRecords'

const treasury = [stateIssuer('国债', '中华人民共和国财政部')]
/**
 * Programmes count in months: `years(1, 10)` gives 12 and 120.
 */
const years = (...terms: number[]) => terms.map((term) => term * 12)

/**
 * What follows the code is passed on to `programme` as it stands, so the columns of the tables
 * must keep the order of its parameters.
 */
type Row = [code: string, ...Parameters<typeof programme>]

function programme(
  name: string,
  bondClass: string,
  category: number,
  count: number,
  months: number[],
  issuers: Programme['issuers'],
  spread?: Programme['spread'],
): Programme {
  return { name, bondClass, category, count, months, issuers, spread }
}

/** A code holds the year and a running number of as many digits as it has "#". */
function interbankRows(ground: Ground): Row[] {
  const { companies, cities, banks, provinces } = issuersOf(ground)
  const development = [stateIssuer('国开', '国家开发银行')]
  const exports = [stateIssuer('进出', '中国进出口银行')]
  const farming = [stateIssuer('农发', '中国农业发展银行')]
  const railway = [stateIssuer('铁道', '中国国家铁路集团有限公司')]
  const policyTerms = years(1, 2, 3, 5, 7, 10, 10, 15, 20, 30)
  // prettier-ignore
  return [
    ['yy00##', '{yy}附息国债{##}', 'GZ', 501, 150, years(1, 2, 3, 5, 7, 10, 10, 20, 30, 30), treasury, 'treasury'],
    ['yy02##', '{yy}{issuer}{##}', 'GK', 505, 110, policyTerms, development, 'developmentBank'],
    ['yy03##', '{yy}{issuer}{##}', 'FGK', 505, 70, policyTerms, exports, 'policyBank'],
    ['yy04##', '{yy}{issuer}{##}', 'FGK', 505, 70, policyTerms, farming, 'policyBank'],
    ['yy05###', '{yy}{issuer}债{##}', 'DFZ', 502, 380, years(3, 5, 7, 10, 15, 30), provinces, 'localGovernment'],
    ['yy81###', '{yy}{issuer}{##}', 'QTLLZ', 505, 30, years(5, 10, 20), railway, 'agency'],
    ['11yy#####', '{yy}{issuer}CD{###}', 'NCD', 504, 320, [1, 3, 6, 9, 12, 12], banks, 'deposit'],
    ['yy28###', '{yy}{issuer}债{##}', 'FIZ', 505, 160, years(3, 3, 5, 10), banks],
    ['04yy#####', '{yy}{issuer}CP{###}', 'DR', 513, 220, [12], companies],
    ['01yy#####', '{yy}{issuer}SCP{###}', 'CDR', 514, 280, [3, 6, 9, 9], companies],
    ['10yy#####', '{yy}{issuer}MTN{###}', 'ZP', 512, 700, years(2, 3, 3, 5, 5, 7, 10, 15), companies],
    ['yy80###', '{yy}{issuer}债{##}', 'QYZ', 507, 230, years(5, 7, 7, 10), cities],
    ['03yy#####', '{yy}{issuer}PPN{###}', 'PPN', 509, 150, years(2, 3, 5), companies],
    ['08yy#####', '{yy}{issuer}ABN{###}优先', 'ABS', 510, 90, years(1, 2, 3), companies],
    ['13yy#####', '{yy}{issuer}GN{###}', 'QTXYZ', 512, 40, years(3, 5), companies],
  ]
}

/** Here a code is the first of a run, which begins again once its bonds have matured. */
function exchangeRows(ground: Ground): [market: string, type: string, ...Row][] {
  const { companies, cities, provinces } = issuersOf(ground)
  // These are in months too, like the terms of the interbank rows.
  const [stateTerms, terms] = [years(1, 2, 3, 5, 7, 10, 30), years(2, 3, 3, 5, 5, 10)]
  // prettier-ignore
  return [
    ['XSHG', 'D.GBF', '019640', '{yy}国债{##}', 'GZ', 501, 90, stateTerms, treasury, 'treasury'],
    ['XSHE', 'D.GBF', '102200', '{yy}国债{##}深', 'GZ', 501, 40, stateTerms, treasury, 'treasury'],
    ['XSHG', 'D.GBF', '173000', '{yy}{issuer}{##}', 'DFZ', 502, 170, years(5, 7, 10, 30), provinces, 'localGovernment'],
    ['XSHG', 'D.CPF', '155000', '{yy}{issuer}{##}', 'GSZ', 508, 600, terms, companies],
    ['XSHE', 'D.CPF', '148000', '{yy}{issuer}G{#}', 'GSZ', 508, 330, terms, companies],
    ['XSHG', 'D.CBF', '152000', '{yy}{issuer}Q{#}', 'QYZ', 507, 150, years(5, 7, 10), cities],
    ['XSHE', 'D.CBF', '111000', '{yy}{issuer}S{#}', 'QYZ', 507, 50, years(5, 7, 10), cities],
    ['XSHG', 'D.CPF', '189000', '{yy}{issuer}A{#}', 'ABS', 510, 70, years(1, 2, 3), companies],
  ]
}

/** The state's bonds deal all the time while yields are read from them; most others seldom, and not every day. */
const liquidities = {
  busy: { deals: 0, silence: 0, volume: 2e10, lot: 1_000_000 },
  steady: { deals: 0.06, silence: 0.05 },
  rare: { deals: 0.012, silence: 0.35 },
} satisfies Record<string, Partial<Kind>>

/** Makers quote what deals more than seldom. */
export const isLiquid = ({ deals }: Kind) => deals !== liquidities.rare.deals

/**
 * Unlike the rare rate of 0.012, this counts as liquid for `isLiquid`.
 */
const eagerQuotes = { deals: 1 }

/** Others' lists of deals: they repeat those of the whole market, each for some of the bonds. */
const repeatedDeals = (code: string) =>
  Object.fromEntries(
    Object.entries({ '.DQ': 'FBSCR', '.CT': 'BCOQ', '.SQ': 'FBCLR' }).map(([ending, type]) => [
      ending,
      { type, tradesAs: `${code}.BONDCFES` },
    ]),
  )

/**
 * `code` is what the bond is listed under, `number` what its records tell. They are the same
 * unless the caller passes another number.
 */
function memberOf(issue: Issue, code: string, ground: Ground, number = code): Member {
  // Listing a member must stay cheap, as there are thousands. Terms and records are made only when
  // something asks for them, and once for each member.
  const bond = once(() => bondOf(issue, ground))
  const records = once(() => recordsOf(bond(), issue.name, number, ground))
  // Drawn from the issue's own seed, so a bond keeps its liquidity from day to day. A draw of 0.3
  // makes a bond steady if its issuer has no rating, but rare if it has one.
  const isSteady = fraction(issue.seed, 9) < (issue.issuer.issuerRating ? 0.1 : 0.5)
  // One watch that holds on the day is enough. An issue without watches is never busy.
  const isBusyOn = (day: number) => issue.watches.some((isWatchedOn) => isWatchedOn(day))
  const usual = liquidities[isSteady ? 'steady' : 'rare']
  return {
    code,
    name: issue.name,
    category: issue.programme.category,
    // Being watched takes precedence over the usual liquidity, and only for the days it lasts.
    traitsOn: (day) => (isBusyOn(day) ? liquidities.busy : usual),
    listed: issue.issued,
    bond,
    pricing: () => records().deals(),
    companions: () => ({
      '.Q': {
        type: 'FBCR',
        kind: 'bondQuote',
        // On other days the quotes get no traits of their own from here.
        traitsOn: (day) => (isBusyOn(day) ? eagerQuotes : undefined),
        pricing: () => records().quotes(),
      },
      '.XQ': {
        type: 'BCLR',
        kind: 'bondQuote',
        // These quotes are eager on every day, whether the bond is watched or not.
        traitsOn: () => eagerQuotes,
        pricing: () => records().anonymousQuotes(),
      },
      ...repeatedDeals(code),
      '.V': {
        type: 'FBCV',
        kind: 'bondValuation',
        traitsOn: undefined,
        // Both valuations come from the same `records()` as the deals. Making new records here
        // would repeat the work for each companion.
        pricing: () => records().closeValuation(),
      },
      '.RV': {
        type: 'FBRV',
        kind: 'bondIndex',
        traitsOn: undefined,
        pricing: () => records().runningValuation(),
      },
    }),
  }
}

/**
 * The seed mixes the market's with the row's code, so adding or moving a row leaves the issues of
 * the others alone, whereas changing a code gives its row other issues.
 */
const issuesOfRow = (
  [code, ...terms]: Row,
  { seed, date }: Ground,
  { isWatched = false, firstDay }: { isWatched?: boolean; firstDay?: number } = {},
) =>
  issuesOf(
    { ...programme(...terms), isWatched },
    hash(seed, hashText(code)),
    dayOfDate(date),
    firstDay,
  )

function interbankMembers(ground: Ground, firstDay?: number): Member[] {
  return interbankRows(ground).flatMap((row) => {
    const [form, , bondClass] = row
    // Counts from the first "#" to the end, so the form must end in its run of "#": "11yy#####"
    // has 5 digits.
    const digits = form.length - form.indexOf('#')
    // Only the bonds of the treasury and of the development bank are watched, and so only they can
    // become busy.
    const isWatched = bondClass === 'GZ' || bondClass === 'GK'
    const members = issuesOfRow(row, ground, { isWatched, firstDay }).map((issue, index) => {
      const { year, ofYear } = issue
      // For the form "11yy#####", the year "26" and the running number 7, "1126" and "00007" make
      // 112600007.
      const number =
        form.slice(0, -digits).replace('yy', year) + String(ofYear).padStart(digits, '0')
      // Servers have gaps in their tables, which terminals must step over.
      const told = bondClass === 'QTXYZ' && !index ? 'NULL' : number
      // Only the number told in the records can be "NULL". The code and `gilCode` keep the real
      // one, so the bond can still be found.
      const member = memberOf(issue, `CN${number}.T`, ground, told)
      member.gilCode = `${number}.IB`
      return member
    })
    // Turns round the issues within a row; the rows keep their order. It comes after the
    // numbering, so `index` 0 above is the issue that ends up last.
    return members.reverse()
  })
}

/** A trailing ".T" is the record of a bond's deals; ".Q" has its quotes, ".V" and ".RV" its valuations. */
const interbankBonds: Family = {
  market: 'BONDCFES',
  type: 'FBR',
  typeNames: {
    FBR: '现券买卖',
    FBCR: '现券报价',
    FBCV: '收盘估值',
    FBRV: '动态估值',
    BCLR: 'X-bond报价',
    FBSCR: '做市成交',
    BCOQ: '清洗后全市场成交',
    FBCLR: '选券处理后做市成交',
  },
  kind: 'interbankBond',
  category: 501,
  changes: 'byDay',
  members: interbankMembers,
  membersSince: interbankMembers,
}

/** While a long bond is alive, several short ones come and go. */
const CODES_OF_A_BOND = 5

/**
 * Market and type given here are those of the family. Each member sets its own from its row, so
 * one family serves both exchanges and several types.
 */
const exchangeBonds: Family = {
  market: 'XSHG',
  type: 'D.CPF',
  kind: 'bond',
  category: 508,
  changes: 'byDay',
  members: (ground) =>
    exchangeRows(ground).flatMap(([market, type, ...row]) =>
      issuesOfRow(row, ground).map((issue) => {
        // A row of 600 bonds has 3000 codes, from 155000 to 157999. Issue 3007 gets place 7 and
        // thus 155007, long after the issue numbered 7 had it. With fewer codes, a new bond could
        // meet an old one that is still alive.
        const place = issue.number % (issue.programme.count * CODES_OF_A_BOND)
        // As a number, "019640" loses its leading zero, which the padding restores: place 12 gives
        // "019652".
        const code = String(Number(row[0]) + place).padStart(6, '0')
        const member = memberOf(issue, code, ground)
        // Removes the companions that `memberOf` made, as their types belong to the interbank
        // market.
        return Object.assign(member, { market, type, companions: undefined })
      }),
    ),
}

export const bondFamilies = [interbankBonds, exchangeBonds]

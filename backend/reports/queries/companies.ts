/*
 * Answers one query with a company's figures, a convertible's terms or an exchange-traded fund's
 * creation terms. The number in InterType picks a pair from a table: a test of which securities
 * the set suits, and the function that reads it. The code asked for is resolved to securities, the
 * first to pass the test is read, and the answer has one row or none.
 */
import { text } from '../../http/call'
import { accruedInterest, yearsLeft } from '../../market/models/bonds'
import { fraction } from '../../market/random'
import { isConvertible, type Security } from '../../market/security'
import { dateOfDay, dayOfDate } from '../../market/time/calendar'
import { splitCode } from '../../market/universe/draft'
import { round } from '../../quote/numbers'
import type { QuoteSource } from '../../quote/source'
import { UNTIL_CONVERSION, unconvertedPart } from '../../quote/worth'
import { earningsOf, summaryOf } from '../accounts'
import { worthBefore, dashed, ofQuote, type Subject } from '../indicators'
import { bySecurity, type Queries, type Query } from './query'

const exchangeNames: Record<string, string> = { XSHG: '上交所', XSHE: '深交所', NEEQ: '北交所' }

/**
 * Needs a security with both a bond and an underlying, which is why the table pairs it with the
 * test for convertibles.
 */
function conversionTerms(subject: Subject) {
  const { source, security } = subject
  const bond = security.bond!()
  const today = dayOfDate(source.market.moment(security).date)
  const unconverted = unconvertedPart(source, security)
  // The bond's rating falls back to its issuer's. The unconverted part is a fraction: at 0.85 the
  // balance is 85% of the issue's size and the ratio reads "85.00%".
  return {
    bondrating: bond.rating ?? bond.issuerRating,
    subjectrating: bond.issuerRating,
    term: round(bond.years, 2),
    remaining: yearsLeft(bond, today),
    currentcoupon: `${bond.coupon.toFixed(2)}%`,
    interestratetype: '固定利率',
    accruedinterest: round(accruedInterest(bond, today)),
    ifguarantee: bond.enhancement === 'WDB' ? '否' : '是',
    specialterms: '赎回,回售,下修',
    stockexchstartdate: dashed(dateOfDay(bond.issued + UNTIL_CONVERSION)),
    delistingday: dashed(dateOfDay(bond.matures)),
    bondbalance: bond.size * unconverted,
    nconvertratio: `${(unconverted * 100).toFixed(2)}%`,
    converttostockprice: source.market.conversionPrice(security),
    convertsecucode: splitCode(security.underlying!).code,
    netdebtvalue: ofQuote('straight_bond_value')(subject),
    market: exchangeNames[security.market],
  }
}

function creationTerms(subject: Subject) {
  // One draw settles both the size of the unit and the cash portion, so the two move together.
  const chance = fraction(subject.security.seed, 185)
  const miniredemptionunit = chance < 0.5 ? 1_000_000 : 500_000
  const worth = round(miniredemptionunit * worthBefore(subject, 0), 2)
  // With a chance of 0.4 and a worth of 1.5 a share, the unit of 1,000,000 is worth 1,500,000 and
  // the cash portion is 3,000. Below a chance of 0.3 the cash portion is negative.
  return {
    miniredemptionunit,
    purchaseandredemption: 1,
    upperlimitofcashsubsratio: 50,
    estimatedcashportion: round(worth * (chance - 0.3) * 0.02, 2),
    mininetvalofredeunit: worth,
  }
}

const isCompany = ({ shares }: Security) => shares > 0

/** By their numbers: whom a set of figures is for, and what it holds. */
const dataSets: Record<string, [(security: Security) => boolean, (subject: Subject) => object]> = {
  1: [isCompany, summaryOf],
  2: [isCompany, earningsOf],
  5: [isConvertible, conversionTerms],
  6: [({ type }) => type === 'EM.ETF', creationTerms],
}

/** The vendor's fund tables know an exchange-traded fund as an open-end one. */
const withListedFunds = (source: QuoteSource, code: string) =>
  bySecurity(source, [code.replace(/OF$/, 'SH'), code.replace(/OF$/, 'SZ')])

const fundamentals: Query = (source, query) => {
  // An InterType without an entry is read as 1, the company summary.
  const [isFor, read] = dataSets[text(query, 'InterType')] ?? dataSets[1]!
  // 510300.OF is tried as 510300.SH, then as 510300.SZ. A code that does not end in OF is merely
  // looked up twice, and the first match is taken.
  const security = withListedFunds(source, text(query, 'GilCode')).find(isFor)
  return security ? [read({ source, security })] : []
}

export const companyQueries: Queries = { FTFinaData: fundamentals }

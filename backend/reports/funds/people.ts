/*
 * Fills the tables about the house behind a fund and about the fund's manager. Both start from one
 * fund, widen to the funds of its house and then add up scales, count people or compare returns
 * over that group. Managers are not stored anywhere: managerOf derives a name from a fund, and
 * funds are grouped or filtered by that name. Dates of service follow from the takeover days of
 * the funds concerned.
 */
import { groupBy } from '@/dictionaries/groupBy'
import { hashText } from '../../market/random'
import type { Security } from '../../market/security'
import { dayOfDate } from '../../market/time/calendar'
import { houses } from '../../market/universe/funds'
import { round } from '../../quote/numbers'
import type { QuoteSource } from '../../quote/source'
import { dashed } from '../indicators'
import {
  companyName,
  fundsOfHouse,
  leaderOf,
  managerOf,
  ownersOf,
  reportedQuarters,
  scaleOf,
  sumOfScales,
  takeoverOf,
} from './houses'
import { type FundTables, styles } from './profile'
import { peersOf, ranked, returnOver, valueDay } from './returns'

/** Since the manager of these funds took over the first of them. */
const yearsOfService = (source: QuoteSource, funds: readonly Security[]) =>
  (valueDay(source, funds[0]!) - dayOfDate(Math.min(...funds.map(takeoverOf)))) / 365

export const fundCompany: FundTables = (source, fund) => {
  const { house } = fund.fund!
  const funds = fundsOfHouse(source, house)
  const scale = sumOfScales(source, funds)
  // Strictly larger houses are counted, so a house never counts itself and equal ones share a
  // rank. Scales of 300, 200 and 200 give 1/3, 2/3 and 2/3.
  const larger = houses.filter((other) => sumOfScales(source, fundsOfHouse(source, other)) > scale)
  // One number of years for each manager, counted from the earliest takeover among that manager's
  // funds. The average below divides by this length, and its reduce has no starting value, so the
  // list must not be empty.
  const services = [...groupBy(funds, managerOf).values()].map((own) => yearsOfService(source, own))
  // Quarter labels are cut from the date: 20260930 gives year 26 and month 09, which divided by 3
  // makes 26Q3.
  return {
    FundCompanyInfo: [
      {
        b2: companyName(house),
        a0: `${1998 + (hashText(house) % 8)}-04-09`,
        a1: leaderOf(house),
        a4: funds.length,
        a5: scale,
      },
    ],
    FundManagementInfo: [
      {
        ranking: `${larger.length + 1}/${houses.length}`,
        numberofpeople: services.length,
        avginvestmentperiod: round(services.reduce((a, b) => a + b) / services.length, 2),
      },
    ],
    FundNetWorthInfo: reportedQuarters(source, fund).map((quarter) => ({
      a0: `${String(quarter).slice(2, 4)}Q${Number(String(quarter).slice(4, 6)) / 3}`,
      a1: sumOfScales(source, funds, quarter),
    })),
    ProductStructureInfo: [...groupBy(funds, (one) => styles[one.fund!.style].name)].map(
      ([name, ofStyle]) => ({
        a0: `${name}基金`,
        a1: ofStyle.length,
        a2: sumOfScales(source, ofStyle),
      }),
    ),
    ShareholderStatusInfo: ownersOf(house).map(([a0, a1]) => ({ a0, a1 })),
  }
}

export const fundManager: FundTables = (source, fund) => {
  const { house } = fund.fund!
  const name = managerOf(fund)
  const today = valueDay(source, fund)
  // The house is filtered first because a name identifies a manager within a house, where the
  // seven indices have different given names. Nothing ensures that between houses.
  const funds = fundsOfHouse(source, house).filter((one) => managerOf(one) === name)
  const terms = funds.map((one) => {
    const from = dayOfDate(takeoverOf(one))
    // Peers are measured from this fund's own takeover to today, so the rank compares returns over
    // one and the same span.
    const [returnonservice, returnranking] = ranked(peersOf(source, one), one, (peer) =>
      returnOver(source, peer, [from, today]),
    )
    const begindate = dashed(takeoverOf(one))
    return { pastfundname: one.name, returnonservice, returnranking, begindate, enddate: null }
  })
  // Names the fund with the highest figure; on a tie indexOf finds the first. The index is handed
  // on so that a figure can be read from terms, which must keep the order of funds.
  const best = (figureOf: (one: Security, index: number) => number) => {
    const figures = funds.map(figureOf)
    return funds[figures.indexOf(Math.max(...figures))]!.name
  }
  // The longest held fund needs the earliest takeover, so the date is negated: -20180310 is
  // greater than -20210310 and wins.
  return {
    FundManagerInfo: [
      {
        name,
        nowlengthofservice: round(yearsOfService(source, funds), 1),
        pastfund: funds.length,
        inofficefund: funds.length,
        scaleundermanage: sumOfScales(source, funds),
        personaldata: null,
        resume: `${name}，硕士研究生，具有基金从业资格。曾任证券公司研究员，后加入${companyName(house)}，历任研究员、基金经理助理。现任${funds.map((one) => one.name).join('、')}的基金经理。`,
        longestfund: best((one) => -takeoverOf(one)),
        bestfund: best((_, index) => terms[index]!.returnonservice!),
        largestfund: best((one) => scaleOf(source, one)),
      },
    ],
    TopFiveInfo: reportedQuarters(source, fund).map((quarter) => ({
      quarterlydate: dashed(quarter),
      quarterlyscale: sumOfScales(source, funds, quarter),
    })),
    PastFundInfo: terms,
  }
}

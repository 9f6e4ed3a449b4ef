/*
 * Fills the tables of a fund's profile: its terms and holdings in basicInfo, its value, returns
 * and rankings in capitalInfo. The styles table supplies wording, fees and usual holdings by the
 * fund's mandate, and the modules for houses and returns supply people, scales and performance.
 * Both functions count back from the fund's own value day and leave out quarters before its
 * founding. Funds with an income get extra fields through incomeFields, which both tables spread
 * in.
 */
import { fraction } from '../../market/random'
import type { Mandate, Security } from '../../market/security'
import { dateOfDay, dayOfDate } from '../../market/time/calendar'
import { round } from '../../quote/numbers'
import type { QuoteSource } from '../../quote/source'
import { dashed, indicatorValue } from '../indicators'
import { companyName, foundingOf, managerOf, reportedQuarters, scaleOf, trusteeOf } from './houses'
import {
  firstDayOf,
  incomeOf,
  monthsBefore,
  peersOf,
  ranked,
  returnOver,
  valueDay,
  yearlyReturn,
} from './returns'

/** The rows of each table, by its name. */
export type FundTables = (source: QuoteSource, fund: Security) => Record<string, object[]>

/**
 * The tuples are read by position, so their order is part of the contract: basicInfo unpacks the
 * fees and assetsOf the holdings.
 */
interface Style {
  name: string
  description: string
  risk: string
  /** In per cent: to buy, to sell, and of a year for managing, keeping and selling. */
  fees: [number, number, number, number, number]
  /** The usual part of shares and of bonds, in per cent. */
  holds: [number, number]
}

/**
 * The record is keyed by the mandate's styles, so a new style does not compile until it has an
 * entry here. The names also serve to group a house's products.
 */
export const styles: Record<Mandate['style'], Style> = {
  mixed: {
    name: '混合型',
    description: '偏股混合型',
    risk: '中高',
    fees: [1.5, 1.5, 1.2, 0.2, 0],
    holds: [82, 8],
  },
  index: {
    name: '股票型',
    description: '被动指数型',
    risk: '中高',
    fees: [1.2, 1.5, 0.5, 0.1, 0],
    holds: [93, 0],
  },
  bond: {
    name: '债券型',
    description: '纯债型',
    risk: '中低',
    fees: [0.8, 1.5, 0.3, 0.1, 0],
    holds: [0, 92],
  },
  money: {
    name: '货币型',
    description: '货币市场型',
    risk: '低',
    fees: [0, 0, 0.25, 0.05, 0.25],
    holds: [0, 55],
  },
}

/** The reported quarters that a fund has lived to see. */
const ownQuarters = (source: QuoteSource, fund: Security) =>
  reportedQuarters(source, fund).filter((quarter) => quarter >= foundingOf(fund))

/** What is neither shares nor bonds nor a little else is cash. */
function assetsOf({ seed, fund }: Security) {
  // Both parts use the same random key and so move by one common factor. With fraction between 0
  // and 1 it runs from 0.94 to 1.02, which takes a usual 82 to between 77.08 and 83.64.
  const [shares = 0, bonds = 0] = styles[fund!.style].holds.map((usual) =>
    round(usual * (0.94 + fraction(seed, 167) * 0.08), 2),
  )
  const rest = round(0.6 + fraction(seed, 168) * 2, 2)
  // Cash is what remains, so the parts add up to 100: shares of 80, bonds of 8 and a rest of 1.5
  // leave 10.5. Raising a style's usual holdings much further could push cash below zero, as 93
  // already reaches 94.86.
  const parts = {
    股票: shares,
    债券: bonds,
    现金: round(100 - shares - bonds - rest, 2),
    其他: rest,
  }
  return Object.entries(parts).map(([assettype, assetratio]) => ({ assettype, assetratio }))
}

function incomeFields(source: QuoteSource, fund: Security) {
  const day = valueDay(source, fund)
  // Without an income the result is falsy, and spreading it adds no fields.
  return fund.fund!.income && { annuadate: dashed(dateOfDay(day)), ...incomeOf(fund, day) }
}

export const basicInfo: FundTables = (source, fund) => {
  const { name, risk, fees } = styles[fund.fund!.style]
  const [buying, selling, managing, keeping, sales] = fees.map((fee) => `${fee.toFixed(2)}%`)
  // This is empty for a fund founded after the last reported quarter. Its allocation date is then
  // undefined and its tables of scales and assets have no rows.
  const quarters = ownQuarters(source, fund)
  return {
    BasicInfo: [
      {
        risk,
        timeofestablishment: dashed(foundingOf(fund)),
        modeofoperation: '开放式',
        investmenttype: name,
        subscriptionstatus: '开放申购',
        initialmoney: fund.fund!.income ? 1 : 10,
        maxsubscriptionrate: buying,
        maxiredemptionrate: selling,
        managementrate: managing,
        escrowrate: keeping,
        salesservicerate: sales,
        assetallocation: quarters[0] && dashed(quarters[0]),
        ...incomeFields(source, fund),
      },
    ],
    TopFiveDateAndScaleInfo: quarters.map((quarter) => ({
      quarterlydate: dashed(quarter),
      quarterlyscale: scaleOf(source, fund, quarter),
    })),
    AssetInfo: quarters.length ? assetsOf(fund) : [],
  }
}

/** The beginnings of the fields of the periods, with their months. */
const periods = { month: 1, tmonth: 3, smonth: 6, year: 12, tyear: 36, fyear: 60 }

export const capitalInfo: FundTables = (source, fund) => {
  const today = valueDay(source, fund)
  const peers = peersOf(source, fund)
  // A fund that did not yet exist at the start of a span gives undefined, so a short life is not
  // passed off as a return over the full span.
  const over = (from: number, to: number) => (one: Security) =>
    from < firstDayOf(one) ? undefined : returnOver(source, one, [from, to])
  const ever = (one: Security) => returnOver(source, one, [firstDayOf(one), today])
  const lastYear = over(monthsBefore(today, 12), today)

  // The keys become the beginnings of field names below: month leads to monthupanddown and
  // monthranking. The last two have no fixed span, one running from the first day and the other
  // being a yearly rate.
  const figures = {
    ...Object.fromEntries(
      Object.entries(periods).map(([name, months]) => [
        name,
        over(monthsBefore(today, months), today),
      ]),
    ),
    est: ever,
    ann: (one: Security) => yearlyReturn(source, one),
  }
  const performance = Object.entries(figures).flatMap(([name, figureOf]) => {
    const [change, rank] = ranked(peers, fund, figureOf)
    return [
      [`${name}upanddown`, change],
      [`${name}ranking`, rank],
    ]
  })

  const thisYear = Math.floor(dateOfDay(today) / 10_000)
  const years = [0, 1, 2, 3, 4].flatMap((back) => {
    // A year runs from the last day of the year before to its own last day. In 2026, back 0 gives
    // 20251231 to 20261231, cut to today on the next line, and back 1 gives 20241231 to 20251231.
    const [from, to] = [1, 0].map((less) => dayOfDate((thisYear - back - less) * 10_000 + 1231))
    const [ngr, ranking] = ranked(peers, fund, over(from!, Math.min(to!, today)))
    // A year for which the fund has no return is dropped, so a young fund shows fewer than five.
    return ngr === null ? [] : { date: back ? `${thisYear - back}年` : '今年以来', ngr, ranking }
  })

  const value = (id: string) => indicatorValue(id, { source, security: fund })
  const { name, description } = styles[fund.fund!.style]
  // Similar funds leave out the fund itself and are sorted by the rounded return before the first
  // five are taken. A peer younger than a year counts as 0 there, which places it above those that
  // lost.
  return {
    CapitalInfo: [
      {
        newdate: dashed(dateOfDay(today)),
        latestnetworth: value('61938'),
        latestincrease: value('61942'),
        accumulatednet: value('32095'),
        ...incomeFields(source, fund),
        ...Object.fromEntries(performance),
        establishdate: dashed(foundingOf(fund)),
        expiredate: null,
        investmenttype: name,
        typedescription: description,
        latestscale: scaleOf(source, fund),
        latestscaledate: dashed(ownQuarters(source, fund)[0] ?? foundingOf(fund)),
        redemptionstatus: '开放申购/开放赎回',
        fundmanager: managerOf(fund),
        fundcompany: companyName(fund.fund!.house),
        fundtrustee: trusteeOf(fund),
      },
    ],
    NetWorthGrowthRateRankingInfo: years,
    SimilarFundInfo: peers
      .filter((peer) => peer !== fund)
      .map((peer) => ({
        similarfunds: peer.name,
        datetype: '近一年',
        intervalreturn: round(lastYear(peer) ?? 0, 2),
      }))
      .sort((a, b) => b.intervalreturn - a.intervalreturn)
      .slice(0, 5),
  }
}

/*
 * Builds three flat records about one security's accounts: the newest results with their growth,
 * earnings per share over six years, and ratios written out as text. The functions take the same
 * subject, read the market's present date for that security, and let reportsAt decide which year
 * and quarter count as reported. Amounts start from accountsOf and companyOf, while growth, debt
 * and some returns are fetched by id through indicatorValue. Nothing is kept between calls, so a
 * later market date moves the periods on by itself.
 */
import { words } from '@/dictionaries/words'
import { quarterEnds, reportsAt } from '../market/history/reporting'
import { fraction } from '../market/random'
import { accountsOf, companyOf, growthIn, yearOf } from '../market/shares'
import { round } from '../quote/numbers'
import { dashed, indicatorValue, type Subject } from './indicators'

const dateOf = ({ source, security }: Subject) => source.market.moment(security).date
const issuedOf = ({ source, security }: Subject) => source.market.issued(security)
const figureOf = (subject: Subject, id: string) => Number(indicatorValue(id, subject))

/** What of its earnings a company does not pay out, about. */
const KEPT = 0.7

export function summaryOf(subject: Subject) {
  const { security } = subject
  const { revenue, profit } = accountsOf(security, dateOf(subject))
  const { lastYear } = reportsAt(dateOf(subject))
  // Operating profit and cash flow are derived from net profit: a net profit of 100 gives an
  // operating profit of 118. The cash flow's factor depends on the seed alone, so it does not
  // change with the date.
  return {
    newestreportdate: dashed(quarterEnds(dateOf(subject), 1)[0]!),
    annualreportdate: `${lastYear}-12-31`,
    totaloperatingrevenuenewest: Math.round(revenue),
    operatingprofitnewest: Math.round(profit * 1.18),
    netprofitnewest: Math.round(profit),
    netoperatingcashflownewest: Math.round(profit * (0.6 + fraction(security.seed, 182))),
    netassetsnewest: Math.round(companyOf(security).bookPerShare * security.shares),
    totaloperatingrevenueratio: figureOf(subject, '53020'),
    operatingprofitratio: figureOf(subject, '53030'),
    netprofitratio: figureOf(subject, '28677'),
    netoperatingcashflowratio: round(-35 + fraction(security.seed, 139) * 95, 2),
    netassetsratio: round(figureOf(subject, '9417') * KEPT, 2),
  }
}

const earningsByYear = words(`
  epsbeforetwoyear epsbeforeyear epsnewest forecastepsoneyear forecastepstwoyear forecastepsthreeyear
`)

/** Earnings per share of three reported years and three expected ones. */
export function earningsOf(subject: Subject) {
  const company = issuedOf(subject)
  const { earningsPerShare } = companyOf(company)
  const { lastYear } = reportsAt(dateOf(subject))
  return Object.fromEntries(
    earningsByYear.flatMap((name, index) => {
      // The order of the names sets the years. With 2025 as the last reported year, index 0 is
      // 2023, index 2 (epsnewest) is 2025 and index 5 is 2028, so a name added in front would
      // shift the rest.
      const year = lastYear - 2 + index
      return [
        [name, round(earningsPerShare * yearOf(company, year).profit, 3)],
        [`${name}time`, String(year)],
      ]
    }),
  )
}

/** The ratios of the last quarter and of the last year, written for a reader. */
export function ratiosOf(subject: Subject) {
  const security = issuedOf(subject)
  const { year, quarter, lastYear } = reportsAt(dateOf(subject))

  // The suffix goes onto the name of each ratio, which lets the quarter and the year be spread
  // into one object without overwriting each other. The drift scales book value and debts, which
  // are read for the present, to the report in question.
  function ofReport(
    suffix: string,
    { revenue, profit, grossProfit }: ReturnType<typeof accountsOf>,
    drift: number,
    growths: [number, number],
  ) {
    const [eps, bps] = [profit / security.shares, companyOf(security).bookPerShare * drift]
    const debts = figureOf(subject, '22833') * drift
    const margin = (profit / revenue) * 100
    // The three liquidity ratios fall as debts rise: debts of 45 give a current ratio of 2, a
    // quick ratio of 1.48 and a cash ratio of 0.62.
    const liquidity = 90 / debts
    const plain = {
      eps,
      bps,
      currentRatio: liquidity,
      quickRatio: liquidity * 0.74,
      cashRatio: liquidity * 0.31,
      icr: margin * liquidity * 0.5,
    }
    // Return on assets is return on equity cut down to the part not financed by debts. With eps 1,
    // bps 10 and debts of 40, roe is 10 and roa is 6.
    const percents = {
      roe: (eps / bps) * 100,
      roa: (eps / bps) * (100 - debts),
      gpm: (grossProfit / revenue) * 100,
      npm: margin,
      rgr: growths[0],
      npg: growths[1],
      epsRate: growths[1],
      alr: debts,
    }
    const written = (figures: Record<string, number>, unit = '') =>
      Object.entries(figures).map(([name, value]) => [name + suffix, value.toFixed(2) + unit])
    return Object.fromEntries([...written(plain), ...written(percents, '%')])
  }

  // The indicators used for the quarter describe the present, so growth of the whole year has to
  // come from growthIn.
  const ofYear = growthIn(lastYear, security)
  return {
    quarter: `${year}Q${quarter}`,
    year: String(lastYear),
    ...ofReport('Quarter', accountsOf(security, dateOf(subject)), 1, [
      figureOf(subject, '53020'),
      figureOf(subject, '28677'),
    ]),
    ...ofReport('Year', accountsOf(security, dateOf(subject), 'lastYear'), 0.97, [
      ofYear.revenue,
      ofYear.profit,
    ]),
  }
}

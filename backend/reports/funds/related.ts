/*
 * Lists the funds related to an index, a theme or a share, each query giving its own test of a
 * fund's mandate. listOf applies the test to all funds, sorts by scale and builds the rows, adding
 * the figures that a query has of its own. Many columns come from the indicator table, so they
 * agree with other panels. A query whose subject is not found answers with an empty list.
 */
import { text, type Params } from '../../http/call'
import { fraction } from '../../market/random'
import { isOpenFund, keyOf, type Mandate, type Security } from '../../market/security'
import { concepts, industries } from '../../market/universe/sectors'
import { round } from '../../quote/numbers'
import type { QuoteSource } from '../../quote/source'
import { indicatorValue, ofQuote, type Subject } from '../indicators'
import { bySecurity, type Queries } from '../queries/query'
import { allFunds, scaleOf } from './houses'
import { monthsBefore, returnOver, valueDay } from './returns'

/** How much more than its worth a fund costs, in per cent. */
function premiumOf(subject: Subject) {
  // The discount is added to the price to get the worth: a price of 0.98 and a discount of 0.02
  // make 0.98 / 1.00 - 1, or -2 per cent. Null has to be caught before Number would turn it into
  // 0.
  const discount = ofQuote('fund_discount_value')(subject)
  const price = Number(ofQuote('last_px')(subject))
  return discount === null ? null : round((price / (price + Number(discount)) - 1) * 100, 2)
}

function rowOf(source: QuoteSource, fund: Security) {
  const isListed = !isOpenFund(fund)
  const value = (id: string) => indicatorValue(id, { source, security: fund })
  const today = valueDay(source, fund)
  // Fund and benchmark are measured over the same span, which ends on the fund's last value day,
  // so that their difference compares like with like.
  const ofYear = (one: Security) => returnOver(source, one, [monthsBefore(today, 12), today])
  const benchmark = source.market.universe.find(fund.fund!.tracks ?? '000300.XSHG')!
  return {
    hssecucode: isListed ? keyOf(fund) : fund.gilCode,
    secucode: fund.code,
    secuabbr: fund.name,
    floattype: isListed ? '场内' : '场外',
    premium_rate: premiumOf({ source, security: fund }),
    unitnv: value('61938'),
    nvdailygrowthrate: value('61942'),
    rrinsinglemonth: value('31517'),
    netassetsvalue: scaleOf(source, fund),
    abnormalreturn: round(ofYear(fund) - ofYear(benchmark), 2),
  }
}

/** The funds whose mandate fits, the largest first. */
const listOf = (
  source: QuoteSource,
  fits: (mandate: Mandate) => boolean,
  more: (fund: Security) => object = () => ({}),
) =>
  allFunds(source)
    .filter(({ fund }) => fits(fund!))
    .sort((a, b) => scaleOf(source, b) - scaleOf(source, a))
    .map((fund) => ({ ...rowOf(source, fund), ...more(fund) }))

const askedFor = (source: QuoteSource, query: Params) =>
  bySecurity(source, [text(query, 'gilCode')])[0]

export const relatedFundQueries: Queries = {
  'Fund.F9.IndexLinkedFund'(source, query) {
    const index = askedFor(source, query)
    return index ? listOf(source, ({ tracks }) => tracks === keyOf(index)) : []
  },

  'MBQ.Quotations.ThemeTagLinkFundReport'(source, query) {
    const sector = source.market.universe.find(`${text(query, 'PlateCode')}.XBHS`)
    if (!sector) return []
    // Seed and salt fix the figure, so it stays the same from call to call. With a fraction of 0.5
    // a tracker gets 95.5 and another fund 55.
    const likeness = ({ seed, fund }: Security, salt: number) =>
      round(fund!.tracks ? 92 + fraction(seed, salt) * 7 : 35 + fraction(seed, salt) * 40, 2)
    return listOf(
      source,
      ({ theme }) => theme === sector.name,
      (fund) => ({ ratioinnv: likeness(fund, 169), styleperfcc: likeness(fund, 170) }),
    )
  },

  'Fund.F9.RelatedProducts.StockRelatedFund'(source, query) {
    const share = askedFor(source, query)
    if (!share) return []
    // Concepts are held as indices and have to become names before a theme can match. The test for
    // an empty theme below keeps a fund without one from matching an industry that has no name.
    const themes = [industries[share.industry], ...share.concepts.map((index) => concepts[index])]
    return listOf(
      source,
      ({ theme }) => !!theme && themes.includes(theme),
      ({ seed }) => ({ ratioinnv: round(0.3 + fraction(seed, share.seed) ** 2 * 9, 2) }),
    )
  },
}

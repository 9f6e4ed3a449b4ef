/*
 * Answers a chart's requests about one share: price bars, answered questions, reports and
 * bulletins, and days with large moves. A table maps paths to functions, and one shared handler
 * finds the share from the request and passes it on. Events are not stored but worked out again
 * from the share's seed, its closes and the reporting calendar, over the trading days that daysOf
 * lists. Bars and bulletins come from the quote history and the news list and are reshaped here.
 */
import { list, number, type Call, type Params } from '../http/call'
import type { Route } from '../http/routes'
import { quarterEnds, reportsAt } from '../market/history/reporting'
import { listingIndex } from '../market/history/tradedDays'
import { fraction, pick } from '../market/random'
import { companyNameOf, type Security } from '../market/security'
import { calendarOf, dayOfDate } from '../market/time/calendar'
import { dateOfIndex } from '../market/time/rules'
import { candles } from '../quote/history'
import type { QuoteSource } from '../quote/source'
import { listNews } from './news'

/** So many trading days back there are events. */
const SPAN = 500

/** A day that moves a share so far is one whose largest traders the exchange publishes. */
const PUBLISHED_MOVE = 0.05

const questions = [
  '请问最新的股东人数是多少？',
  '公司今年是否有分红计划？',
  '请问新业务的进展如何？',
]
/**
 * Ordered by quarter, as announced picks a name with the quarter less one.
 */
const reportNames = ['一季度报告', '半年度报告', '三季度报告', '年度报告']
const barFields = 'preclose_px open_px high_px low_px close_px business_amount business_balance'

/** What the chart engine asks a host for, about one share. It is open to the page of `npm run charts`, which has no user. */
export function chartDataRoutes(source: QuoteSource): Route[] {
  const { market } = source
  const { closes } = market

  /** The past trading days, the newest first. */
  function daysOf(share: Security) {
    const today = market.moment(share).dayIndex
    // Today is left out and the listing day is included. With today at index 1000 and a listing at
    // 990, the count is 10 and the days run from 999 down to 990. A share not yet listed would
    // give a negative count, which the next line turns into an empty list.
    const count = Math.min(SPAN, today - listingIndex(share))
    return Array.from({ length: Math.max(0, count) }, (_, back) => today - 1 - back)
  }

  const bars = (share: Security, params: Params) => {
    const symbol = `${share.code}.${share.market}`
    const data_count = number(params, 'count', 1000)
    // candles puts the rows under the symbol itself, so the same string has to serve for the
    // request and for reading the table.
    const table = candles(source, { prod_code: symbol, fields: barFields.split(' '), data_count })
    const { name, kind } = share
    return { symbol, name, fields: table.fields, data: table[symbol], px_precision: kind.decimals }
  }

  // The seed and the day decide whether there is an answer, so a day keeps its entry when asked
  // again. The differing last numbers, 301 and 302, keep the choice of question apart from that
  // decision.
  const answered = (share: Security) => ({
    list: daysOf(share)
      .filter((day) => fraction(share.seed, day, 301) < 0.04)
      .map((day) => ({
        answerdate: dateOfIndex(share, day),
        question: pick(questions, fraction(share.seed, day, 302)),
      })),
  })

  function announced(share: Security) {
    const { indexAt } = calendarOf('china')
    const { date: today } = market.moment(share)
    const asked = { gilCode: share.gilCode, pageSize: 20 }
    const bulletins = listNews(
      source,
      'bulletin',
    )(asked).data.dataList.map((item) => {
      // Today's bear their time alone.
      const date = item.publishDate.includes('-')
        ? Number(item.publishDate.replaceAll('-', ''))
        : today
      // Passing the date through the trading day's index moves a bulletin from a day of rest to a
      // day that has a bar on the chart.
      return { releasedate: dateOfIndex(share, indexAt(dayOfDate(date))), title: item.title }
    })
    const reports = daysOf(share).flatMap((day) => {
      const [releasedate, next] = [dateOfIndex(share, day), dateOfIndex(share, day + 1)]
      const { year, quarter } = reportsAt(next)
      // A report is out when the newest reported quarter end differs between a day and the next
      // trading day. The entry bears the earlier of the two days, but takes year and quarter from
      // the later one, where the new report already counts.
      if (quarterEnds(next, 1)[0] === quarterEnds(releasedate, 1)[0]) return []
      const name = reportNames[quarter - 1]!
      return { releasedate, title: `${companyNameOf(share)}：${year}年${name}`, type: [name] }
    })
    return { report: [...bulletins, ...reports] }
  }

  function tradeDay(share: Security, day: number) {
    const move = closes.closeOf(share, day) / closes.previousClose(share, day) - 1
    // A previous close of 10 and a close of 10.6 make a move of 0.06, which is kept; 10.4 makes
    // 0.04, and the empty array vanishes in the flatMap of history.
    if (Math.abs(move) < PUBLISHED_MOVE) return []
    const today = market.moment(share).dayIndex
    // The later day must lie before today, or the change is null. With today at index 100, a move
    // on day 94 has its change after five days, while one on day 96 would need day 101.
    const after = (days: number) =>
      day + days < today
        ? (closes.closeOf(share, day + days) / closes.closeSince(share, day, day + days) - 1) * 100
        : null
    const typeexplain = `日${move > 0 ? '涨' : '跌'}幅偏离值较大的证券`
    const tradedetail = [{ type: move > 0 ? 1 : 2, typeexplain }]
    return {
      date: dateOfIndex(share, day),
      tradedetail,
      fweek: { week1: after(5), week4: after(20) },
    }
  }

  function history(share: Security, params: Params) {
    const { floating, shares } = market.issued(share)
    const capital = { a: floating, total: shares }
    // One path serves two requests: those naming the field fweek get the large moves, and others
    // get a single entry on the listing day with the share's capital.
    const stockday = list(params, 'field').includes('fweek')
      ? daysOf(share).flatMap((day) => tradeDay(share, day))
      : [{ date: dateOfIndex(share, listingIndex(share)), capital }]
    return { stock: [{ stockday }] }
  }

  const answers = {
    '/API/KLine2': bars,
    '/API/NewsInteract': answered,
    '/API/ReportList': announced,
    '/cache/analyze/shszreportlist/': announced,
    '/API/StockHistoryDay': history,
  }

  return Object.entries(answers).map(([path, answer]) => ({
    path,
    answer({ path: asked, params }: Call) {
      // The share is named either by the file in the path, as in 600000.json, or by the first
      // symbol among the parameters. An empty key is passed on when both are absent.
      const key = /([^/]+)\.json$/.exec(asked)?.[1] ?? list(params, 'symbol')[0] ?? ''
      const share = market.universe.find(key)
      // The whole answer is worked out within clock.hold, since the functions read the market's
      // moment repeatedly and compare the days they get. An unknown key, or a security without
      // floating shares, gets an empty object.
      return share?.floating ? market.clock.hold(() => answer(share, params)) : {}
    },
  }))
}

/*
 * Turns a server's replies about investors' questions, announcements and published trades into
 * dated records for the marks on the bars. A layer supplies only its request and the mapping of
 * its reply; the base class calls them from RequestData and RecvData, and it drops late replies,
 * sorts and redraws. A mapping that answers an empty list leaves the chart as it is, without a
 * redraw.
 */
import { ChartStyleResource as style } from '../../style/resource'
import type { HttpRequest } from '../../types'
import { IKLineInfo, InfoTypeId } from './infoLayer'

/** A gap in a server's list costs no other entry. */
const entriesOf = <Entry>(list?: Entry[]) => list?.filter(Boolean) ?? []

interface Answers {
  list?: { answerdate: number; question: string }[]
}

/** What investors have asked the company. */
export class InvestorInfo extends IKLineInfo<Answers> {
  override ClassName = 'InvestorInfo'
  override Explain = '互动易'

  protected requestOf(symbol: string): HttpRequest {
    const Data = this.itemsOf(symbol, ['question', 'answerdate', 'symbol', 'id'])
    return { Url: style.KLine.Info.Investor.ApiUrl, Type: 'POST', Data }
  }

  protected recordsOf({ list }: Answers) {
    const InfoType = InfoTypeId.Investor
    return entriesOf(list).map(({ answerdate, question }) => ({
      Date: answerdate,
      Title: question,
      InfoType,
    }))
  }
}

interface Reports {
  report?: { releasedate: number; title: string; type?: string[]; typeex?: number[] }[]
}

/**
 * The names must match exactly; one that is not listed here makes no report of an entry.
 */
const periodicReports = new Map<string, number>([
  ['一季度报告', InfoTypeId.FirstQuarter],
  ['半年度报告', InfoTypeId.HalfYear],
  ['三季度报告', InfoTypeId.ThirdQuarter],
  ['年度报告', InfoTypeId.Annual],
])

export class AnnouncementInfo extends IKLineInfo<Reports> {
  override ClassName = 'AnnouncementInfo'
  override Explain = '公告'
  /** 1 reads the server's prepared file of the security. */
  ApiType = 1

  protected requestOf(symbol: string): HttpRequest {
    if (this.ApiType === 1) {
      // Encoding keeps the symbol within one path segment: a slash in it would become %2F.
      const file = `${encodeURIComponent(symbol)}.json`
      return { Url: `${style.CacheDomain}/cache/analyze/shszreportlist/${file}`, Type: 'GET' }
    }
    const Data = this.itemsOf(symbol, ['title', 'releasedate', 'symbol', 'id'])
    return { Url: style.KLine.Info.Announcement.ApiUrl, Type: 'POST', Data }
  }

  /**
   * The first number of `typeex` decides where there is one, also when it is 0, which gives 100.
   * Otherwise unknown names of `type` drop out and the last known one counts; with none left the
   * entry is a plain announcement.
   */
  protected recordsOf({ report }: Reports) {
    return entriesOf(report).map(({ releasedate, title, type, typeex }) => ({
      Date: releasedate,
      Title: title,
      InfoType: typeex?.length
        ? InfoTypeId.Category + typeex[0]!
        : (type?.flatMap((name) => periodicReports.get(name) ?? []).at(-1) ??
          InfoTypeId.Announcement),
    }))
  }
}

interface TradeDay {
  date: number
  tradedetail?: { type: number; typeexplain: string }[]
  fweek?: { week1?: number | null; week4?: number | null }
}

interface TradeDays {
  stock?: { stockday?: TradeDay[] }[]
}

/** The days on which the exchange has published who traded. */
export class TradeDetail extends IKLineInfo<TradeDays> {
  override ClassName = 'TradeDetail'

  /** The chart's filter is not asked. */
  override NetworkFilter() {
    return false
  }

  protected requestOf(symbol: string): HttpRequest {
    // Has only a lower limit for the date, unlike the body of itemsOf, which also ends at today.
    const Data = {
      field: ['tradedetail.typeexplain', 'tradedetail.type', 'fweek'],
      condition: [
        { item: ['date', 'int32', 'gte', this.StartDate] },
        { item: ['tradedetail.type', 'int32', 'gte', '0'] },
      ],
      symbol: [symbol],
      start: 0,
      end: this.MaxReqeustDataCount,
    }
    return { Url: style.KLine.Info.TradeDetail.ApiUrl, Type: 'POST', Data }
  }

  protected recordsOf({ stock }: TradeDays) {
    // The mapping doesn't read which security an entry belongs to, so anything but exactly one
    // entry counts as no days.
    const days = stock?.length === 1 ? entriesOf(stock[0]!.stockday) : []
    // A day without `fweek` gets no FWeek key at all. Within it null and undefined values are left
    // out, while a 0 is kept.
    return days.map(({ date, tradedetail = [], fweek }) => ({
      Date: date,
      InfoType: InfoTypeId.TradeDetail,
      ExtendData: {
        Detail: tradedetail.map(({ type, typeexplain }) => ({
          Type: type,
          TypeExplain: typeexplain,
        })),
        ...(fweek && {
          FWeek: {
            ...(fweek.week1 != null && { Week1: fweek.week1 }),
            ...(fweek.week4 != null && { Week4: fweek.week4 }),
          },
        }),
      },
    }))
  }
}

import { beijingNow } from '@/dictionaries/time/dates'
import type { HttpRequest, RequestHost } from '../../types'

export const InfoTypeId = {
  Investor: 1,
  Announcement: 2,
  Pforecast: 3,
  FirstQuarter: 4,
  HalfYear: 5,
  ThirdQuarter: 6,
  Annual: 7,
  Research: 8,
  BlockTrading: 9,
  TradeDetail: 10,
  /** Plus the category that a server gives an announcement. */
  Category: 100,
} as const

/** One event of a security. */
export interface KLineInfoRecord {
  /** YYYYMMDD. */
  Date: number
  Title?: string
  InfoType: number
  ExtendData?: object
}

/** What a layer needs of its chart. */
export interface InfoChart extends RequestHost {
  Symbol: string
  MaxReqeustDataCount: number
  MaxRequestMinuteDayCount: number
  UpdataChartInfo(): void
  Draw(): void
}

/** Events of one kind, which are marked on the bars of their days. */
export abstract class IKLineInfo<Reply = never> {
  MaxReqeustDataCount = 1000
  StartDate = 20160101
  /** The newest first. */
  Data?: KLineInfoRecord[]
  ClassName = 'IKLineInfo'
  Explain = 'IKLineInfo'

  protected abstract requestOf(symbol: string): HttpRequest
  protected abstract recordsOf(reply: Reply): KLineInfoRecord[]

  GetToday(now = beijingNow()): number {
    return now.getFullYear() * 10_000 + (now.getMonth() + 1) * 100 + now.getDate()
  }

  GetRequestData({ Symbol, MaxReqeustDataCount, MaxRequestMinuteDayCount }: InfoChart) {
    return { Symbol, MaxReqeustDataCount, MaxRequestMinuteDayCount }
  }

  /** Whether the chart's filter has taken the request. */
  NetworkFilter(chart: InfoChart, answer: (reply: unknown) => void): boolean {
    const request = {
      Name: `${this.ClassName}::RequestData`,
      Explain: this.Explain,
      Request: this.GetRequestData(chart),
      Self: this,
      Chart: chart,
      PreventDefault: false,
    }
    chart.NetworkFilter?.(request, answer)
    return request.PreventDefault
  }

  /** Answers whether it has sent the request itself. */
  RequestData(chart: InfoChart): boolean {
    const asked = (this.Data = [])
    const answer = (reply: unknown) => {
      // A reply that another request has followed may be that of the former security.
      if (this.Data === asked) this.RecvData(reply as Reply, chart)
    }
    if (this.NetworkFilter(chart, answer)) return false
    chart
      .HttpRequest?.(this.requestOf(chart.Symbol))
      .then(answer)
      .catch((error) => this.RecvError(error))
    return true
  }

  RecvData(reply: Reply, chart: InfoChart): void {
    const records = this.recordsOf(reply)
    if (!records.length) return
    this.Data ??= []
    this.Data.push(...records)
    this.Data.sort((a, b) => b.Date - a.Date)
    chart.UpdataChartInfo()
    chart.Draw()
  }

  RecvError(error: unknown): void {
    console.warn(`[${this.ClassName}::RecvError] error, http `, error)
  }

  /** The body that asks for fields of dated items. */
  protected itemsOf(symbol: string, filed: string[]) {
    const querydate = { StartDate: this.StartDate, EndDate: this.GetToday() }
    return { filed, symbol: [symbol], querydate, start: 0, end: this.MaxReqeustDataCount }
  }
}

import { ChartStyleResource } from '../../style/resource'
import type { HttpRequest } from '../../types/requests'

/** What a host is asked for. */
export interface DataRequest {
  /** The member that asks. */
  Name: string
  Explain: string
  JobID?: number
  Request?: HttpRequest
  [detail: string]: unknown
}

/** Where a host would find the data; the bases are settings of the chart. */
export const requestAddresses = {
  KLineApiUrl: () => `${ChartStyleResource.Domain}/API/KLine2`,
  RealtimeApiUrl: () => `${ChartStyleResource.Domain}/API/stock`,
  StockHistoryDayApiUrl: () => `${ChartStyleResource.Domain}/API/StockHistoryDay`,
}

/*
 * Gathers the news and fundamentals requests under one object. Small builders take a path and
 * return the function that sends parameters there, so the members made by them differ in path and
 * in the way they send: a JSON body, a post without options or a signed get. Nothing is requested
 * until a member is called.
 */
import type { NewsRequests } from '@/contract/services/market'
import { hqDataPost, hqDataSignedGet, type RequestParameters } from '../http/client'
import type { NewsPath } from '../http/route'
import { basicPanelSub } from './fundamentals'
import { queryInAddress, queryInBody } from './quote'

/**
 * Parameters default to an empty record, so the body has one even when the caller gives none.
 */
const postJson =
  <Reply>(path: NewsPath) =>
  (parameters: RequestParameters = {}) =>
    hqDataPost<Reply>(path, parameters, {
      paramsInBody: true,
      jsonBody: true,
      jsonContentType: true,
    })

const postInAddress =
  <Reply>(path: NewsPath) =>
  (parameters?: RequestParameters) =>
    hqDataPost<Reply>(path, parameters)

const signedGet =
  <Reply>(path: NewsPath) =>
  (parameters?: RequestParameters) =>
    hqDataSignedGet<Reply>(path, parameters)

/**
 * Both members below that take a bare code use the reply type of isStockFlag.
 */
type Reply = Awaited<ReturnType<NewsRequests['isStockFlag']>>
const ofSecurity = (path: NewsPath) => (code: string) =>
  postJson<Reply>(path)({ securitiesCode: code })

export const news: NewsRequests = {
  getMarquee: postJson('/queryservice/news/marquee/json'),
  stockReport: postJson('/queryservice/research/list/f9'),
  checkReportShow: postJson('/queryservice/whitelist/check'),
  stockNewsInfo: postJson('/queryservice/news/list/f9'),
  noticeInfo: postJson('/queryservice/bulletin/list/f9'),
  stockCalendar: postInAddress('/webservice/calendar/stockcal/mrts'),
  // Parameters go in the body, but without the JSON options of postJson.
  bondCalendar: (parameters) =>
    hqDataPost('/webservice/calendar/bondcal/aggregate/data', parameters, { paramsInBody: true }),
  economicCalendar: signedGet('/webservice/calendar/macro/type/day'),
  newStockCenter: signedGet('/webservice/stockcenter/newstock/xgssyl'),
  basicPanel: queryInAddress,
  basicPanelInBody: queryInBody,
  historyMessageNotify: postJson('/queryservice/news/remind/history'),
  isStockFlag: ofSecurity('/webservice/webf5/mbq/f5Price/stockFlag'),
  getStockBaseInfo: ofSecurity('/webservice/webf5/mbq/f5Price/getBasicInfo'),
  basicPanelSub,
}

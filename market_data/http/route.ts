/*
 * Turns the path of a request into a full address. Fixed lists name the news and data paths, and
 * the rest go to a quote server chosen by the resolver. Setters fill the resolver and both
 * addresses, which the functions share, and `addressOf` throws until the one it needs is there.
 */
import type { QuoteRequestParameters } from '@/dictionaries/requests/quoteServers'

/** Answers the address of a quote server. */
export type QuoteHostResolver = (
  path: string,
  parameters: QuoteRequestParameters,
) => string | undefined

const COMMODITY_OF_SHARE = '/webservice/webf9/mbq/quotations/forward/getCommodityInfoBySecuCode'

const newsPaths = [
  '/queryservice/research/list/f9',
  '/queryservice/whitelist/check',
  '/queryservice/bulletin/list/f9',
  '/queryservice/news/list/f9',
  '/queryservice/news/marquee/json',
  '/webservice/calendar/stockcal/mrts',
  '/webservice/stockcenter/newstock/xgssyl',
  '/queryservice/latest/news/list',
  '/webservice/calendar/bondcal/aggregate/data',
  '/webservice/calendar/macro/type/day',
  '/queryservice/news/remind/history',
  '/webservice/webf5/mbq/f5Price/stockFlag',
  '/webservice/webf5/mbq/f5Price/getBasicInfo',
] as const

/** Any other path is asked of a quote server, and with its credentials. */
export type NewsPath = (typeof newsPaths)[number]

const dataPaths = new Set(['/report/query', '/http-report/query'])

let quoteHost: QuoteHostResolver = () => undefined
let newsAddress = ''
let dataAddress = ''

export const setQuoteHostResolver = (resolver: QuoteHostResolver) => void (quoteHost = resolver)
export const setNewsAddress = (address = '') => void (newsAddress = address)
export const setDataAddress = (address = '') => void (dataAddress = address)
export const getNewsAddress = () => newsAddress

/** Which service answers a path. Only quote servers ask for the quote credentials. */
export function serviceOf(path: string): 'news' | 'data' | 'quote' {
  const isNews = (newsPaths as readonly string[]).includes(path)
  // News and data paths have to match in full, while the commodity path may also stand inside a
  // longer one, such as one with a query behind it.
  if (isNews || path.includes(COMMODITY_OF_SHARE)) return 'news'
  return dataPaths.has(path) ? 'data' : 'quote'
}

export function addressOf(path: string, parameters: QuoteRequestParameters): string {
  const service = serviceOf(path)
  const host = { news: newsAddress, data: dataAddress, quote: undefined }[service]
  // Only null and undefined fall through `??`, so a news or data path is never handed to the quote
  // resolver, not even while its address is empty: it ends in the error below.
  const address = host ?? quoteHost(path, parameters)
  if (!address) throw new Error(`No server for ${path} is known yet`)
  return address + path
}

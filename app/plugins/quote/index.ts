/*
 * Parses the JSON text that a page passes and sends the result on the bus as a subscription.
 */
import { fromJsonText } from '@/contract/kinds'
import type { QuotePlugin } from '@/contract/services/plugins'
import { trigger } from '../../runtime/bus'

export const quote: QuotePlugin = {
  subscribe: async (stocks) => trigger('homePageOperateSubscribe', fromJsonText(stocks)),
  marketSubscribe: async (codes) => trigger('homePageMarketQuoteSubscribe', fromJsonText(codes)),
}

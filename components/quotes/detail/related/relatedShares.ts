/*
 * Asks for the shares related to a futures contract and describes the board that lists them,
 * sorted by their change rate. The answered rows are renamed to the fields of a security key,
 * which the board takes as an explicit list.
 */
import { zuf } from '@/app_shell/zuf'
import type { StockCodeKey } from '@/contract/security'
import { answeredRecords } from '@/market_data/requests/answeredRecords'
import { ListKind, type QuoteBoardParams } from '../../board/params'

/** The companies that deal in what a contract is written on. */
export async function relatedSharesOf(gilCode?: string): Promise<StockCodeKey[]> {
  // Without a gilCode the list is empty and no request is made.
  if (!gilCode) return []
  const { data } = await zuf.api.fin.quote.getGoodsStockComponent({
    ApiName: 'Futures.F9.CommodityFutures.RelatedIndividualStocks',
    WriteType: 'json2',
    Compress: 'false',
    gilCode,
  })
  return answeredRecords(data.rows as Record<string, string>[]).map(
    ({ secuabbr, secucode, hssecumarket }) => ({
      prod_name: secuabbr,
      prod_code: secucode!,
      finance_mic: hssecumarket!,
      hq_type_code: '',
    }),
  )
}

/**
 * A list that is not there yet becomes an empty string, whereas an empty list is passed on as it
 * is.
 */
export const relatedSharesBoard = (shares?: readonly StockCodeKey[]): QuoteBoardParams => ({
  type: ListKind.Explicit,
  category: 1027,
  blockCode: shares ?? '',
  name: '关联股票',
  sortFieldName: 'px_change_rate',
  selectedRowId: 0,
})

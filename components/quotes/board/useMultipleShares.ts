import { MULTIPLE_SECURITIES } from '@/app_shell/functions/functionCodes'
import { useQuotesStore } from '@/app_shell/store/quotes'
import { zuf } from '@/app_shell/zuf'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import type { BoardReport } from './params'

export interface MultipleSharesOptions {
  name: () => string | undefined
  items: () => StockCodeKey[]
  report: (report: BoardReport) => void
}

/** Opens the view of several securities with the board's list. */
export const useMultipleShares =
  ({ name, items, report }: MultipleSharesOptions) =>
  (quoteBoardSelectedStock: StockCodeKey) => {
    useQuotesStore().setMultipleSharesData({
      marketData: { name: name(), items: items() },
      quoteBoardSelectedStock,
    })
    const stock_code = keyOf(quoteBoardSelectedStock)
    report({ eventName: 'menu', menu: '多股同列', tabName: name(), stock_code })
    void zuf.api.platform.publish('vyr/main/tab/create', { code: MULTIPLE_SECURITIES })
  }

/*
 * Reports the menu choice and then opens the view without waiting for it. Name and items are read
 * anew at each call, so the list goes along as it stands when the user chooses.
 */
import { jumpToMultipleShares } from '@/app_shell/jumps/jumps'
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
  (security: StockCodeKey) => {
    report({ eventName: 'menu', menu: '多股同列', tabName: name(), stock_code: keyOf(security) })
    void jumpToMultipleShares(security, { name: name(), items: items() })
  }

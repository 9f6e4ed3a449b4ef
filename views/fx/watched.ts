import { getCurrStockOptional } from '@/app_shell/utils/securities'
import type { StockCodeKey } from '@/contract/security'

/** The colour of the code and the name of a security in the user's default watch list. */
export const watched = ({ row }: { row: StockCodeKey }) =>
  getCurrStockOptional(row) ? 'watched' : undefined

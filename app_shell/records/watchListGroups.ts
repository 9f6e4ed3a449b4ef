/** What watch lists are, wherever they are kept. */
import type { StockCodeKey } from '@/contract/security'
import type { SecurityInfo } from '@/contract/services/market'
import { zuf } from '../zuf'

export const DEFAULT_GROUP = '自选股'

export type Watched = Partial<SecurityInfo> & Pick<StockCodeKey, 'prod_code' | 'finance_mic'>

/** A watch list as it is kept, with the securities that could be looked up. */
export interface OptionalGroup {
  id: string
  name: string
  items: Watched[]
  /** Securities are missing, because their look-up has failed. */
  isPartial?: boolean
}

export type IndividualOperation =
  | 'AddIndividual'
  | 'DeleteIndividual'
  | 'ReorderIndividual'
  | 'AddIndividualGroup'
  | 'ReorderIndividualGroup'
  | 'RemoveIndividualGroup'

/** Tells the main process, of which embedded pages ask the lists. */
export function updateOptional(groups: readonly OptionalGroup[]) {
  const told = groups.map(({ id, name, items }) => ({ id, name, children: items }))
  void zuf.api.individual.updateOptional(JSON.stringify(told))
}

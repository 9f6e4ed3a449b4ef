/** What watch lists are, wherever they are kept. */
import type { StockCodeKey } from '@/contract/security'
import type { SecurityInfo } from '@/contract/services/market'
import { optionalEventToHomePage } from '../embedded/pages'
import { zuf } from '../zuf'

export const DEFAULT_GROUP = '自选股'

export type Watched = Partial<SecurityInfo> & Pick<StockCodeKey, 'prod_code' | 'finance_mic'>

/** A watch list as it is kept, with the securities that could be looked up. */
export interface OptionalGroup {
  id: string
  name: string
  items: Watched[]
  /** The service's ids of all securities of the group, in their order. None where they cannot be read. */
  ids?: readonly string[]
  /** Securities are missing, because the look-up of their ids has failed. */
  isPartial?: boolean
}

export type IndividualOperation =
  | 'AddIndividual'
  | 'DeleteIndividual'
  | 'ReorderIndividual'
  | 'AddIndividualGroup'
  | 'ReorderIndividualGroup'
  | 'RemoveIndividualGroup'

/** Tells the main process and the visible page of our servers what has changed. */
export function individualOperation(
  groups: readonly OptionalGroup[],
  type: IndividualOperation,
  groupName?: string,
) {
  const told = groups.map(({ id, name, items }) => ({ id, name, children: items }))
  void zuf.api.individual.updateOptional(JSON.stringify(told))
  optionalEventToHomePage(type, groupName)
}

/*
 * Holds the latest stock groups for pages that ask. One update fills both answers, which start out
 * as those of an empty list.
 */
import type { IndividualPlugin } from '@/contract/services/plugins'
import { known, knownBy } from '../../runtime/bridge/members'
import { trigger } from '../../runtime/bus'
import { toGroups, toStocksByGroup } from './answers'

type StocksOfGroup = ReturnType<IndividualPlugin['getIndividualStock']>

const [getIndividualGroup, setGroups] = known(toGroups('[]'))
const [getIndividualStock, setStocks] = knownBy<StocksOfGroup>(toStocksByGroup('[]'))

export const individual: IndividualPlugin = {
  async updateOptional(text) {
    // Malformed JSON throws here, before either setter has run, so the earlier answers stay.
    setGroups(toGroups(text))
    setStocks(toStocksByGroup(text))
  },
  getIndividualGroup,
  getIndividualStock,
  openIndividualManager: async () => trigger('openIndividualManager', {}),
}

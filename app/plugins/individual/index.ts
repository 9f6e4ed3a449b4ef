import { toJsonText } from '@/contract/kinds'
import type { StockCodeKey } from '@/contract/security'
import type {
  IndividualGroup,
  IndividualPlugin,
  IndividualStock,
} from '@/contract/services/plugins'
import { known, knownBy } from '../../runtime/bridge/members'
import { trigger } from '../../runtime/bus'

interface Group extends IndividualGroup {
  children?: Pick<StockCodeKey, 'prod_code' | 'finance_mic'>[]
}

type StocksOfGroup = ReturnType<IndividualPlugin['getIndividualStock']>

const noStocks = toJsonText<IndividualStock[]>([])

const [getIndividualGroup, setGroups] = known(toJsonText<IndividualGroup[]>([]))
const [getIndividualStock, setStocks] = knownBy<StocksOfGroup>({
  answers: {},
  none: [],
  other: noStocks,
})

const stocksOf = ({ children = [] }: Group) =>
  toJsonText(
    children.map(({ prod_code, finance_mic }) => ({
      ProdCode: prod_code,
      MarketCode: finance_mic,
    })),
  )

export const individual: IndividualPlugin = {
  async updateOptional(text) {
    const groups = JSON.parse(text) as Group[]
    setGroups(toJsonText(groups.map(({ name, id }) => ({ name, id }))))
    // The first group of a name is the one that is meant.
    const answers = Object.fromEntries(
      groups.toReversed().map((group) => [group.name, stocksOf(group)]),
    )
    setStocks({ answers, none: [], other: noStocks })
  },
  getIndividualGroup,
  getIndividualStock,
  openIndividualManager: async () => trigger('openIndividualManager', {}),
}

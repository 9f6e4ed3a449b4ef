import { membersOfMarket } from '@/market_data/requests/members'

export interface BlockChoice {
  /** What the block's code begins with: a currency, a pair. */
  name: string
  /** The code of the block. */
  value: string
}

/** The rows of a list of blocks, as the entries of a drop-down. */
export const blocksOfList = async (list: string) =>
  (await membersOfMarket(list)).map(({ prod_code_all }): BlockChoice => {
    const value = prod_code_all as string
    return { name: value.split('.', 1)[0]!, value }
  })

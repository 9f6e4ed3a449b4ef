/*
 * Turns the JSON text of a user's stock groups into two answers: the list of groups, and a table
 * of stocks by group name.
 */
import { toJsonText } from '@/contract/kinds'
import type { StockCodeKey } from '@/contract/security'
import type { IndividualGroup } from '@/contract/services/plugins'
import type { AnswerTable } from '../../runtime/bridge/answers'

interface Group extends IndividualGroup {
  children?: Pick<StockCodeKey, 'prod_code' | 'finance_mic'>[]
}

const stocksOf = ({ children = [] }: Group) =>
  toJsonText(
    children.map(({ prod_code, finance_mic }) => ({
      ProdCode: prod_code,
      MarketCode: finance_mic,
    })),
  )

const parse = (text: string) => JSON.parse(text) as Group[]

export const toGroups = (text: string) =>
  toJsonText<IndividualGroup[]>(parse(text).map(({ name, id }) => ({ name, id })))

/**
 * Object.fromEntries keeps the last row of a repeated name, hence the reversal: A1, B, A2 becomes
 * A2, B, A1, and A1 stays.
 */
export function toStocksByGroup(text: string): AnswerTable {
  // The first group of a name is the one that is meant.
  const rows = parse(text)
    .toReversed()
    .map((group) => [group.name, stocksOf(group)])
  return { answers: Object.fromEntries(rows), none: [], other: toJsonText([]) }
}

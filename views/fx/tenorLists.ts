import { membersOfBlock, type MemberQuery } from '@/market_data/requests/members'

/** A member that does not name its term has no place in a table of terms, nor on a curve. */
export const withTerms = <Member extends Record<string, unknown>>(members: readonly Member[]) =>
  members.filter(({ business_term }) => business_term)

/** The members of a block, each with its `business_term`. */
export async function tenorsOfBlock(code: string, query: MemberQuery) {
  const fields = ['business_term', query.fields ?? []].flat().join()
  return withTerms(await membersOfBlock(code, { ...query, fields }))
}

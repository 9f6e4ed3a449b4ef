import { compareTenors } from '../format/tenors'

/** The members of some blocks for one term: one for each block, and a gap where a block lacks it. */
export interface TermRow<Member> {
  term: string
  members: (Member | undefined)[]
}

/** Lays blocks side by side by the terms of their members. The server's order holds where one block has them all. */
export function rowsByTerm<Member>(
  blocks: readonly (readonly Member[])[],
  termOf: (member: Member) => string,
): TermRow<Member>[] {
  const columns = blocks.map((block) => new Map(block.map((member) => [termOf(member), member])))
  const all = [...new Set(columns.flatMap((column) => [...column.keys()]))]
  const whole = columns.find(({ size }) => size === all.length)
  const terms = whole ? [...whole.keys()] : all.sort(compareTenors)
  return terms.map((term) => ({ term, members: columns.map((column) => column.get(term)) }))
}

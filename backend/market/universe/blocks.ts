import { once } from '@/dictionaries/once'
import type { Family, Ground, Member, Pricing } from './family'

/** A member that is not made before somebody asks for it. */
export interface Entry {
  code: string
  make: (ground: Ground) => Omit<Member, 'code'>
}

/** A block by its key, or a list by its market code. */
export type Block = [name: string, entries: Entry[]]

/** The members and blocks of a family that lists nothing. `names` spares it the look at other families' blocks. */
export function onDemand(
  names: RegExp,
  blocks: () => Block[],
): Pick<Family, 'memberOf' | 'blockOf'> {
  const byName = once(() => new Map(blocks()))
  const byCode = once(() => new Map([...byName().values()].flat().map((one) => [one.code, one])))
  return {
    blockOf: (name) => (names.test(name) ? byName().get(name) : undefined)?.map(({ code }) => code),
    memberOf(code, ground) {
      const entry = byCode().get(code)
      return entry && { code, ...entry.make(ground) }
    },
  }
}

/** A block's members, for a family that lists them. */
export const membersOf = ([, entries]: Block, ground: Ground): Member[] =>
  entries.map(({ code, make }) => ({ code, ...make(ground) }))

/** The member of a block for one term. */
export const termEntry = (
  code: string,
  term: string,
  identity: Omit<Member, 'code' | 'pricing'>,
  pricingOf: (ground: Ground) => Pricing,
): Entry => ({
  code,
  make: (ground) => ({
    ...identity,
    pricing() {
      const pricing = pricingOf(ground)
      const fields = { business_term: term, out_code: `${code}.CFES`, ...pricing.fields }
      return { ...pricing, fields }
    },
  }),
})

/** A block as a row of a list, where it has the price of its first member, if it has one. */
export const blockRow = ([key, [first]]: Block, type: string, name: string): Entry => ({
  code: key.slice(0, key.lastIndexOf('.')),
  make: (ground) => ({
    type,
    name,
    pricing: () => ({ price: first?.make(ground).pricing!().price ?? (() => 0) }),
  }),
})

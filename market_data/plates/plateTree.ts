import type { PlateFilter, PlateInfo } from '@/contract/services/market'
import { groupBy } from '@/dictionaries/groupBy'

type Condition = PlateFilter['Condition'] | undefined

/** Values are compared by what they say: "1901" names the plate 1901. */
function passes(plate: PlateInfo, { FilterType, Condition }: PlateFilter): boolean {
  const { Field, Value } = (Condition as Condition) ?? {}
  if (!Field || !Value) return true
  const value = (plate as unknown as Record<string, unknown>)[Field.toLowerCase()]
  const isListed = Value.split(' ').includes(String(value))
  return FilterType === 'not' ? !isListed : isListed
}

/** Every plate below the root, once loaded: it then answers at once what a server would. */
export class PlateTree {
  private readonly byParent: Map<string, PlateInfo[]>
  private readonly byNumber: Map<string, PlateInfo>

  constructor(readonly plates: PlateInfo[]) {
    // The first level has no parent, and is asked for as the children of 0.
    this.byParent = groupBy(plates, ({ parentsectornum }) => String(parentsectornum || 0))
    this.byNumber = new Map(plates.map((plate) => [String(plate.sectornum), plate]))
  }

  childrenOf(ids: readonly unknown[], filters: PlateFilter[] = []): PlateInfo[] {
    return ids
      .flatMap((id) => this.byParent.get(String(id)) ?? [])
      .filter((plate) => filters.every((filter) => passes(plate, filter)))
  }

  find(ids: readonly unknown[]): PlateInfo[] {
    return ids.flatMap((id) => this.byNumber.get(String(id)) ?? [])
  }
}

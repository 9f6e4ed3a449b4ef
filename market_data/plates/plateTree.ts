import type { PlateFilter, PlateInfo } from '@/contract/services/market'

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
  private readonly byParent = new Map<string, PlateInfo[]>()
  private readonly byNumber = new Map<string, PlateInfo>()

  constructor(readonly plates: PlateInfo[]) {
    for (const plate of plates) {
      // The first level has no parent, and is asked for as the children of 0.
      const parent = String(plate.parentsectornum || 0)
      const siblings = this.byParent.get(parent)
      if (siblings) siblings.push(plate)
      else this.byParent.set(parent, [plate])
      this.byNumber.set(String(plate.sectornum), plate)
    }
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

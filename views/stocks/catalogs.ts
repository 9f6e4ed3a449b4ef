/*
 * Turns the service's sectors into the parameters of a picker. `tiles` takes whole trees in one
 * request and groups the children of a tree by initial; `levels` asks for the first level, then
 * lets `nodeOf` walk down with a request for each node. Both build their items with `itemOf`, and
 * a rejected request rejects the whole result.
 */
import { zuf } from '@/app_shell/zuf'
import type { CascadeItem, CatalogParam, LetterLists } from '@/components/common/catalog/catalog'
import type { PlateInfo } from '@/contract/services/market'
import { type PlateName, plateNames } from '@/dictionaries/codes/plates'

/** The lists from which a sector is picked. An item's value is the block of its members. */

const itemOf = ({ prod_name, prod_code, finance_mic }: PlateInfo) => ({
  name: prod_name,
  value: `${prod_code}.${finance_mic}`,
})

const initialOf = ({ chilspelling }: PlateInfo) => chilspelling?.[0] ?? ''
const inTextOrder = (a: string, b: string) => Number(a > b) - Number(a < b)

/** Each name once, under its initial. */
function byInitials(plates: readonly PlateInfo[]): LetterLists {
  const seen = new Set<string>()
  // Filtering comes first, so the earliest plate of a name stays: of 银行 with codes 1 and 4, 1 is
  // kept. It also makes the copy that `sort` may reorder.
  const sorted = plates
    .filter(({ prod_name }) => !seen.has(prod_name) && seen.add(prod_name))
    .sort((a, b) => inTextOrder(initialOf(a) + a.prod_name, initialOf(b) + b.prod_name))
  const letters: LetterLists = {}
  for (const plate of sorted) {
    // An empty list means the first item of its letter, the one that gets the key.
    const items = (letters[initialOf(plate)] ??= [])
    items.push({ ...itemOf(plate), key: items.length ? '' : initialOf(plate) })
  }
  return letters
}

const kindsOf = (names: readonly PlateName[]) => names.map((name) => plateNames[name])

export async function tiles(names: readonly PlateName[]): Promise<CatalogParam> {
  const trees = await zuf.api.fin.plate.getPlateAllChildByName(kindsOf(names))
  const groups = trees.map(({ prod_name, children }) => [prod_name, byInitials(children)])
  return { type: 'tile', list: Object.fromEntries(groups), isMultiple: names.length > 1 }
}

async function nodeOf(plate: PlateInfo): Promise<CascadeItem> {
  const below = await zuf.api.fin.plate.getPlateChildById(plate.sectornum)
  const children = await Promise.all(below.map(nodeOf))
  return children.length ? { ...itemOf(plate), children } : itemOf(plate)
}

export async function levels(names: readonly PlateName[]): Promise<CatalogParam> {
  const first = await zuf.api.fin.plate.getPlateChildByName(kindsOf(names))
  return { type: 'cascader', list: await Promise.all(first.map(nodeOf)) }
}

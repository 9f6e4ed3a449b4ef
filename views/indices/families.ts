/*
 * Describes the index families of a menu and finds the lists each of them offers. familyOf picks
 * the family by the menu's parameter, and subListsOf makes its tabs: a single one for a family
 * with all, otherwise one for each plate. A tab holds a Lookup, so the members of a plate are
 * asked for only when that Lookup is called. constituentsOf gives a Lookup of the same sort for
 * what a single index contains.
 */
import { zuf } from '@/app_shell/zuf'
import { ListKind } from '@/components/quotes/board/params'
import type { BoardTab, Lookup } from '@/components/screens/boards/description'
import { listOf, markets } from '@/components/screens/boards/lookups'
import type { PlateInfo } from '@/contract/services/market'
import { type PlateName, plateNames } from '@/dictionaries/codes/plates'
import { keyOf } from '@/dictionaries/identity/securities'
import { productsOfMarkets } from '@/market_data/requests/members'

/** The indices of one publisher. */
export type IndexFamily = {
  name: string
  /** The parameter of the menu entry that opens the family. */
  parameter: string
  /**
   * Key into plateNames. Only a family with a source has its plates asked for by it.
   */
  plateName: PlateName
} & (
  | { /** The market whose indices alone stand in the sub-lists. */ source: string }
  | { /** The whole family, which has no sub-lists. */ all: Lookup }
)

export const otherIndexTabs: IndexFamily[] = [
  { name: '上证指数', parameter: 'SH', plateName: 'shangZhengGuPiaoZhiShu', source: 'XSHG.MRI' },
  { name: '深证指数', parameter: 'SZ', plateName: 'shenZhengGuPiaoZhiShu', source: 'XSHE.MRI' },
  { name: '中证指数', parameter: 'CSI', plateName: 'zhongZhengGuPiaoZhiShu', source: 'CSI' },
  {
    name: 'Brisa指数',
    parameter: 'CNI',
    plateName: 'guoZhengGuPiaoZhiShu',
    all: () => ({ type: ListKind.Block, blockCode: 'X00001.XI.VEPUCN' }),
  },
  {
    name: '恒生指数',
    parameter: 'HK',
    plateName: 'hengSengGuPiaoZhiShu',
    all: markets('XHKG-I.MRI'),
  },
]

/**
 * A missing or unknown parameter gives the first family, so the order of the list matters and it
 * must not be empty.
 */
export const familyOf = (parameter?: string) =>
  otherIndexTabs.find((family) => family.parameter === parameter) ?? otherIndexTabs[0]!

const subList =
  ({ blockcode, sectornum }: PlateInfo, source: string): Lookup =>
  async () => {
    // A plate with a block code is listed as a block, and the source plays no part.
    if (blockcode) {
      // Several sector numbers make no single id, so the block then goes without one.
      const blockId = Array.isArray(sectornum) ? undefined : sectornum
      return { type: ListKind.Block, blockCode: blockcode, blockId }
    }
    const [indices, quoted] = await Promise.all([
      zuf.api.fin.plate.getPlateProductsById(sectornum),
      productsOfMarkets([source]),
    ])
    // The two answers hold different objects for the same index, so they are matched by key. Of
    // three indices in the plate with two in the source market, those two remain, in the order of
    // the plate.
    const keys = new Set(quoted.map(keyOf))
    return listOf(indices.filter((index) => keys.has(keyOf(index))))
  }

export async function subListsOf(family: IndexFamily): Promise<BoardTab[]> {
  // This test also narrows the type: below it the family is known to have a source.
  if ('all' in family) return [{ name: '所有指数', list: family.all }]
  const plates = await zuf.api.fin.otherIndex.getPlateChildByName(plateNames[family.plateName])
  return plates.map((plate) => ({ name: plate.prod_name, list: subList(plate, family.source) }))
}

/** Where no table knows them, the quote servers list the index as a block. */
export const constituentsOf =
  (index: string): Lookup =>
  async () => {
    // An empty answer counts as unknown and leads to the block; a request that fails rejects the
    // Lookup instead.
    const found = await zuf.api.fin.index.getIndexConstituentStock(index)
    return found.length ? listOf(found) : { type: ListKind.Block, blockCode: index }
  }

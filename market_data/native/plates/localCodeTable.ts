/*
 * Answers questions about plates by finding ids in fixed tables and, where products are wanted, by
 * reading those of the markets behind a plate. Questions by name first turn names, which are
 * numbers, into ids, which are texts, or into lists of markets, and then take the path of the
 * questions by id. Plates leave through toLocalPlate and securities through securityOfProduct.
 */
import { zuf } from '@/app_shell/zuf'
import type { PlateInfo, PlateSubtree } from '@/contract/services/market'
import {
  localBlockCodes,
  localPlateIdByName,
  localPlateMarkets,
  localPlateTree,
} from '@/dictionaries/codes/localPlates'
import { otherIndexPlate } from '@/dictionaries/codes/otherIndexPlates'
import { keyOf } from '@/dictionaries/identity/securities'
import type { CodeTableModal } from '../../plates/codeTable'
import { productsOfMarkets } from '../../requests/members'
import { securityOfProduct, sortedByCode, toLocalPlate } from './localRecords'
import { localSecurities } from './localSecurities'

type Names = number | number[]

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [value])
/**
 * A name that the table lacks becomes the text 'undefined' instead of dropping out, so answers
 * stay at the index of their names.
 */
const idsOf = (names: Names) => [names].flat().map((name) => String(localPlateIdByName[name]))
const marketsOf = (names: Names) => idsOf(names).map((id) => localPlateMarkets[id])

/**
 * Two levels deep: a child of a child would not be found.
 */
const allPlates = localPlateTree.flatMap((plate) => [plate, ...(plate.children ?? [])])

/** The tree's numbers are texts, and only a text names one of its plates. */
const findPlate = (id: unknown) => allPlates.find(({ sectornum }) => sectornum === id)

/**
 * A list of one plate or of none, since flat() removes the empty list that stands for a missing
 * plate.
 */
const infoOf = (id: unknown) => [findPlate(id) ?? []].flat().map(toLocalPlate)

/** The products of a market of plates are plates themselves. */
const platesOfMarkets = async (marketCodes: string[]) =>
  sortedByCode((await productsOfMarkets(marketCodes)).map(toLocalPlate))

/**
 * Takes 0 for the top of the tree, the text of an id for its children, or a list of lists of
 * markets for the plates in them. Entries that are not lists are skipped.
 */
async function getPlateChildById(ids: unknown): Promise<PlateInfo[]> {
  if (ids === 0) return localPlateTree.map(toLocalPlate)
  if (!Array.isArray(ids)) return findPlate(ids)?.children?.map(toLocalPlate) ?? []
  // Plates are sorted within each list of markets, and the lists follow one another in the order
  // asked.
  return (await Promise.all(ids.filter(Array.isArray).map(platesOfMarkets))).flat()
}

/**
 * The first market alone names the root, while the children come from all of them: ['XBHS.HY']
 * gives the blockcode XBHS.HY over the sorted products of that market.
 */
async function subtreeOf(marketCodes: unknown): Promise<PlateSubtree> {
  const codes = Array.isArray(marketCodes) ? (marketCodes as string[]) : []
  const summary = zuf.api.fin.cache.getMarketSummary(codes[0] ?? '')
  if (!summary) throw new Error(`There is no market of plates "${String(marketCodes)}"`)
  const children = await platesOfMarkets(codes)
  return { prod_name: String(summary.hq_type_name), blockcode: summary.market_code, children }
}

const getPlateAllChildById = (lists: unknown) => Promise.all(listOf(lists).map(subtreeOf))

async function getPlateProductsById(ids: unknown) {
  // An unknown id adds no markets here, whereas getPlateInfoProductsById rejects the whole answer
  // for it.
  const marketCodes = listOf(ids).flatMap((id) => findPlate(id)?.marketCodes ?? [])
  const products = await productsOfMarkets(marketCodes)
  // Plates may share markets. Of two products with one key the later stays, at the place of the
  // earlier.
  const eachOnce = new Map(products.map((product) => [keyOf(product), product]))
  return sortedByCode([...eachOnce.values()]).map(securityOfProduct)
}

const getPlateInfoProductsById = (ids: unknown) =>
  Promise.all(
    listOf(ids).map(async (id) => {
      const plate = findPlate(id)
      if (!plate) throw new Error(`There is no plate ${String(id)}`)
      const { prod_name: sectorname, blockcode } = plate
      return { sectorname, blockcode, children: await getPlateProductsById(id) }
    }),
  )

/**
 * Markets with the same block code collapse into one, and different codes are joined by commas. A
 * market without an entry stands for itself.
 */
function blockCodeOf(marketCodes: string[] | string | undefined) {
  if (!Array.isArray(marketCodes)) throw new Error('No market stands for this plate')
  return [...new Set(marketCodes.map((code) => localBlockCodes[code] ?? code))].join()
}

async function getOtherIndexPlateChildById(id: string | number) {
  const entries = otherIndexPlate[id]
  if (!entries) throw new Error(`There is no family of indices ${id}`)
  return entries.map((entry) => ({
    ...toLocalPlate({ ...entry, prod_name: entry.sectorname }),
    isQueryPlate: entry.isQueryPlate,
  }))
}

/** Answers about plates from fixed tables and the page's market tables; it knows no second tree of sectors. */
export const LocalCodeTableModal = {
  getPlateChildById,
  // marketsOf gives a list of lists, the third kind that getPlateChildById takes. A name without a
  // list of markets adds no plates.
  getPlateChildByName: (names) => getPlateChildById(marketsOf(names)),
  getPlateAllChildById,
  getPlateAllChildByName: (names) => getPlateAllChildById(marketsOf(names)),
  getPlateProductsById,
  getPlateProductsByName: (names) => getPlateProductsById(idsOf(names)),
  getPlateInfoById: async (id) => infoOf(id),
  /** Plates stand at the index of their name: one that the tree lacks leaves a gap. */
  getPlateInfoByName: async (names) => idsOf(names).map((id) => infoOf(id)[0]!),
  getPlateInfoProductsById,
  getPlateInfoProductsByName: (names) => getPlateInfoProductsById(idsOf(names)),
  getSectorByBlockcode: async () => [],
  getBlockCodeByName: async (names) => marketsOf(names).map(blockCodeOf),
  getSectorByName: async (keyWord) =>
    allPlates
      .filter(({ children, prod_name }) => !children && prod_name.includes(keyWord))
      .map(toLocalPlate),
  getOtherIndexPlateChildById,
  // Only the first name counts.
  getOtherIndexPlateChildByName: (name) => getOtherIndexPlateChildById(idsOf(name)[0]!),
  getHsIndexSector: getPlateChildById,
  ...localSecurities,
} satisfies Partial<CodeTableModal>

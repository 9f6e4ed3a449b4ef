/*
 * Answers questions about plates and securities, from a server or from local tables. The server
 * variant turns single values and names into lists of ids and sends them as queries; once
 * initPlateTree has run, plates and their direct children come from the tree in memory instead.
 * Subtrees and constituents are still queried, but take the plate's own record through the same
 * look-up. The exported table is chosen once, when the module loads.
 */
import { isHQ, isWeb } from '@/app_shell/flags'
import { onFirstUse } from '@/app_shell/utils/onFirstUse'
import type {
  MarketData,
  PlateConstituents,
  PlateFilter,
  PlateInfo,
  PlateLookups,
  PlateSubtree,
} from '@/contract/services/market'
import { otherIndexPlate } from '@/dictionaries/codes/otherIndexPlates'
import { plateIdByName, plateMarketById } from '@/dictionaries/codes/plates'
import { getIndexConstituentStock } from './indexConstituents'
import { PlateTree } from './plateTree'
import { queryPlates, querySecurities } from './queries'
import { toGilcodeMapping, toPlateInfo } from './records'
import { searchSecurities } from './search'

type Ids = Parameters<PlateLookups['getPlateInfoById']>[0]
type Names = Parameters<PlateLookups['getPlateInfoByName']>[0]

/**
 * Lets callers pass one value or a list: 19 becomes [19], and [19, 20] stays as it is.
 */
const listOf = <T>(value: T | T[]): T[] => [value].flat() as T[]
/**
 * An unknown name keeps its place as an empty id, under which the loaded tree finds nothing.
 */
const idsOf = (names: Names) => listOf(names).map((name) => plateIdByName[name] ?? '')

const SINGLE_MAPPING = 'JY.Share.SecuCategory.SingleMapping'
/** The first level of the sector tree. */
const ROOTS = [11, 12, 13, 14, 15, 16, 17, 18, 19, 20]
/** Hong Kong indices that belong to the families of Shanghai and Shenzhen. */
const HONG_KONG_FAMILIES = [1110002010017, 1110002007022]

/**
 * Shared by the look-ups below and unset until initPlateTree has succeeded; until then they ask
 * the server.
 */
let tree: PlateTree | undefined

async function getPlateInfoById(ids: Ids): Promise<PlateInfo[]> {
  // Only a missing tree leads to the server. An empty list from the tree is an answer and stands,
  // so an id unknown to the tree causes no query.
  return tree?.find(listOf(ids)) ?? queryPlates('SectorInfo', { PlateCode: listOf(ids) })
}

async function getPlateChildById(ids: Ids, filters?: PlateFilter[]): Promise<PlateInfo[]> {
  // Filters are left out of the query when none are given, rather than sent as undefined.
  const query = { ParentCode: listOf(ids), ...(filters && { Filters: filters }) }
  return tree?.childrenOf(listOf(ids), filters) ?? queryPlates('SectorTree', query)
}

/** The plate's own record; a number that no plate has is the caller's mistake. */
async function requirePlate(id: string | number): Promise<PlateInfo> {
  const [plate] = await getPlateInfoById(id)
  if (!plate) throw new Error(`There is no plate ${id}`)
  return plate
}

/**
 * An empty blockcode counts as missing too, and the fixed table is then asked by the id as the
 * caller gave it.
 */
const blockOf = (plate: PlateInfo, id: string | number) => plate.blockcode || plateMarketById[id]

/**
 * Each load waits for the one before, so the results keep the order of the ids and the queries do
 * not run at once. The first failure rejects the whole call, and the ids after it are not loaded.
 */
async function oneByOne<T>(ids: Ids, load: (id: string | number) => Promise<T>): Promise<T[]> {
  const loaded: T[] = []
  for (const id of listOf(ids)) loaded.push(await load(id))
  return loaded
}

/**
 * Makes the look-up for one of the sector trees. Each id is queried by itself, because a joint
 * reply would not be divided by the plate that was asked for.
 */
const subtrees = (api: string) => (ids: Ids) =>
  oneByOne(ids, async (id): Promise<PlateSubtree> => {
    // Goes to the server even when the tree is loaded, since PlateTree gives direct children only.
    const children = await queryPlates(api, { ParentCode: [id], Recursive: true })
    const plate = await requirePlate(id)
    return { prod_name: plate.prod_name, blockcode: blockOf(plate, id), children }
  })

const getPlateProductsById = (ids: Ids) =>
  querySecurities('SectorComponent', { ParentCode: listOf(ids) })

const getPlateInfoProductsById = (ids: Ids) =>
  oneByOne(ids, async (id): Promise<PlateConstituents> => {
    // Comes before the constituents, so an id without a plate throws before they are queried.
    const plate = await requirePlate(id)
    const children = await getPlateProductsById(id)
    return { sectorname: plate.prod_name, blockcode: blockOf(plate, id), children }
  })

const getSectorTreeV2PlateChildById = (ids: Ids) =>
  queryPlates('SectorTreeV2', { ParentCode: listOf(ids) })

const getSecurityByHsCode: PlateLookups['getSecurityByHsCode'] = (keys) =>
  querySecurities(SINGLE_MAPPING, { HSCode: listOf(keys) })

const getPlateAllChildById = subtrees('SectorTree')
const getSectorTreeV2PlateAllChildById = subtrees('SectorTreeV2')

async function getOtherIndexPlateChildById(id: string | number): Promise<PlateInfo[]> {
  const entries = otherIndexPlate[id]
  if (!entries) throw new Error(`There is no family of indices ${id}`)
  // The entries are renamed to the fields of a server row, so that toPlateInfo builds these plates
  // like queried ones; isQueryPlate is added afterwards.
  return entries.map((entry) => ({
    ...toPlateInfo({
      blockcode: entry.blockcode,
      category: entry.category,
      crossmarket: entry.crossmarket,
      parentplatecode: entry.parentsectornum,
      platecode: entry.sectornum as number | number[],
      platename: entry.sectorname,
    }),
    isQueryPlate: entry.isQueryPlate,
  }))
}

/** Every question about plates and about who a security is. */
export type CodeTableModal = PlateLookups &
  Pick<MarketData['index'], 'getHsIndexSector' | 'getIndexConstituentStock'> &
  MarketData['wizard'] & {
    getOtherIndexPlateChildById: typeof getOtherIndexPlateChildById
    getOtherIndexPlateChildByName(name: number): Promise<PlateInfo[]>
  }

const ServerCodeTableModal: CodeTableModal = {
  async initPlateTree() {
    // The tree is set only after the whole reply has come. If the query fails, the look-ups go on
    // as before, and calling this again loads the plates anew.
    tree = new PlateTree(await queryPlates('SectorTree', { ParentCode: [0], Recursive: true }))
  },
  getPlateChildById,
  getPlateChildByName: (names) => getPlateChildById(idsOf(names)),
  getPlateAllChildById,
  getPlateAllChildByName: (names) => getPlateAllChildById(idsOf(names)),
  getPlateProductsById,
  getPlateProductsByName: (names) => getPlateProductsById(idsOf(names)),
  getPlateInfoById,
  getPlateInfoByName: (names) => getPlateInfoById(idsOf(names)),
  getPlateInfoProductsById,
  getPlateInfoProductsByName: (names) => getPlateInfoProductsById(idsOf(names)),
  getSecurityBySecuid: (ids) => querySecurities(SINGLE_MAPPING, { SecuId: listOf(ids) }),
  getSecurityByHsCode,
  getSecurityByGilCode: (codes) => querySecurities(SINGLE_MAPPING, { GilCodes: listOf(codes) }),
  getSecurityByHsexchangecode: async () => [],
  getSectorByBlockcode: (codes) => queryPlates('SectorInfo', { BlockCode: listOf(codes) }),
  // The mapping is made from the securities found, not from the keys, so it should be read by its
  // contents and not by position.
  getGilcodeByHscode: async (keys) => (await getSecurityByHsCode(keys)).map(toGilcodeMapping),
  // With the tree loaded, unknown names drop out: three names of which one is unknown give two
  // block codes. The result cannot be paired with the names by position.
  getBlockCodeByName: async (names) =>
    (await getPlateInfoById(idsOf(names))).map(({ blockcode }) => blockcode),
  getSectorTreeV2PlateChildById,
  getSectorTreeV2PlateChildByName: (names) => getSectorTreeV2PlateChildById(idsOf(names)),
  getSectorTreeV2PlateAllChildById,
  getSectorTreeV2PlateAllChildByName: (names) => getSectorTreeV2PlateAllChildById(idsOf(names)),

  getProductListByCode: searchSecurities,
  getSectorByName: (keyWord) =>
    queryPlates('DataBrowserKeyGhost', { ParentCode: ROOTS, KeyWord: keyWord, Type: '2' }),
  getOtherIndexPlateChildById,
  getOtherIndexPlateChildByName: (name) => getOtherIndexPlateChildById(plateIdByName[name] ?? ''),
  // The table is copied at each call, so that loadedPlates holds the tree's plates as of now; a
  // copy made at load would lack them for good.
  getIndexConstituentStock: (key) =>
    getIndexConstituentStock({ ...ServerCodeTableModal, loadedPlates: tree?.plates }, key),
  // The children of the given plates come first, then the Hong Kong families, which are added
  // whatever ids were asked for.
  getHsIndexSector: async (ids) => [
    ...(await getPlateChildById(ids)),
    ...(await getPlateInfoById(HONG_KONG_FAMILIES)),
  ],
}

/** The plates come from fixed tables and the page's own, not from the data browser. */
export const hasLocalPlates = isHQ && !isWeb

/**
 * The local table sits behind a dynamic import, so its module is not requested where the server
 * variant is used.
 */
export const codeTableModal = hasLocalPlates
  ? onFirstUse(
      ServerCodeTableModal,
      async () => (await import('../native/plates/localCodeTable')).LocalCodeTableModal,
    )
  : ServerCodeTableModal

import { zuf } from '@/app_shell/zuf'
import type { StockCodeKey } from '@/contract/security'
import type { SecurityInfo } from '@/contract/services/market'
import { type PlateName, plateNames } from '@/dictionaries/codes/plates'
import type { MarketCodeGroup } from '@/dictionaries/codes/securities'
import { rootOf } from '@/dictionaries/market/tableMarkets'
import { hasTable, tableless, waitForTables } from '@/market_data/caches/waitForTables'
import { productsOfMarkets } from '@/market_data/requests/members'
import { ListKind } from '../../quotes/board/params'
import type { BoardList, Lookup } from './description'

/** The ways from the name of a tab to what its board lists. */

const plates = () => zuf.api.fin.plate
const kindsOf = (names: readonly PlateName[]) => names.map((name) => plateNames[name])

export const listOf = (securities: readonly Omit<StockCodeKey, 'hq_type_code'>[]): BoardList => ({
  type: ListKind.Explicit,
  // The board looks up the types that sector tables leave out.
  blockCode: securities as readonly StockCodeKey[],
})

async function blockCodesOf(names: readonly PlateName[]) {
  const codes = await plates().getBlockCodeByName(kindsOf(names))
  return codes.flatMap((code) => code || [])
}

export const markets =
  (...blockCode: string[]): Lookup =>
  () => ({ type: ListKind.Markets, blockCode })

export const watchList =
  (blockCode: string): Lookup =>
  () => ({ type: ListKind.WatchList, blockCode })

/** An entry of the dictionaries: whole markets, or its own securities. */
export const group = ({
  showAllCode,
  marketCodes = [],
  commonIndex = [],
}: MarketCodeGroup): Lookup => (showAllCode ? markets(...marketCodes) : () => listOf(commonIndex))

/** What the page's tables hold of markets. Servers may have no table of one of several: the list does without it. */
export const products =
  (...marketCodes: string[]): Lookup =>
  async () => {
    await waitForTables(marketCodes.map(rootOf))
    const known = marketCodes.filter((code) => !tableless.has(rootOf(code)))
    const asked = known.some((code) => hasTable(rootOf(code))) ? known : marketCodes
    return { ...listOf(await productsOfMarkets(asked)), isShort: asked.length < marketCodes.length }
  }

/** A sector as a block of the quote servers. */
export const block =
  (name: PlateName): Lookup =>
  async () => ({ type: ListKind.Block, blockCode: await blockCodesOf([name]) })

/** The indices of all sectors below top sectors, whose block codes name markets. */
export const sectorIndices =
  (...names: PlateName[]): Lookup =>
  async () => ({ type: ListKind.Markets, blockCode: await blockCodesOf(names) })

/** The securities of sectors, each once. */
async function constituentsOf(names: readonly PlateName[]) {
  const seen = new Set<SecurityInfo['secuid']>()
  const all = await plates().getPlateProductsByName(kindsOf(names))
  // The securities of local plates have no number.
  return all.filter(({ hscode, secuid = hscode }) => !seen.has(secuid) && seen.add(secuid))
}

export const constituents =
  (...names: PlateName[]): Lookup =>
  async () =>
    listOf(await constituentsOf(names))

/** Constituents that a market quotes. */
export const constituentsIn =
  (name: PlateName, marketCode: string): Lookup =>
  async () => {
    const [all, quoted] = await Promise.all([
      constituentsOf([name]),
      productsOfMarkets([marketCode]),
    ])
    const codes = new Set(quoted.map(({ prod_code }) => prod_code))
    return listOf(all.filter(({ prod_code }) => codes.has(prod_code)))
  }

export const blockOrConstituents =
  (name: PlateName): Lookup =>
  async () => {
    const found = await block(name)()
    return found.blockCode.length ? found : constituents(name)()
  }

/** A block that the servers can rank, or else its constituents. */
export const rankedBlockOrConstituents =
  (name: PlateName): Lookup =>
  async () => {
    const [plate] = await plates().getPlateInfoByName(plateNames[name])
    const blockCode = plate?.isAbleSort && plate.blockcode
    return blockCode ? { type: ListKind.Block, blockCode } : constituents(name)()
  }

import { zuf } from '@/app_shell/zuf'
import { blockTypeName } from '@/dictionaries/codes/blockTypes'
import { rootOf } from '@/dictionaries/market/tableMarkets'
import { type ListedSecurity, toListedSecurity } from './listedSecurity'

/** A sector as a security, which its index is. */
export interface SectorIndex extends ListedSecurity {
  prod_name: string
  /** What the kind of the sector is called. */
  blockName: string
}

/** The sectors that hold the security with this key text. */
export async function sectorIndicesOf(key: string): Promise<SectorIndex[]> {
  const { data } = await zuf.api.fin.block.query({ prod_code: key })
  return ((data[key] ?? []) as [string, string, string][]).map(([code, prod_name, type]) => ({
    ...toListedSecurity({ prod_code_all: `${code}.${rootOf(type)}`, hq_type_code: type }),
    prod_name,
    blockName: blockTypeName(type),
  }))
}

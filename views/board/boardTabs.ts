import type { QuoteBoardTab } from '@/app_shell/store/quotes'
import { type SectorId, sectorIdOf } from '@/components/common/host'
import type { SectorNode } from '@/components/common/trees/useSectorTree'
import { ListKind, type QuoteBoardParams } from '@/components/quotes/board/params'
import type { PlateInfo } from '@/contract/services/market'

/** A sector that the user keeps at hand. */
export interface BoardTabEntry extends QuoteBoardTab {
  id: SectorId
  name: string
  parentId?: SectorId
  category?: unknown
  /** The sector's code among the quote servers, which can rank it when `isAbleSort` says so. */
  blockcode?: string
  isAbleSort?: boolean
  /** The sector holds securities itself. */
  isHascomponents?: boolean
  /** Other screens may name a block, or markets, to be listed instead. */
  plateCode?: string
  marketCodes?: string[]
}

export const toBoardTab = (plate: PlateInfo): BoardTabEntry => ({
  id: sectorIdOf(plate.sectornum),
  name: plate.prod_name,
  parentId: sectorIdOf(plate.parentsectornum),
  category: plate.category,
  blockcode: plate.blockcode,
  isHascomponents: plate.isHascomponents,
  isAbleSort: plate.isAbleSort,
  ...(plate.marketCodes && { marketCodes: plate.marketCodes }),
})

/** A node of the sector tree carries all that its sector's record says. */
export const tabOfNode = (node: SectorNode) => toBoardTab(node as object as PlateInfo)

export const nodeOf = (tab: BoardTabEntry) =>
  ({ ...tab, parentId: tab.parentId ?? 0, children: [] }) as SectorNode

/** What the board lists for a tab. */
export function paramsOf(tab: BoardTabEntry): QuoteBoardParams {
  const { id: blockId, name, plateCode, marketCodes, isAbleSort, blockcode } = tab
  const common = { name, blockId, selectedRowId: 0, sortFieldName: '' }
  if (!plateCode && marketCodes)
    return { ...common, type: ListKind.Markets, blockCode: marketCodes }
  const block = plateCode ?? (isAbleSort ? blockcode : undefined)
  return { ...common, type: ListKind.Block, blockCode: block ?? '' }
}

import { QUOTE_BOARD } from '@/app_shell/functions/functionCodes'
import { openTab } from '@/app_shell/jumps/jumps'
import { useCommonStore } from '@/app_shell/store/common'
import { useQuotesStore } from '@/app_shell/store/quotes'
import { zuf } from '@/app_shell/zuf'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { sectorIndicesOf } from '@/components/quotes/shared/relatedSectors'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { toBoardTab } from '@/views/board/boardTabs'

export interface RelatedSector {
  code: string
  name: string
  /** What the kind of the sector is called. */
  blockName: string
  /** The key text of the sector's index. */
  key: string
}

/** The sectors that hold the security with this key text. */
export async function sectorsOf(key: string): Promise<RelatedSector[]> {
  return (await sectorIndicesOf(key)).map((sector) => ({
    code: sector.prod_code,
    name: sector.prod_name,
    blockName: sector.blockName,
    key: keyOf(sector),
  }))
}

/** Shows a sector on the board, which then finds the security in it. */
export async function openSector({ code, name }: RelatedSector, security: StockCodeKey) {
  const board = { name: '板块', code: QUOTE_BOARD, component: 'vyr-view-board' }
  void openTab(board)
  const plates = await zuf.api.fin.plate.getSectorByBlockcode(code).catch(() => undefined)
  if (!plates) return void showMessageBox({ message: `板块“${name}”未能打开，请稍后重试。` })
  if (plates[0]) useQuotesStore().addQuoteBoardTab(toBoardTab(plates[0]))
  const common = useCommonStore()
  common.commitDblclickRelatedPlate(true)
  common.setRelatedPlateCode(security)
}

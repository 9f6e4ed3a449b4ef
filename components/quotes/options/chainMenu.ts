/*
 * Builds the right-click menu of one option in a chain: the shared security items plus a submenu
 * that exports the side's table to Excel. An export covers either the whole side or the range in
 * sight, and lets fillRows bring quotes into those rows before they are written. Uses of the
 * shared items reach the caller through the report callback.
 */
import { exportNormal, getExcelPath } from '@/components/common/export/excelUtils'
import type { SheetRows } from '@/components/common/export/workbook'
import type { RightMenuConfig } from '@/components/common/menu/rightMenuConfig'
import type { QuoteTableCell, QuoteTableData } from '@/components/common/table/quoteTable'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { tellOfLacking } from '../shared/lackingQuotes'
import { SecurityItem, securityMenuItems } from '../shared/securityMenu'

/** The calls or the puts of a chain. */
export interface ChainSide {
  name: string
  table: QuoteTableData
  /**
   * Runs parallel to table.body: an export cuts both with the same range, so an index has to mean
   * the same option in each.
   */
  codes: StockCodeKey[]
  /** Writes fresh quotes into the rows of these codes. Answers how many got none. */
  fillRows?: (codes: StockCodeKey[]) => Promise<number>
}

export interface ChainMenuUsage {
  eventName: 'tmodelTable_menu'
  stock_code: string
  tab_name: string
  menu_name: string
}

/**
 * Spread into slice: [2, 5] takes rows 2 to 4, and an empty range takes all.
 */
type RowRange = [from?: number, to?: number]

/** A cell that shows a security is written as its code. */
const valueOf = ({ content }: QuoteTableCell) =>
  ((content as Partial<StockCodeKey> | undefined)?.prod_code ?? content) as SheetRows[0][0]

async function exportRows({ name, table, codes, fillRows }: ChainSide, range: RowRange) {
  const path = await getExcelPath(name)
  if (!path) return
  // Has to finish before the body is read below, or the file would get the old quotes. Without
  // fillRows the result is undefined.
  const lacking = await fillRows?.(codes.slice(...range))
  const captions = table.header.map((column) => column.name)
  const rows = (table.body ?? []).slice(...range).map((cells) => cells.map(valueOf))
  if (await exportNormal(path, [captions, ...rows])) tellOfLacking(lacking)
}

const EXPORT = 7
const { Watch, AddToGroup, RemoveFromGroup, MultipleShares } = SecurityItem

/** The menu of one option. */
export function chainMenu(
  side: ChainSide,
  security: StockCodeKey,
  inSight: RowRange,
  report: (usage: ChainMenuUsage) => void,
): RightMenuConfig {
  const items = securityMenuItems(
    [Watch, AddToGroup, RemoveFromGroup, MultipleShares, EXPORT],
    {
      security,
      list: () => ({ name: side.name, items: side.codes }),
      report({ item, menu, title, groupId }) {
        if (item === MultipleShares) return
        // Without a groupId the title serves as both names.
        const names = { tab_name: title, menu_name: groupId ? menu : title }
        report({ eventName: 'tmodelTable_menu', stock_code: keyOf(security), ...names })
      },
    },
    {
      [EXPORT]: {
        id: '7',
        title: '数据导出',
        children: [
          { id: '7-1', title: '导出所有数据', callback: () => exportRows(side, []) },
          { id: '7-2', title: '导出屏幕数据', callback: () => exportRows(side, inSight) },
        ],
      },
    },
  )
  return { name: 'rightMenus', menus: [items] }
}

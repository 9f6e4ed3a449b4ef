import { exportNormal, getExcelPath } from '@/components/common/export/excelUtils'
import { tellingOfExport } from '@/components/common/export/saving'
import { tellOfLacking } from '../../shared/lackingQuotes'
import type { QuoteBoardProps } from '../boardProps'
import type { BoardData } from '../useBoardData'
import { boardSheet } from './boardSheet'

/** Writes the whole list of a board to a workbook, or the part in sight. Answers whether it did. */
export async function exportBoard(
  { params, externalDataField }: Readonly<QuoteBoardProps>,
  { list, sight, columns }: BoardData,
  isAll: boolean,
) {
  // The board may show something else by the time the user has chosen a file.
  const layout = { params, externalDataField, columns: columns.columns.value }
  const { first, count } = sight.rowWindow.value
  const readInOrder = list.orderReader()

  const path = await getExcelPath(params.name || 'QuoteBoard')
  if (!path) return false
  return tellingOfExport(async () => {
    const securities = await readInOrder()
    const wanted = isAll ? securities : securities.slice(first, first + count)
    const { sheet, lacking } = await boardSheet(wanted, layout)
    const isWritten = await exportNormal(path, sheet)
    if (isWritten) tellOfLacking(lacking)
    return isWritten
  })
}

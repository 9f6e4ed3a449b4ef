/*
 * Sends usage events about a correlation template, with either its whole lists or its selected row
 * and column. The template comes through a getter, so a report describes it as it is at the moment
 * of the event.
 */
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import type { CorrelationTemplateEntry } from './templates'

/** The securities of a template's selected row and column; nothing while a list is empty. */
export function selectedPair({ rowData, colData, selectedCell }: CorrelationTemplateEntry) {
  const [row, column] = [rowData[selectedCell.row], colData[selectedCell.col]]
  return row && column && ([row, column] as const)
}

/**
 * A missing security is left out without an empty place between commas; an empty list gives an
 * empty text.
 */
const codes = (list: (StockCodeKey | undefined)[]) =>
  list.flatMap((security) => (security ? keyOf(security) : [])).join()

/** Usage reports of the current template. */
export const reportsOf = (template: () => CorrelationTemplateEntry) => ({
  // The caller's fields are spread last, so they win over those set here.
  withLists: (event: string, fields: object) =>
    void usageTracker.trackCorrelationAnalyzeOperation({
      eventName: `correlation_analyze_${event}`,
      matrix_row_stock_code: codes(template().rowData),
      matrix_column_stock_code: codes(template().colData),
      ...fields,
    }),

  withCell(event: string, fields: object) {
    const { rowData, colData, selectedCell } = template()
    // Hiding is reported even without a selected pair, and a missing code is then empty. Other
    // events need both securities.
    if (event !== 'hide' && !selectedPair(template())) return
    void usageTracker.trackCorrelationAnalyzeHide({
      eventName: `correlation_analyze_${event}`,
      matrix_row_single_code: codes([rowData[selectedCell.row]]),
      matrix_column_single_code: codes([colData[selectedCell.col]]),
      ...fields,
    })
  },
})

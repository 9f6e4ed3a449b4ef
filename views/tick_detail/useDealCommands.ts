/*
 * Connects the filter dialog, the pause button and the export to the shared `deals`, with usage
 * reports and failure messages. Filter and export report after success, the pause button before it
 * acts.
 */
import { ref, watch } from 'vue'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { exportNormal, getExcelPath } from '@/components/common/export/excelUtils'
import { tellingOfExport } from '@/components/common/export/saving'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { type FilterFields, filterOf } from './dealFilter'
import { dealKindOf, sheetOf } from './dealKinds'
import type { Deals } from './useDeals'

/** What the buttons of the list of deals do. Each needs the whole day, and says so when it cannot be had. */
export function useDealCommands(security: () => StockCodeKey, deals: Deals) {
  const filterShow = ref(false)
  const isFiltering = ref(false)
  watch(
    () => keyOf(security()),
    () => (filterShow.value = false),
  )

  // `of` lets an export name the security it began with, though the view may have turned to
  // another since.
  const report = (operation_button_type: string, of = security()) =>
    void usageTracker.trackF1ButtonTypeClick({
      eventName: 'transaction_operation_button',
      stock_code: keyOf(of),
      operation_button_type,
    })

  const tellFailure = (outcome: string) => () =>
    void showMessageBox({ message: `全天成交明细未能加载，${outcome}` })

  async function confirm(fields: FilterFields) {
    isFiltering.value = true
    const isApplied = await deals
      .applyFilter(filterOf(fields))
      .catch(tellFailure('过滤未生效，请重试。'))
    isFiltering.value = false
    // Nothing was applied, be it `undefined` after a failure or `false`: the dialog is not closed
    // here and no use is reported.
    if (!isApplied) return
    report('过滤')
    filterShow.value = false
  }

  function togglePause() {
    // Read before the state changes, since the label names the action and not the present state.
    report(deals.isPaused.value ? '播放' : '暂停')
    if (deals.isPaused.value) deals.resume().catch(tellFailure('暂停期间的成交可能不完整。'))
    else deals.isPaused.value = true
  }

  async function exportDeals() {
    const own = security()
    const path = await getExcelPath('成交明细')
    if (!path) return
    await tellingOfExport(async () => {
      const ticks = await deals.readAll().catch(() => undefined)
      // The view may have changed during the awaits; the reading of `deals` would then belong to
      // another security than `own`.
      if (!ticks || keyOf(own) !== keyOf(security())) return tellFailure('导出失败，请重试。')()
      const sheet = sheetOf(dealKindOf(own), ticks, deals.reading.value)
      if (await exportNormal(path, sheet)) report('导出', own)
    })
  }

  return { filterShow, isFiltering, confirm, togglePause, exportDeals }
}

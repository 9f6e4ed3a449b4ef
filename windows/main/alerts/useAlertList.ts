/*
 * Holds the view of the alert list: a filter by security and status, the ticks, and the id of the
 * alert being changed. Rows and ticked alerts are derived from the service's list, so they follow
 * it without being copied. Deleting goes through one helper that compares the list afterwards with
 * what was asked, and the callers report whatever is left.
 */
import { computed, reactive, ref, shallowReactive, shallowRef } from 'vue'
import { reloadAlerts } from '@/app_shell/alerts/alertState'
import { warningService } from '@/app_shell/records/priceAlerts'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { type Warning, WarningStatus } from '@/contract/alerts'
import type { StockCodeKey } from '@/contract/security'
import { isEqualStock, keyOf } from '@/dictionaries/identity/securities'
import { recordText } from '@/dictionaries/alerts/records'

/**
 * Stands for no filter by status, so it must differ from the statuses an alert can have.
 */
export const ANY_STATUS = 0

export type AlertList = ReturnType<typeof useAlertList>

/** The alerts as the manager lists them: filtered, ticked, and one of them being changed. */
export function useAlertList() {
  const security = shallowRef<StockCodeKey>()
  const status = ref<number>(ANY_STATUS)
  // Ids and not alerts, so a tick holds when the list brings a new object for the same alert.
  const ticks = shallowReactive(new Set<string>())
  const tickedLast = shallowRef<Warning>()
  const editedId = ref<string>()

  const rows = computed(() =>
    warningService.warningList.filter(
      (alert) =>
        (!security.value || isEqualStock(alert, security.value)) &&
        (status.value === ANY_STATUS || alert.status === status.value),
    ),
  )
  // Goes through the visible rows, so the id of a deleted alert may stay among the ticks without
  // counting.
  const ticked = computed(() => rows.value.filter(({ id }) => ticks.has(id)))
  // One alert for each security. For alerts of A, B and A again the result has two entries: A
  // first, represented by its later alert, then B.
  const securities = computed(() => [
    ...new Map(warningService.warningList.map((alert) => [keyOf(alert), alert])).values(),
  ])

  function clearTicks() {
    ticks.clear()
    tickedLast.value = undefined
  }

  // Ticks and the edit end with the old filter, so no action can reach a row that is no longer
  // shown.
  function filter(wanted: StockCodeKey | undefined, wantedStatus: number) {
    security.value = wanted
    status.value = wantedStatus
    editedId.value = undefined
    clearTicks()
  }

  function tick(alert: Warning, isOn: boolean) {
    if (isOn) ticks.add(alert.id)
    else ticks.delete(alert.id)
    // Unticking any alert empties this, even if another one was ticked last.
    tickedLast.value = isOn ? alert : undefined
  }

  function tickAll(isOn: boolean) {
    clearTicks()
    if (isOn) for (const { id } of rows.value) ticks.add(id)
  }

  /** Answers the alerts that are still there. */
  async function remove(alerts: Warning[]) {
    // Success is read from the list after the call, not from an answer of the call.
    await warningService.deleteWarning(...alerts.map(({ id }) => id))
    const left = new Set(warningService.warningList.map(({ id }) => id))
    tickedLast.value = undefined
    void reloadAlerts()
    return alerts.filter(({ id }) => left.has(id))
  }

  async function deleteOne(alert: Warning) {
    if ((await remove([alert])).length) showMessageBox({ message: '删除失败，请稍后重试' })
  }

  async function deleteSelected() {
    // The ticked alerts are taken before the wait. If 3 of them remain, the message names the
    // first and adds 等3条预警.
    const { 0: first, length } = await remove(ticked.value)
    if (!first) return
    const others = length > 1 ? `等${length}条预警` : ''
    showMessageBox({
      message: `“${first.prod_name} ${recordText(first)}”${others}删除失败，请稍后重试`,
    })
  }

  return reactive({
    security,
    status,
    securities,
    rows,
    ticked,
    tickedLast,
    editedId,
    isTicked: ({ id }: Warning) => ticks.has(id),
    tick,
    tickAll,
    // Called without an alert, it ends the change.
    edit: (alert?: Warning) => (editedId.value = alert?.id),
    filter,
    /** All alerts, or those of one security that are still watched. */
    show: (wanted?: StockCodeKey) => filter(wanted, wanted ? WarningStatus.Monitoring : ANY_STATUS),
    deleteOne,
    deleteSelected,
  })
}

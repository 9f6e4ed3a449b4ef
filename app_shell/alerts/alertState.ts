import { computed, shallowRef } from 'vue'
import { type WarningResultItem, WarningStatus } from '@/contract/alerts'
import { strikeOf } from '@/dictionaries/alerts/records'
import { warningService } from '../records/priceAlerts'
import { keptLoaded } from './keptLoaded'

/** The most alerts that are watched for one user. */
const LIMIT = 500

export const limitMessage = `在监控中的预警任务已达到${LIMIT}个上限，请删除其他预警任务后再添加预警。`

export const activeAlerts = computed(() =>
  warningService.warningList.filter(({ status }) => status === WarningStatus.Monitoring),
)

export const roomForAlerts = () => Math.max(0, LIMIT - activeAlerts.value.length)

/** The alerts that have struck, as they were last listed. */
export const alertResults = shallowRef<readonly WarningResultItem[]>([])

export const alertsLoad = keptLoaded('The price alerts', () => warningService.getWarning())

export const resultsLoad = keptLoaded('The results of the price alerts', async () => {
  alertResults.value = await warningService.getWarningResult()
})

export const reloadAlerts = () => Promise.all([alertsLoad.reload(), resultsLoad.reload()])

/** Called when the user leaves: a browser's page may go on for another one. */
export function forgetAlerts() {
  alertsLoad.stop()
  resultsLoad.stop()
  alertResults.value = []
  warningService.forget()
}

/** Strikes that the server is being told of. */
const beingRead = new Set<string>()

/** Marks unread results as read, and loads all again. Rejects when the server has not taken it. */
export async function readResults(results: readonly WarningResultItem[]) {
  const unread = results.filter(
    (result) => result.read_flag === 0 && !beingRead.has(strikeOf(result)),
  )
  const pos_grp = unread.map(({ start_pos }) => start_pos).join()
  for (const result of unread) beingRead.add(strikeOf(result))
  try {
    if (pos_grp) await warningService.readCurrResult({ pos_grp })
    await resultsLoad.reload()
  } finally {
    for (const result of unread) beingRead.delete(strikeOf(result))
  }
}

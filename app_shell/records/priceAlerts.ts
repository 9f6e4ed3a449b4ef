import { shallowRef } from 'vue'
import {
  type TriggeredAlert,
  type Warning,
  type WarningRecord,
  type WarningResultItem,
  WarningStatus,
} from '@/contract/alerts'
import type { StockCodeKey } from '@/contract/security'
import { isEqualStock } from '@/dictionaries/identity/securities'
import { todayYmd } from '@/dictionaries/time/dates'
import { zuf } from '../zuf'
import { decodeBody, encodeBody } from './jsonBody'
import { families, recordsOf } from './request'
import { tryWrite } from './tryWrite'

const NAME = 'custom_warning'

type Security = Pick<StockCodeKey, 'prod_code' | 'finance_mic'>

const records = recordsOf(families.priceAlerts)
const warningList = shallowRef<Warning[]>([])
const warningResultList = shallowRef<WarningResultItem[]>([])

const digitsOf = (date: string) => date.replaceAll('-', '')

function toWarning(id: string, body: WarningRecord): Warning {
  const isOver = digitsOf(body.end_time) < digitsOf(todayYmd())
  return {
    ...body,
    id,
    status: isOver ? WarningStatus.Expired : WarningStatus.Monitoring,
    isUpdate: false,
    warning_content: [body.warning_detail, body.warning_value, body.warning_unit].join(''),
  }
}

/**
 * The user's price alerts; the kept lists are reactive. A load that fails rejects and leaves them as they are; a write
 * that fails answers false.
 */
export const warningService = {
  get warningList() {
    return warningList.value
  },
  get warningResultList() {
    return warningResultList.value
  },

  forget() {
    warningList.value = []
    warningResultList.value = []
  },

  async getWarning() {
    warningList.value = (await records.get()).flatMap((record) => {
      const body = decodeBody<WarningRecord>(record)
      return typeof body?.end_time === 'string' ? toWarning(String(record.id), body) : []
    })
    return warningList.value
  },

  /** Answers the new alert's id. */
  addWarning: (body: WarningRecord) =>
    tryWrite(async () => {
      const id = await records.add({ name: NAME, value: encodeBody(body) })
      warningList.value = [...warningList.value, toWarning(id, body)]
      return id
    }),

  /** Answers the alert's id. */
  updateWarning: (warning: WarningRecord & { id: string }) =>
    tryWrite(async () => {
      await records.update(warning.id, { name: NAME, value: encodeBody(warning) })
      warningList.value = warningList.value.map((kept) =>
        kept.id === warning.id ? toWarning(warning.id, warning) : kept,
      )
      return warning.id
    }),

  deleteWarning: (id: string) =>
    tryWrite(async () => {
      await records.delete(id)
      warningList.value = warningList.value.filter((kept) => kept.id !== id)
      return true
    }),

  getCurrCodeInWarning: (security: Security) =>
    warningList.value.find(
      (kept) => kept.status === WarningStatus.Monitoring && isEqualStock(kept, security),
    ),

  /** The alerts that have struck. Where there are none, the earlier ones stay kept. */
  async getWarningResult() {
    const { data } = await zuf.api.fin.quote.getWarningResult()
    const struck = (data as { qsp_alert?: TriggeredAlert[] } | undefined)?.qsp_alert
    if (!struck?.length) return []
    warningResultList.value = struck.map((item) => ({ ...item, finance_mic: item.hq_type_code }))
    zuf.channel.publish('warning_result_update', undefined)
    return warningResultList.value
  },

  /** Whether an alert of the security has struck and is still unread. */
  getCurrCodeReadFlag: (security: Security) =>
    warningResultList.value.some((item) => item.read_flag === 0 && isEqualStock(item, security)),

  /** `pos_grp`: the results' positions, joined by ",". */
  readCurrResult: (positions: { pos_grp: string }) =>
    zuf.api.fin.quote.readWarningResult(positions),
}

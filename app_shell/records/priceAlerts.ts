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
import { together } from '../utils/together'
import { zuf } from '../zuf'
import { decodeBody, encodeBody } from './jsonBody'
import { recordsOf } from './recordsOf'
import { families } from './request'
import { tryWrite } from './tryWrite'

const NAME = 'custom_warning'

type Security = Pick<StockCodeKey, 'prod_code' | 'finance_mic'>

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

const records = recordsOf(families.priceAlerts, (stored) => {
  warningList.value = stored.flatMap((record) => {
    const body = decodeBody<WarningRecord>(record)
    return typeof body?.end_time === 'string' ? toWarning(record.id, body) : []
  })
})

/** Where the service reads from copies that are behind, each change waits for them, so a form's alerts are one. */
const addTogether = together((bodies: WarningRecord[]) =>
  records.change(({ add }) => {
    const addOne = (body: WarningRecord) => add({ name: NAME, value: encodeBody(body) })
    return Promise.all(bodies.map((body) => tryWrite(() => addOne(body))))
  }),
)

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
    await records.load()
    return warningList.value
  },

  /** Answers the new alert's id. */
  addWarning: (body: WarningRecord) => tryWrite(() => addTogether(body)),

  /** Answers the alert's id. */
  updateWarning: (warning: WarningRecord & { id: string }) =>
    tryWrite(async () => {
      const fields = { name: NAME, value: encodeBody(warning) }
      await records.change(({ update }) => update(warning.id, () => fields))
      return warning.id
    }),

  /** One that cannot be deleted keeps no other. */
  deleteWarning: (...ids: string[]) =>
    tryWrite(() =>
      records.change(async (stored) => {
        const failures: unknown[] = []
        for (const id of ids) await stored.delete(id).catch((error) => failures.push(error))
        if (failures.length) throw failures[0]
        return true
      }),
    ),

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

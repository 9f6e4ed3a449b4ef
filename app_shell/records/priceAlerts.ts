import type { StockCodeKey } from '@/contract/security'
import { isEqualStock } from '@/dictionaries/identity/securities'
import { todayYmd } from '@/dictionaries/time/dates'
import { zuf } from '../zuf'
import { decodeBody, encodeBody } from './jsonBody'
import { families, recordsOf } from './request'
import { tryWrite } from './tryWrite'

const NAME = 'custom_warning'

export const WarningStatus = { Monitoring: 1, Expired: 2 } as const

/** The quote servers watch the security by it. */
export interface WarningRecord extends StockCodeKey {
  /** The kinds of notice, and their labels joined by "+". */
  warning_type: number[]
  warning_type_text: string
  status: number
  /** "YYYY-MM-DD", the last day on which it is watched. */
  end_time: string
  /** The threshold in the quote servers' scale. */
  alert_target_value: number
  alert_expression: number
  alert_field_type: number
  /** Code, a blank and name. */
  stock_key: string
  /** Condition, threshold and unit as the user reads them. */
  warning_detail: string
  warning_value: string | number
  warning_unit: string
}

export interface Warning extends WarningRecord {
  id: string
  isUpdate: boolean
  warning_content: string
}

/** An alert that has struck. */
export interface WarningResultItem {
  prod_code: string
  /** The market, as `finance_mic`. */
  hq_type_code: string
  finance_mic: string
  field_name: string
  alert_expression: number
  alert_value: number
  last_px: number
  date: number
  data_timestamp: number
  /** 0 while it is unread. */
  read_flag: number
  start_pos: number
  /** The alert's id. */
  underlying: string
}

type Security = Pick<StockCodeKey, 'prod_code' | 'finance_mic'>

const records = recordsOf(families.priceAlerts)
let warningList: Warning[] = []
let warningResultList: WarningResultItem[] = []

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

/** The user's price alerts. A load that fails rejects and leaves the kept ones; a write that fails answers false. */
export const warningService = {
  get warningList() {
    return warningList
  },
  get warningResultList() {
    return warningResultList
  },

  async getWarning() {
    warningList = (await records.get()).flatMap((record) => {
      const body = decodeBody<WarningRecord>(record)
      return typeof body?.end_time === 'string' ? toWarning(String(record.id), body) : []
    })
    return warningList
  },

  /** Answers the new alert's id. */
  addWarning: (body: WarningRecord) =>
    tryWrite(async () => {
      const id = await records.add({ name: NAME, value: encodeBody(body) })
      warningList = [...warningList, toWarning(id, body)]
      return id
    }),

  /** Answers the alert's id. */
  updateWarning: (warning: Warning) =>
    tryWrite(async () => {
      await records.update(warning.id, { name: NAME, value: encodeBody(warning) })
      warningList = warningList.map((kept) => (kept.id === warning.id ? warning : kept))
      return warning.id
    }),

  deleteWarning: (id: string) =>
    tryWrite(async () => {
      await records.delete(id)
      warningList = warningList.filter((kept) => kept.id !== id)
      return true
    }),

  getCurrCodeInWarning: (security: Security) =>
    warningList.find(
      (kept) => kept.status === WarningStatus.Monitoring && isEqualStock(kept, security),
    ),

  /** The alerts that have struck. Where there are none, the earlier ones stay kept. */
  async getWarningResult() {
    const { data } = await zuf.api.fin.quote.getWarningResult()
    const struck = (data as { qsp_alert?: WarningResultItem[] } | undefined)?.qsp_alert
    if (!struck?.length) return []
    warningResultList = struck.map((item) => ({ ...item, finance_mic: item.hq_type_code }))
    zuf.channel.publish('warning_result_update', undefined)
    return warningResultList
  },

  /** Whether an alert of the security has struck and is still unread. */
  getCurrCodeReadFlag: (security: Security) =>
    warningResultList.some((item) => item.read_flag === 0 && isEqualStock(item, security)),

  /** `pos_grp`: the results' positions, joined by ",". */
  readCurrResult: (positions: { pos_grp: string }) =>
    zuf.api.fin.quote.readWarningResult(positions),
}

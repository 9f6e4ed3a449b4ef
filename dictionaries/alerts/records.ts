import {
  type TriggeredAlert,
  type Warning,
  type WarningRecord,
  WarningStatus,
} from '@/contract/alerts'
import type { StockCodeKey } from '@/contract/security'
import { NO_TEXT } from '../format/fields'
import { handleFloatingNumber } from '../format/numbers'
import { formatProdCode, formatProdName } from '../identity/display'
import { isFigure } from '../market/values'
import { formatNumberTime, formatTime } from '../time/dates'
import {
  conditionOfRecord,
  conditionOfResult,
  type WarningCondition,
  warningNotifyTypes,
} from './conditions'

/** How an alert is raised, and until when. */
export interface AlertTerms {
  notices: readonly number[]
  end_time: string
}

const termFields = ({ notices, end_time }: AlertTerms) => ({
  warning_type: [...notices],
  warning_type_text: warningNotifyTypes
    .filter(({ value }) => notices.includes(value))
    .map(({ name }) => name)
    .join('+'),
  end_time,
})

function thresholdFields({ input, scale }: WarningCondition, text: string) {
  const threshold = input === 'none' ? 0 : Number(text)
  // Number fields also take "1e9".
  const isAsTyped = input === 'number' && scale > 0 && !/e/i.test(text)
  return {
    alert_target_value: handleFloatingNumber(threshold * scale),
    warning_value: isAsTyped ? text : threshold * Math.sign(scale),
  }
}

export const buildRecord = (
  { finance_mic, prod_code, prod_name }: StockCodeKey,
  condition: WarningCondition,
  threshold: string,
  terms: AlertTerms,
): WarningRecord => ({
  finance_mic,
  hq_type_code: finance_mic,
  prod_code,
  prod_name,
  ...termFields(terms),
  status: WarningStatus.Monitoring,
  alert_expression: condition.alert_expression,
  alert_field_type: condition.type,
  stock_key: `${prod_code} ${prod_name}`,
  warning_detail: condition.label,
  ...thresholdFields(condition, threshold),
  warning_unit: condition.suffix,
})

/** The condition of an alert whose threshold is typed: no other can be changed afterwards. */
export function typedConditionOf(record: WarningRecord) {
  const condition = conditionOfRecord(record)
  return condition?.input === 'number' ? condition : undefined
}

export function reviseRecord(warning: Warning, threshold: string, terms: AlertTerms) {
  const { warning_content: _, ...kept } = warning
  const condition = typedConditionOf(warning)
  return { ...kept, ...termFields(terms), ...(condition && thresholdFields(condition, threshold)) }
}

/** As the user gave it: the size of a fall is positive. */
export function thresholdOf(record: WarningRecord) {
  const { input, scale = 1 } = conditionOfRecord(record) ?? {}
  if (input === 'none') return ''
  return String(scale < 0 ? -Number(record.warning_value) : record.warning_value)
}

/** Code and name of an alert's security, as the screens write them. */
export function varietyOf({ prod_code, finance_mic, prod_name }: StockCodeKey) {
  // An alert holds the market in place of the type, which only international currencies need here.
  const hq_type_code = finance_mic.startsWith('RDNQ') ? 'FSQ' : ''
  const security = { prod_code, finance_mic, prod_name, hq_type_code }
  return `${formatProdCode(security)} ${formatProdName(security)}`
}

export const recordText = (record: WarningRecord) =>
  record.warning_detail + thresholdOf(record) + record.warning_unit

/** The `alert_value` of a result, from the `alert_target_value` of its alert. */
export const reportedValue = ({ scale, isPercentage }: WarningCondition, target: number) =>
  handleFloatingNumber(target / scale / (isPercentage ? 100 : 1))

/** Currencies and funds have more than two decimals, and an alert on them strikes at the last one. */
const figures = new Intl.NumberFormat('en', {
  useGrouping: false,
  minimumFractionDigits: 2,
  maximumFractionDigits: 6,
})

function formatWarningValue({ input, isPercentage }: WarningCondition, value: number) {
  if (input === 'none') return ''
  return input === 'days' ? String(value) : figures.format(value * (isPercentage ? 100 : 1))
}

export function resultText(result: TriggeredAlert) {
  const condition = conditionOfResult(result)
  if (!condition) return ''
  return condition.label + formatWarningValue(condition, result.alert_value) + condition.suffix
}

/**
 * Names a strike. Its `start_pos` is but its present place among the results, which later ones may move. An alert that
 * was changed may strike again with the same quote.
 */
export const strikeOf = ({ underlying, date, data_timestamp, alert_value }: TriggeredAlert) =>
  [underlying, date, data_timestamp, alert_value].join()

/** With as many decimals as the security's prices have, once they are known, and at least two. */
export function resultPrice({ last_px }: TriggeredAlert, decimals?: number) {
  if (!isFigure(last_px)) return NO_TEXT
  return decimals === undefined ? figures.format(last_px) : last_px.toFixed(Math.max(2, decimals))
}

/** "2026-12-25 09:30:05" */
export const resultTime = ({ date, data_timestamp }: TriggeredAlert) =>
  `${formatNumberTime(date, 'yyyy-MM-dd')} ${formatTime(data_timestamp).replace(/(..)(..)(..).*/, '$1:$2:$3')}`

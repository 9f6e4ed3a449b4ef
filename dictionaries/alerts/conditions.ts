/*
 * Defines the conditions an alert can have and finds them again from stored records and triggered
 * results. Compact rows name a shared threshold kind, which settles how the input is given and
 * scaled; they are expanded once, at load, into `warningConditionTable`. Both lookups search that
 * table by measure and expression, since neither goes by a condition's id. A record is matched by
 * the expression that was sent, a result by those that may come back.
 */
import type { TriggeredAlert, WarningRecord } from '@/contract/alerts'

/** How the quote servers compare. */
export const Expression = { Rise: 1, Touch: 2, Fall: 3 } as const
/**
 * Shares its name with the constant and is the union 1 | 2 | 3.
 */
type Expression = (typeof Expression)[keyof typeof Expression]

/** How a threshold is given, and how it travels. */
interface Threshold {
  /** Typed, chosen among `warningDayChoices`, or none at all. */
  input: 'number' | 'days' | 'none'
  /** Makes `alert_target_value` of the threshold; negative for the size of a fall. */
  scale: number
  /** Results report the threshold as a fraction. */
  isPercentage?: boolean
}

export interface WarningCondition extends Threshold {
  /**
   * The category lists refer to conditions by this number, so changing it changes what securities
   * are offered.
   */
  id: number
  value: string
  label: string
  suffix: string
  /** The measure, which the rising and the falling form share. */
  type: number
  /**
   * The expression a record is sent with; results may carry another, see `resultValue`.
   */
  alert_expression: Expression
  /** The expressions under which its results come back. */
  resultValue: readonly number[]
}

/**
 * Four decimals survive as an integer: 12.50 travels as 125,000.
 */
const figure: Threshold = { input: 'number', scale: 10_000 }
/**
 * 5 travels as 500, yet a result reports 7 % as 0.07.
 */
const percent: Threshold = { input: 'number', scale: 100, isPercentage: true }
/**
 * A fall of 3 % is typed as 3 and travels as -300. The spread keeps `isPercentage`.
 */
const percentLost: Threshold = { ...percent, scale: -100 }
/**
 * Scaled like a percentage but without the flag, so results are not read as fractions.
 */
const points: Threshold = { input: 'number', scale: 100 }
const pointsLost: Threshold = { ...points, scale: -100 }
/**
 * 20 days travel as 200,000.
 */
const days: Threshold = { input: 'days', scale: 10_000 }
const none: Threshold = { input: 'none', scale: 10_000 }

const { Rise, Touch, Fall } = Expression
/**
 * Keyed by the expression expected in the answer. The codes 0 and 4 occur only in results, never
 * in what is sent.
 */
const results = { [Rise]: [0, 1], [Touch]: [2], [Fall]: [3, 4] }

/**
 * `answered` is given only where results come back under another expression than the one sent.
 */
type Row = [
  id: number,
  value: string,
  label: string,
  suffix: string,
  threshold: Threshold,
  type: number,
  sent: Expression,
  answered?: Expression,
]

/**
 * Each pair of measure and sent expression must stay unique, as must each measure with its
 * answering expressions: the lookups return the first match, so a duplicate would never be found.
 */
const rows: Row[] = [
  [1, 'px_up', '价格上涨到', '元', figure, 4, Rise],
  [3, 'px_down', '价格下跌到', '元', figure, 4, Fall],
  [5, 'px_up_rate_day', '日涨幅超', '%', percent, 2, Rise],
  [7, 'px_down_rate_day', '日跌幅超', '%', percentLost, 2, Fall],
  [2, 'px_up_rate_5', '5分钟涨幅超', '%', percent, 5, Rise],
  [4, 'px_down_rate_5', '5分钟跌幅超', '%', percentLost, 5, Fall],
  [6, 'turnover_ratio', '当日换手率≥', '%', percent, 3, Rise],
  [8, 'vol_ratio', '当日量比≥', ' ', percent, 6, Rise],
  [9, 'amplitude', '日振幅≥', '%', percent, 7, Rise],
  [10, 'price_up_average', '价格突破', '日均线', days, 11, Rise],
  [11, 'price_down_average', '价格跌破', '日均线', days, 11, Fall],
  [12, 'price_new_up', '价格创', '日新高', days, 12, Rise],
  [13, 'price_new_down', '价格创', '日新低', days, 13, Fall],
  [14, 'market_value_up', '总市值涨至', '亿', figure, 8, Rise],
  [15, 'market_value_down', '总市值跌至', '亿', figure, 8, Fall],
  [16, 'ttm_pe_rate_up', 'TTM市盈率涨至', '', figure, 9, Rise],
  [17, 'ttm_pe_rate_down', 'TTM市盈率跌至', '', figure, 9, Fall],
  [18, 'dyn_pb_rate_up', '市净率涨至', '', figure, 10, Rise],
  [19, 'dyn_pb_rate_down', '市净率跌至', '', figure, 10, Fall],
  [21, 'current_amount_up', '现手≥', '手', figure, 14, Rise],
  [22, 'business_amount_up', '成交量≥', '手', figure, 15, Rise],
  [23, 'amount_up', '持仓量上涨到', '手', figure, 16, Rise],
  [24, 'amount_down', '持仓量下跌到', '手', figure, 16, Fall],
  [25, 'up_px', '触达涨停价', '', none, 17, Touch],
  [26, 'down_px', '触达跌停价', '', none, 18, Touch],
  [27, 'YTM_up', '到期收益率上涨到', '%', percent, 19, Rise],
  [28, 'YTM_up_down', '到期收益率下跌到', '%', percent, 19, Fall],
  [29, 'rise_count_up', '当日上涨≥', 'BP', points, 20, Rise],
  [30, 'rise_count_down', '当日下跌≥', 'BP', pointsLost, 20, Fall],
  // These two come back under the other expression than they are sent with: the servers rely on it.
  [31, 'transaction_price_up', '成交价与中证估值偏离达', 'BP', figure, 22, Fall, Rise],
  [32, 'transaction_price_down', '成交价与中债估值偏离达', 'BP', figure, 21, Rise, Fall],
  [33, 'buy_price_up', '买入价高于', '元', figure, 23, Rise],
  [34, 'buy_price_down', '卖出价低于', '元', figure, 24, Fall],
  [35, 'buy_price_appraisement_up', '买入价超过中债估值', 'BP', figure, 25, Rise],
  [36, 'buy_price_appraisement_down', '卖出价低于中债估值', 'BP', figure, 26, Fall],
  [37, 'today_up', '创日内新高', '', none, 27, Rise],
  [38, 'today_down', '创日内新低', '', none, 28, Fall],
]

/**
 * Without `answered`, the sent expression decides: px_up gets [0, 1]. Row 31 is sent as 3 but
 * answered as 1, so it gets [0, 1] too.
 */
export const warningConditionTable: readonly WarningCondition[] = rows.map(
  ([id, value, label, suffix, threshold, type, sent, answered = sent]) => ({
    id,
    value,
    label,
    suffix,
    type,
    alert_expression: sent,
    resultValue: results[answered],
    ...threshold,
  }),
)

export const warningDayChoices = [5, 10, 20, 30, 60, 120] as const

export const Notify = { PopUp: 1, Sound: 2 } as const

/**
 * The values are those that a record's `warning_type` lists.
 */
export const warningNotifyTypes: readonly { value: number; name: string }[] = [
  { value: Notify.PopUp, name: '弹窗' },
  { value: Notify.Sound, name: '警报' },
]

/**
 * The measure alone is not enough: px_up and px_down share 4 and differ only in the expression.
 * Gives undefined when no row fits.
 */
export const conditionOfRecord = (record: WarningRecord) =>
  warningConditionTable.find(
    ({ type, alert_expression }) =>
      type === record.alert_field_type && alert_expression === record.alert_expression,
  )

/**
 * `field_name` holds the measure as text, hence the conversion. "4" with 0 or 1 finds px_up, with
 * 3 or 4 px_down; a pair outside the table gives undefined.
 */
export const conditionOfResult = (result: TriggeredAlert) =>
  warningConditionTable.find(
    ({ type, resultValue }) =>
      type === Number(result.field_name) && resultValue.includes(result.alert_expression),
  )

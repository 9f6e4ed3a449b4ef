import { NO_VALUE } from '@/contract/security'
import { list, text } from '../../http/call'
import { unitOf } from '../../market/closes'
import { timestampOf } from '../../market/moments'
import type { RecordStore } from '../../records/store'
import { fieldReader, type Reading } from '../fields'
import type { Answer } from '../routes'
import { readingOf, type QuoteSource } from '../source'
import { readRecords } from './userRecords'

/** The family of the user records that hold alerts. */
const alertFamily = '280304'

/** A price alert as its user has saved it. */
interface AlertRecord {
  prod_code: string
  finance_mic: string
  /** "YYYY-MM-DD", the last day on which it is watched. */
  end_time: string
  alert_field_type: number
  alert_expression: number
  /** The threshold, scaled. */
  alert_target_value: number
}

export interface TriggeredAlert {
  prod_code: string
  prod_name: string
  hq_type_code: string
  field_name: string
  alert_expression: number
  alert_value: number
  last_px: number
  date: number
  data_timestamp: number
  read_flag: 0 | 1
  start_pos: number
  /** The id of the record. */
  underlying: string
}

type Measure = (reading: Reading, threshold: number) => { value: number; against: number }

/** A field of the quote beside the threshold, whose scale it shares after a division. */
const field =
  (name: string, scale: number, unit = 1): Measure =>
  (reading, threshold) => {
    const value = fieldReader(name)(reading)
    return {
      value: value === NO_VALUE ? Number.NaN : Number(value) / unit,
      against: threshold / scale,
    }
  }

const closes = ({ quote, source }: Reading, days: number) =>
  Array.from({ length: days }, (_, back) =>
    source.market.closes.closeOf(quote.security, quote.moment.dayIndex - 1 - back),
  )

/** The last price beside something made of the closes of so many days. */
const againstCloses =
  (join: (closes: number[]) => number): Measure =>
  (reading, threshold) => ({
    value: reading.quote.last,
    against: join(closes(reading, Math.max(1, threshold / 10_000))),
  })

const againstQuote =
  (read: (reading: Reading) => number): Measure =>
  (reading) => ({ value: reading.quote.last, against: read(reading) })

const limit = (name: string) =>
  againstQuote((reading) => Number(fieldReader(name)(reading)) * unitOf(reading.quote.security))

/** By the number of the measure. */
const measures: Record<number, Measure> = {
  2: field('px_change_rate', 100),
  3: field('turnover_ratio', 100),
  4: field('last_px', 10_000),
  5: field('min5_chgpct', 100),
  6: field('vol_ratio', 100),
  7: field('amplitude', 100),
  8: field('market_value', 10_000, 1e8),
  9: field('ttm_pe_rate', 10_000),
  10: field('dyn_pb_rate', 10_000),
  11: againstCloses((days) => days.reduce((sum, close) => sum + close, 0) / days.length),
  12: againstCloses((days) => Math.max(...days)),
  13: againstCloses((days) => Math.min(...days)),
  14: (reading, threshold) => ({
    value: Number(fieldReader('current_amount')(reading)) / reading.quote.security.kind.lot,
    against: threshold / 10_000,
  }),
  15: (reading, threshold) => ({
    value: reading.quote.volume / reading.quote.security.kind.lot,
    against: threshold / 10_000,
  }),
  16: field('amount', 10_000),
  17: limit('up_px'),
  18: limit('down_px'),
  19: field('last_px_ytm', 100),
  23: field('bid_price1', 10_000),
  24: field('offer_price1', 10_000),
  27: againstQuote(({ quote }) => quote.high),
  28: againstQuote(({ quote }) => quote.low),
}

const RISE = 1
const TOUCH = 2

const isMet = (expression: number, value: number, against: number) =>
  expression === TOUCH
    ? value === against
    : expression === RISE
      ? value >= against
      : value <= against

export type Alerts = ReturnType<typeof createAlerts>

/** Watches the alerts of the users that listen. Each one strikes once a day, until it is changed. */
export function createAlerts(source: QuoteSource, store: RecordStore) {
  const triggered = new Map<string, TriggeredAlert[]>()
  const struck = new Set<string>()

  function check(userId: string, alert: AlertRecord & { id: string }): TriggeredAlert | undefined {
    const key = `${alert.prod_code}.${alert.finance_mic}`
    const security = source.market.universe.find(key)
    const measure = measures[alert.alert_field_type]
    if (!security || !measure) return undefined
    const reading = readingOf(source, { key, security })
    const { quote } = reading
    const { date } = quote.moment
    const mark = [alert.id, alert.alert_field_type, alert.alert_target_value, date].join()
    const isOver = Number(alert.end_time.replaceAll('-', '')) < date
    if (!quote.hasPrice || isOver || struck.has(mark)) return undefined
    const { value, against } = measure(reading, alert.alert_target_value)
    if (!isMet(alert.alert_expression, value, against)) return undefined
    struck.add(mark)
    const all = triggered.get(userId) ?? []
    const result: TriggeredAlert = {
      prod_code: alert.prod_code,
      prod_name: security.name,
      hq_type_code: alert.finance_mic,
      field_name: String(alert.alert_field_type),
      alert_expression: alert.alert_expression,
      alert_value: alert.alert_target_value,
      last_px: quote.last / unitOf(security),
      date,
      data_timestamp: timestampOf(quote.time),
      read_flag: 0,
      start_pos: all.length + 1,
      underlying: alert.id,
    }
    triggered.set(userId, [...all, result])
    return result
  }

  const resultsOf = (userId: string) => triggered.get(userId) ?? []

  return {
    /** The alerts of a user that strike now. */
    strike: (userId: string): TriggeredAlert[] =>
      source.market.clock.hold(() =>
        readRecords<AlertRecord>(store, userId, alertFamily).flatMap(
          (alert) => check(userId, alert) ?? [],
        ),
      ),

    answers: {
      '/quote/qsp/qsp_alert_query': (_source, params) => ({
        data: { qsp_alert: resultsOf(text(params, 'auth_id')) },
      }),
      '/quote/qsp/qsp_alert_read': (_source, params) => {
        const read = new Set(list(params, 'pos_grp').map(Number))
        for (const result of resultsOf(text(params, 'auth_id'))) {
          if (read.has(result.start_pos)) result.read_flag = 1
        }
        return { data: {} }
      },
    } satisfies Record<string, Answer>,
  }
}

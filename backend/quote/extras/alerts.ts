import type { TriggeredAlert, WarningRecord } from '@/contract/alerts'
import { conditionOfRecord, Expression } from '@/dictionaries/alerts/conditions'
import { reportedValue } from '@/dictionaries/alerts/records'
import { keyOf } from '@/dictionaries/identity/securities'
import { list, text } from '../../http/call'
import { shownPrice } from '../../market'
import { isSettling } from '../../market/quote'
import { dateAt } from '../../market/time/clock'
import { timestampOf } from '../../market/time/moments'
import type { RecordStore } from '../../records/store'
import type { Answer } from '../routes'
import { readingOf, type QuoteSource } from '../source'
import { measures, ofPrice } from './alertMeasures'
import { openResults } from './alertResults'
import { createMissedPrices } from './missedPrices'
import { readRecords } from './userRecords'

/** The family of the user records that hold alerts. */
export const alertFamily = '280304'

/** An interbank bond is judged by its deals, under whichever of its records the alert was set. */
const judgedKey = (alert: WarningRecord) => keyOf(alert).replace(/\.Q\.BONDCFES$/, '.T.BONDCFES')

export type Alerts = ReturnType<typeof createAlerts>

/** Watches the alerts of the users that listen. Each one strikes once a day, until it is changed. */
export function createAlerts(source: QuoteSource, store: RecordStore) {
  const { clock } = source.market
  const results = new Map<string, ReturnType<typeof openResults>>()
  const missed = createMissedPrices()

  function resultsOf(userId: string) {
    if (!results.has(userId)) results.set(userId, openResults(store, userId, clock.now()))
    return results.get(userId)!
  }

  function check(userId: string, alert: WarningRecord & { id: string }) {
    const key = judgedKey(alert)
    const security = source.market.universe.find(key)
    const condition = conditionOfRecord(alert)
    if (!security || !condition) return undefined
    const present = readingOf(source, { key, security })
    // An auction's price is nobody's yet, and an older day's was told on that day.
    const isOld = present.quote.moment.date < source.market.moment(security).date
    if (isOld || isSettling(present.quote)) return undefined
    const { type, scale, alert_expression: sent, resultValue } = condition
    const target = alert.alert_target_value
    const mark = [alert.id, type, target, present.quote.moment.date].join()
    // An evening already belongs to the next trading day, on which an alert may strike anew.
    const today = dateAt(present.quote.time)
    const isOver = !(Number(String(alert.end_time).replaceAll('-', '')) >= today)
    if (isOver || resultsOf(userId).has(mark)) return undefined
    const readings = ofPrice.has(type) ? [...missed(alert.id, mark, present), present] : [present]
    const met = readings.find((reading) =>
      measures[type]?.(reading, target / Math.abs(scale), sent === Expression.Rise),
    )
    if (!met) return undefined
    return resultsOf(userId).add(mark, clock.now(), {
      prod_code: alert.prod_code,
      prod_name: security.name,
      hq_type_code: alert.finance_mic,
      field_name: String(type),
      alert_expression: Object.values(Expression).find((each) => resultValue.includes(each))!,
      alert_value: reportedValue(condition, target),
      last_px: shownPrice(met.quote),
      date: dateAt(met.quote.time),
      data_timestamp: timestampOf(met.quote.time),
      underlying: alert.id,
    })
  }

  return {
    /** The alerts of a user that strike now. Those of other securities wait: their push would reach nobody. */
    strike(userId: string, keys: readonly string[]): TriggeredAlert[] {
      const subscribed = new Set(keys)
      return clock.hold(() =>
        readRecords<WarningRecord>(store, userId, alertFamily)
          .filter((alert) => subscribed.has(keyOf(alert)))
          .flatMap((alert) => check(userId, alert) ?? []),
      )
    },

    answers: {
      '/quote/qsp/qsp_alert_query': (_source, params) => ({
        data: { qsp_alert: resultsOf(text(params, 'auth_id')).list() },
      }),
      '/quote/qsp/qsp_alert_read': (_source, params) => {
        resultsOf(text(params, 'auth_id')).read(list(params, 'pos_grp').map(Number))
        return { data: {} }
      },
    } satisfies Record<string, Answer>,
  }
}

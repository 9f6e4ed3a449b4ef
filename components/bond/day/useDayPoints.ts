/*
 * Turns a bond, a chart description and the stored measure into points along the axis of a trading
 * day. Opening the tape first settles the day's hours and the axis, then hands over the source of
 * rows; points appear once both the axis and the tape's history are there.
 */
import { computed, shallowRef } from 'vue'
import { tradingDayOf } from '@/components/quotes/detail/tape/dayClock'
import { WHOLE_DAY } from '@/components/quotes/detail/tape/history'
import { useTape } from '@/components/quotes/detail/tape/useTape'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { isExchangeBond } from '@/dictionaries/market/recordTests'
import { bondRecordOf } from '../codes'
import { useMeasure } from '../useMeasure'
import { clockAxis, type DayAxis, minuteAxis } from './dayAxis'
import { type DayRow, pointsOf } from './dayPoints'
import type { DayChartDescription } from './descriptions'

/** The points of a bond's day in the user's measure. Nothing is asked for before that is known. */
export function useDayPoints(bond: () => StockCodeKey, description: DayChartDescription) {
  const measure = useMeasure(description.storageKey)
  const record = computed(() => bondRecordOf(bond(), description.record))
  const axis = shallowRef<DayAxis>()

  const tape = useTape<DayRow>({
    // The key stays empty until the stored measure has been read and the bond has a code.
    key: () => (measure.isRead.value && bond().prod_code ? keyOf(record.value) : ''),
    inputs: () => [measure.value],
    pageSize: WHOLE_DAY,
    logName: () => `银行间债券最新行情-${description.name}`,
    async open() {
      const security = record.value
      // Quotes have no hours of their own.
      const day = await tradingDayOf(bondRecordOf(security, 'deals'))
      // The bond may have changed during the wait; a late answer must not put the former bond's
      // hours under the new one's points.
      if (security === record.value)
        axis.value = (isExchangeBond(security) ? minuteAxis : clockAxis)(day)
      return description.rows(security, measure.value)
    },
  })

  // A failure outranks history that has already arrived.
  const state = computed(() => {
    if (tape.failure.value) return tape.failure.value
    return tape.hasHistory.value ? 'shown' : 'loading'
  })
  // Without their history the live points would pass for the day.
  const points = computed(() =>
    axis.value && tape.hasHistory.value ? pointsOf(tape.rows.value, axis.value) : [],
  )

  return { measure, record, axis, points, state, quote: tape.quote }
}

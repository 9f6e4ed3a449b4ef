/*
 * Keeps the days of a security's lines in one list and passes them to the chart engine. The feed
 * delivers the newest page, then quotes, which `merge` puts into the last bar or behind it.
 * `loadOlder` puts earlier pages in front. All three work on the same `days`, ordered oldest
 * first, which `clear` drops when the chart is blanked.
 */
import { watch } from 'vue'
import { logFailure } from '@/app_shell/utils/logFailure'
import type { KLineDataPacket } from '@/chart_engine'
import { keepTrying } from '@/components/common/load/keepTrying'
import type { SnapshotRecord } from '@/contract/security'
import { getBarRows } from '@/market_data/history/bars'
import type { EngineChart } from '../frame/useEngineChart'
import { useChartFeed } from '../frame/useChartFeed'
import { enginePeriodOf } from '../hub/periods'
import { sourcesOf } from './lines'
import { joinDays, mergeQuote, rowOf, type SeriesDay } from './seriesDays'
import type { SeriesSubject } from './useSeriesSubject'

const FORWARD_ADJUSTED = 1

/** The closes of every line of a security: loaded, grown by its quotes, and more of them as the user goes back. */
export function useSeriesDays(
  subject: SeriesSubject,
  period: () => number,
  chart: EngineChart<'外汇期权走势图'>,
) {
  let days: SeriesDay[] | undefined
  // Used where the subject gives no precision; as `packet` chooses with `||`, a 0 also passes on
  // to the next choice, and finally to 2.
  let quoteDecimals: number | undefined

  /** The newest page, or the one that ends with a date. */
  async function request(date?: number) {
    const { key: symbol, lines } = subject
    const asked = { symbol, period: period(), mode: FORWARD_ADJUSTED, date }
    const bars = lines.map(({ businessType }) =>
      getBarRows({ ...asked, business_type: businessType }),
    )
    // One failed line fails the whole page, so a day never lacks a close merely because its
    // request failed.
    return joinDays(await Promise.all(bars))
  }

  const packet = (part: readonly SeriesDay[]): KLineDataPacket => ({
    data: part.map(rowOf),
    fields: ['min_time', ...subject.lines.map(({ id }) => id), 'preclose_px'],
    symbol: subject.key,
    symbolTypeCode: subject.stockCodeKey.hq_type_code,
    stockCodeKey: subject.stockCodeKey,
    px_precision: subject.precision || quoteDecimals || 2,
    fxLineOptions: subject.lines,
  })

  const display = chart.fillWith(
    () => days,
    (engine, shown) => {
      engine.ChangePeriod(enginePeriodOf(period()))
      engine.SetData(packet(shown))
    },
  )

  function merge(quotes: SnapshotRecord[]) {
    if (!days) return
    for (const quote of quotes) {
      const before = days.length
      if (!mergeQuote(days, quote, subject.lines, period())) continue
      // The second argument tells whether the last bar was replaced (same length) or a new one was
      // added. A list that was empty has no bar to update and is drawn whole.
      if (before) chart.engine?.UpdateLastData(packet(days.slice(-1)), days.length === before)
      else display()
    }
  }

  /** Asks for the page before the oldest day, as often as it takes. */
  async function loadOlder() {
    const oldest = days?.[0]
    if (!oldest) return
    const page = await keepTrying(
      () => request(oldest.date),
      chart.filling,
      (error) => logFailure('Older days are asked for again', error, 'warn'),
    )
    if (!page) return
    // The page may contain the oldest day again; keeping it would double that bar. If nothing
    // earlier remains, the engine is told that all data has arrived.
    const older = page.filter(({ date }) => date < oldest.date)
    days!.unshift(...older)
    chart.engine?.AppendData({ ...packet(older), hasGotAllData: !older.length })
  }

  function clear() {
    days = undefined
    chart.blank()
  }

  const { state } = useChartFeed<SeriesDay[]>({
    props: subject,
    codes: () => subject.key,
    // A change of period or of a line's source loads anew; names, colours and marks do not.
    inputs: () => [period(), ...sourcesOf(subject.lines)],
    request: () => request(),
    show(history, first) {
      const [oldest] = history
      // Years that the user went back to stay.
      const older = days?.filter(({ date }) => oldest && date < oldest.date) ?? []
      // An empty history has no oldest day to compare with, so nothing earlier is kept either.
      days = [...older, ...history]
      quoteDecimals = first.tick_size
      display()
    },
    merge,
    clear,
  })
  watch(() => subject.precision, display)
  chart.follow(
    () => subject.lines,
    (engine, lines) => engine.ChangeFxLineChartOptions(lines),
  )

  return { state, loadOlder }
}

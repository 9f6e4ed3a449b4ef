/*
 * Loads today's ticks of a security's lines, joins them with the first quote and then appends a
 * row for each later quote that has a price. Rows, sessions and that first quote stay together in
 * `shown`, which both drawing and merging use. Until the feed has called `show`, quotes are
 * ignored, since there is no row or session to place them by.
 */
import { watch } from 'vue'
import { BuildMinuteCoordinate } from '@/chart_engine'
import type { SnapshotRecord } from '@/contract/security'
import { tradingDay, type TradeSection } from '@/dictionaries/time/sessions'
import { sectionsOf } from '../../detail/security'
import type { EngineChart } from '../frame/useEngineChart'
import { useChartFeed } from '../frame/useChartFeed'
import { loadRows, openDay, type TickDay, type TickRow } from '../fx/tickRows'
import { sourcesOf } from './lines'
import { completeLast, nextRow, pricesOf, referenceClose } from './seriesTicks'
import type { SeriesSubject } from './useSeriesSubject'

interface History {
  rows: TickRow[]
  sections: readonly TradeSection[]
}

/** Today's ticks of every line of a security, and behind them its quotes. */
export function useSeriesTicks(subject: SeriesSubject, chart: EngineChart<'多线Tick图'>) {
  let shown: (History & TickDay & { first: SnapshotRecord }) | undefined

  /** A line that is missing would look like one without ticks: they all come, or the load has failed. */
  async function request(): Promise<History> {
    const { key, stockCodeKey, lines } = subject
    const sources = lines.map(({ id, businessType }) => ({ id, key, businessType }))
    const [{ rows }, sections] = await Promise.all([
      loadRows(sources, { needsAll: true }),
      sectionsOf(stockCodeKey),
    ])
    return { rows, sections }
  }

  const display = chart.fillWith(
    () => shown,
    (engine, { rows, sections, first }) => {
      const { key, stockCodeKey, precision, lines } = subject
      // The reference is worked out at each drawing and not stored in the rows, because hiding the
      // first line moves it to the next one shown.
      const yclose = referenceClose(first, lines)
      const packet = {
        symbol: key,
        stockCodeKey,
        name: stockCodeKey.prod_name,
        px_precision: precision ?? first.tick_size ?? 2,
        yclose,
        MultiTickDataOptions: lines,
        data: rows.map((row) => ({ ...row, yclose })),
      }
      engine.SetData(packet, sections, BuildMinuteCoordinate(sections))
    },
  )

  function merge(quotes: SnapshotRecord[]) {
    if (!shown) return
    const { rows, sections, first } = shown
    const day = tradingDay(sections)
    const before = rows.length
    for (const quote of quotes) {
      // The last row is read anew for each quote, so two quotes of the same second within one
      // batch yield one row, that of the earlier.
      const row = nextRow(rows.at(-1), quote, subject.lines, day)
      if (row) rows.push(row)
    }
    // Taken from the first quote, as in `display`, so added rows have the same reference as those
    // already drawn.
    const yclose = referenceClose(first, subject.lines)
    const added = rows.slice(before).map((row) => ({ ...row, yclose }))
    if (added.length) chart.engine?.UpdateLastData(added)
  }

  function clear() {
    shown = undefined
    chart.blank()
  }

  const { state } = useChartFeed<History>({
    props: subject,
    codes: () => subject.key,
    inputs: () => sourcesOf(subject.lines),
    ofToday: true,
    request,
    show(history, first) {
      // `ids` names the lines that have a price in the first quote.
      const day = openDay(history.rows, shown, {
        security: subject.stockCodeKey,
        sections: history.sections,
        first,
        ids: Object.keys(pricesOf(first, subject.lines)),
      })
      // Must come before drawing: it fills sides missing from the last row when the first quote is
      // of the same second.
      completeLast(day.rows, first, subject.lines)
      // `day` is spread after `history`, so its rows replace the loaded ones.
      shown = { ...history, ...day, first }
      display()
      return day.gapEnd ? 'behind' : undefined
    },
    merge,
    clear,
  })
  // The first line that is shown also gives the reference, and with it the colours of all values.
  watch(() => JSON.stringify([subject.lines, subject.precision]), display)

  // `rows` is a function, so callers get the current list even after a reload has replaced it.
  return { state, rows: () => shown?.rows ?? [] }
}

/*
 * Keeps the rows of a currency's last days or of a chosen range, and draws them. A load waits for
 * a first quote, takes finished days from a cache and asks for the present day anew. `show` joins
 * that with what quotes told before, and `merge` then puts further quotes into the same rows. All
 * lines stay loaded, so hidden ones are filtered out only on the way to the chart or the caller.
 */
import { onScopeDispose, watch } from 'vue'
import { BuildMinuteCoordinate } from '@/chart_engine'
import { useTopic } from '@/components/common/useTopic'
import type { SnapshotRecord } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { TodayRangeNumber } from '@/dictionaries/time/ranges'
import { presentDay } from '@/market_data/caches/presentDay'
import { priceDecimals, sectionsOf } from '../../../detail/security'
import type { EngineChart } from '../../frame/useEngineChart'
import type { RangeLoad } from '../../range/rangeFetch'
import { useChartRange } from '../../range/useChartRange'
import type { HistoryTickChartProps } from '../props'
import { openDay, type TickDay, type TickRow } from '../tickRows'
import { DayCache } from './dayCache'
import { putRow } from './putRow'
import type { OpenDay, TickSubject } from './sources'

/**
 * Counts the present day too: five days are today and four earlier ones.
 */
const FIRST_DAYS = 5

/**
 * For a range `past` stays undefined, which turns off the search for a hole before the first
 * quote.
 */
interface History extends OpenDay {
  rows: TickRow[]
  /** The number of rows before the present day, where that is the last one; a range may end anywhere. */
  past?: number
  /** The quote before which the present day lacks rows, as in `TickDay`. */
  gapEnd?: string
  /** The number of days, where there are fewer than were asked for. */
  mostDays?: number
}

/** The prices of a currency over its last days, or over a range. Days that are over are asked for once. */
export function useHistoryTicks(
  props: HistoryTickChartProps,
  chart: EngineChart<'外汇历史Tick图' | '国际外汇历史Tick图'>,
) {
  const { source } = props
  const subject = (): TickSubject => ({ security: props.stockCodeKey, lines: props.dataOptions })
  const shownLines = () => props.dataOptions.filter(({ isShow }) => isShow)

  // The days asked for, the present one included; `show` lowers it to what there is.
  let showDays = FIRST_DAYS
  let held: { key: string; cacheData: DayCache<TickRow> } | undefined
  let history: History | undefined
  let decimals = 0
  // The reference that the chart was last filled with; `merge` compares it with the current one.
  let yclose: number | undefined
  const quotes = new Map<string, SnapshotRecord>()

  // Finished days are kept for one security at a time: another key drops them all.
  function cacheOf(asked: TickSubject) {
    const key = keyOf(asked.security)
    if (held?.key !== key)
      held = { key, cacheData: new DayCache((date) => source.askDay(asked, date, false)) }
    return held.cacheData
  }

  async function load(range: RangeLoad | undefined, today: number): Promise<History> {
    const asked = subject()
    const cache = cacheOf(asked)
    // The present day still grows, so it goes past the cache; a date after it gives no rows and no
    // request.
    const askDay = async (date: number) =>
      date < today ? cache.day(date) : date === today ? source.askDay(asked, date, true) : []
    const sections = await sectionsOf(asked.security)
    if (range) return { date: today, sections, rows: await source.askRange(asked, range, askDay) }
    const wanted = showDays
    const days = await cache.before(today, wanted - 1)
    const past = days.flat()
    // With 5 wanted and 2 earlier days found, this is 3; with 4 found it stays undefined, as
    // nothing is short.
    const mostDays = days.length + 1 < wanted ? days.length + 1 : undefined
    const rows = past.concat(await askDay(today))
    return { date: today, sections, rows, past: past.length, mostDays }
  }

  const dayOf = ({ date = 0, rows, past, gapEnd }: History): TickDay | undefined =>
    past === undefined ? undefined : { date, rows: rows.slice(past), gapEnd }

  /** With what quotes have told of the present day before, where its server is behind. */
  function withTold(loaded: History, first: SnapshotRecord): History {
    const { sections, rows, past } = loaded
    const today = dayOf(loaded)
    if (!today) return loaded
    // A quote that gives no row leaves `ids` empty, and then `openDay` looks for no new hole
    // before it.
    const told = source.rowOf(subject(), first, loaded) ?? {}
    const ids = props.dataOptions.flatMap(({ id }) => (id in told ? id : []))
    const opening = { security: props.stockCodeKey, sections, first, ids }
    // `history` is still the one from before this load here, so its told rows can be carried over.
    // It must not be replaced before this call.
    const day = openDay(today.rows, history && dayOf(history), opening)
    return { ...loaded, rows: rows.slice(0, past).concat(day.rows), gapEnd: day.gapEnd }
  }

  function show(loaded: History, first: SnapshotRecord) {
    history = withTold(loaded, first)
    // Without this, steps back from a number of days that do not exist would change nothing on the
    // chart at first.
    showDays = Math.min(showDays, loaded.mostDays ?? Infinity)
    decimals = priceDecimals(props.stockCodeKey, first)
    quotes.set(String(first.prod_code_all), first)
    // Draws only now, since the packet reads `history`, `decimals` and `quotes`.
    display()
    return history.gapEnd ? 'behind' : undefined
  }

  const reference = () =>
    source.reference({ ...subject(), lines: shownLines() }, (key) => quotes.get(key), decimals)

  // Drops rows where each shown line has no price or a zero, such as seconds that only a hidden
  // line has.
  function shownOf(rows: readonly TickRow[]) {
    const lines = shownLines()
    return rows.filter((row) => lines.some(({ id }) => row[id]))
  }

  function merge(pushed: SnapshotRecord[]) {
    if (!history) return
    const { rows } = history
    // Taken before the loop, as `putRow` may add rows. With 10 rows it is 9: a change at 9 or 10
    // goes to the chart as an update, one at 4 fills it anew.
    const newest = rows.length - 1
    let first = Infinity
    for (const quote of pushed) {
      // Kept even if the quote gives no row, because the reference may come from it.
      quotes.set(String(quote.prod_code_all), quote)
      const row = source.rowOf(subject(), quote, history)
      first = Math.min(first, (row && putRow(rows, row)) ?? Infinity)
    }
    // The chart itself can only change its newest point, and add later ones.
    if (first < newest || yclose !== reference()) display()
    else if (first < rows.length) chart.engine?.UpdateLastData(shownOf(rows.slice(first)))
  }

  const { state, restart, range } = useChartRange<History>(chart, {
    props,
    kind: source.kind,
    rows: () => history?.rows ?? [],
    codes: () => source.codes(props.stockCodeKey),
    ofToday: true,
    // Days are counted from the market's date, which only a quote tells.
    request: (dates, first) =>
      first && load(dates, presentDay(props.stockCodeKey) || TodayRangeNumber()),
    show,
    merge,
    // The cached days and `showDays` stay, so a load after this need not ask for finished days
    // again.
    clear() {
      history = undefined
      quotes.clear()
      chart.blank()
    },
  })
  const display = chart.fillWith(
    () => history,
    (engine, { rows, sections }) => {
      // Remembered at each fill, so that `merge` notices when a quote moves the reference.
      yclose = reference()
      const packet = {
        symbol: keyOf(props.stockCodeKey),
        stockCodeKey: props.stockCodeKey,
        name: props.stockCodeKey.prod_name,
        px_precision: decimals,
        yclose,
        globalForeignTickDataOptions: shownLines().map(({ id }) => id),
        MultiTickDataOptions: props.dataOptions,
        data: shownOf(rows),
      }
      engine.SetData(packet, sections, BuildMinuteCoordinate(sections))
    },
    () => props.isShown,
  )
  // All lines are loaded: showing one needs nothing new.
  watch(
    () =>
      shownLines()
        .map(({ id }) => id)
        .join(),
    display,
  )
  useTopic('quote/marketReset', (markets) => {
    // Only sets the number; the next load uses it.
    if (markets.includes(props.stockCodeKey.finance_mic)) showDays = FIRST_DAYS
  })

  let downKeyEventTimer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(downKeyEventTimer))

  /** A range has its own days. */
  function changeDays(step: 1 | -1) {
    // The present day remains at the least, so a step down from 1 does nothing.
    if (range.load() || showDays + step < 1) return
    showDays += step
    // With a pause of 500 ms, three quick presses from 5 days load at once with 6, then once more
    // with 8 after the last press, if there are that many days. A single press starts the timer,
    // but nothing is loaded when it ends.
    const waits = step > 0 && downKeyEventTimer !== undefined
    if (!waits) restart()
    // Fewer days load at once and leave a running timer alone; a source without a pause loads at
    // each press.
    if (step < 0 || !source.keyPause) return
    clearTimeout(downKeyEventTimer)
    downKeyEventTimer = setTimeout(() => {
      downKeyEventTimer = undefined
      if (waits) restart()
    }, source.keyPause)
  }

  return { state, changeDays, rows: () => shownOf(history?.rows ?? []) }
}

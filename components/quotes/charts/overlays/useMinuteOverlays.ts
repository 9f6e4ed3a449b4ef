/*
 * Lays the minutes of other securities over a chart of minutes. useOverlays starts followMinutes
 * for each listed security, and its feed waits until the main chart knows its first minute, since
 * that decides how far back loadDays must reach. show joins the loaded minutes with the quote and
 * with what was held of the same day, and merge adds later quotes to the same entries. Both end in
 * lay, which puts the curve on the chart once and updates it from then on.
 */
import { onScopeDispose } from 'vue'
import { overlayRecords } from '@/app_shell/choices/overlays'
import { zuf } from '@/app_shell/zuf'
import type { MinuteDayPacket } from '@/chart_engine'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { Feature } from '@/dictionaries/features'
import { marketCodeOf } from '@/dictionaries/identity/category'
import { keyOf } from '@/dictionaries/identity/securities'
import { isLeftOver, presentDay } from '@/market_data/caches/presentDay'
import { getTrendData } from '@/market_data/history/fetches'
import { basePrice, categoryOf, priceDecimals } from '../../detail/security'
import { useChartFeed } from '../frame/useChartFeed'
import type { EngineChart } from '../frame/useEngineChart'
import type { ChartProps } from '../hub/types'
import { loadPastDays } from '../intraday/dayList'
import { beginningOf, readMinutes } from '../intraday/entries'
import { LiveMinutes, type OpenedDay } from '../intraday/liveDay'
import { ownPrices } from '../intraday/prices'
import { quotedAs } from '../kline/priceSource'
import { useOverlays, type OverlayFeed } from './useOverlays'

/**
 * Read as reactive inputs: another day count or first minute makes each overlay load again.
 */
interface MainDays {
  dayCount: { readonly value: number }
  /** YYYYMMDDHHMM of the first minute; nothing until the days are there. */
  oldest: { readonly value: number | undefined }
  isTick: { readonly value: boolean }
}

/** The page of a security, and the grids of securities and of periods. */
const withOverlays: number[] = [Feature.QuotePage, Feature.SecurityGrid, Feature.PeriodGrid]

/** So many days one market may trade while another one rests. */
const LONGEST_REST = 10

/**
 * Loads today's minutes and as many past days as the main chart needs, today's first. The whole
 * load fails when a past day is missing.
 */
async function loadDays(
  security: StockCodeKey,
  dayCount: number,
  oldest: number,
  quote: SnapshotRecord,
) {
  // Quotes and minutes are asked for under the quoted key, while the packets carry the security's
  // own.
  const quoted = quotedAs(security)
  const symbol = keyOf(quoted)
  const date = presentDay(quoted) || (quote.market_date ?? 0)
  // Five days on the main chart ask for up to 14 past ones, and a first minute of 202406030930
  // sets the limit 20240603.
  const askPast = () =>
    loadPastDays(symbol, security, {
      count: dayCount - 1 + LONGEST_REST,
      before: date,
      since: Math.floor(oldest / 10_000),
    })
  const [today, sections, several] = await Promise.all([
    getTrendData({ symbol }),
    zuf.api.fin.cache.getTradeSectionGroup(security.prod_code, marketCodeOf(quoted)),
    dayCount > 1 ? askPast() : undefined,
  ])
  const yclose = basePrice(categoryOf(security), quote) || undefined
  const live = new LiveMinutes(security, sections)
  const minutes = readMinutes(today.trendData.data.trend, symbol, security, yclose)
  const entries = live.fromOpening(minutes, date)
  // Markets begin their days at other hours: beside the first minutes may lie those of the day before.
  const isLate = beginningOf({ date, minute: entries }) > oldest
  // A single day needs the past only if it begins later than the main one: 202406030930 against
  // 202406030900 asks for it. With several days it has been loaded already.
  const past = several ?? (isLate ? await askPast() : undefined)
  if (past?.missing.length) throw new Error(`${past.missing.length} past days did not come`)
  const look = {
    symbol: keyOf(security),
    name: security.prod_name,
    stockCodeKey: security,
    px_precision: priceDecimals(security, quote),
  }
  // Today must stay first, because show() reads and replaces the minutes of days[0].
  const days: MinuteDayPacket[] = [
    { ...look, date, yclose, minute: entries },
    ...(past?.days ?? []).map((day) => ({
      ...look,
      ...day,
      minute: live.fromOpening(day.minute, day.date),
    })),
  ]
  return { days, entries, live }
}

function followMinutes(
  security: StockCodeKey,
  props: Readonly<ChartProps>,
  chart: EngineChart<'分钟走势图'>,
  main: MainDays,
  place: () => number,
): OverlayFeed {
  const key = keyOf(security)
  let held: (OpenedDay & { days: MinuteDayPacket[]; live: LiveMinutes }) | undefined
  // Set only when the engine answers true; otherwise the next lay() tries again from the start.
  let isLaid = false

  function lay() {
    if (!held) return
    if (isLaid) chart.engine?.UpdateOverlayLastData(held.days)
    else isLaid = chart.engine?.OverlaySymbol(key, { Place: place() }, held.days) === true
  }
  // The engine is told first, while isLaid still says whether there is a curve to delete.
  function clear() {
    if (isLaid) chart.engine?.DeleteOverlaySymbol(key)
    isLaid = false
    held = undefined
  }

  const quotedKey = keyOf(quotedAs(security))
  const { state } = useChartFeed({
    props,
    codes: () => quotedKey,
    // The first minute belongs to the inputs, so the request that was held back without it is made
    // once it is there.
    inputs: () => [main.dayCount.value, main.oldest.value],
    reloadsAtClose: true,
    ofToday: true,
    /** Only the main minutes tell which ones there are to lie over. */
    request: (quote) =>
      quote && main.oldest.value
        ? loadDays(security, main.dayCount.value, main.oldest.value, quote)
        : undefined,
    show({ days, entries, live }, quote) {
      const [today] = days
      // Entries are carried over only within one day; after a change of date the new ones begin
      // without them.
      const before = held?.days[0]!.date === today!.date ? held : undefined
      // A quote left over from an earlier day must not enter today's minutes, so open() gets none
      // then.
      const isOfToday = !isLeftOver(quote, quotedKey)
      const opened = live.open(entries, isOfToday ? quote : undefined, before)
      // The packet and held.entries now share one array, so what merge() writes there is in the
      // days that lay() hands over.
      today!.minute = opened.entries
      held = { days, live, ...opened }
      lay()
      return opened.gapEnd && 'behind'
    },
    merge(quotes) {
      const own = quotes.map((quote) => ownPrices(quote, security))
      // Draws only when the merge reports a change.
      if (held?.live.merge(held.entries, own)) lay()
    },
    clear,
  })
  onScopeDispose(clear)
  // Once an overlay is there, the engine keeps it beside the main points.
  return { state, onMainData: () => isLaid || lay() }
}

/** Other securities over a chart of minutes. Ticks have none, and keep the list for the way back. */
export const useMinuteOverlays = (
  props: Readonly<ChartProps>,
  chart: EngineChart<'分钟走势图'>,
  main: MainDays,
) =>
  useOverlays(chart, {
    overlayName: overlayRecords.minutes,
    lineType: 'trend',
    symbol: () => keyOf(props.stockCodeKey),
    // Switching to ticks ends the running overlays through an empty wanted list; the stored one
    // isn't touched.
    isOn: () => withOverlays.includes(props.featureType) && !main.isTick.value,
    mainDataEvent: 'RECV_MINUTE_DATA',
    follow: ({ stockCodeKey }, place) => followMinutes(stockCodeKey, props, chart, main, place),
  })

/*
 * Loads the present day's ticks of the shown lines, then extends them with quotes and draws them.
 * Each load goes through `show`, which joins the new history with the rows held so far; `merge`
 * then takes quotes one by one, first for the reference prices, then for the rows. Deals and
 * offers arrive as separate quotes, and meet in one row when they fall in the same second. `day`,
 * `sections`, `references` and `decimals` are shared by these steps, and `clear` resets all but
 * the sections.
 */
import { BuildMinuteCoordinate } from '@/chart_engine'
import type { SnapshotRecord } from '@/contract/security'
import { isFigure } from '@/dictionaries/market/values'
import { checkIsInTradeTime } from '@/dictionaries/time/periods'
import { tradingDay, type TradeSection } from '@/dictionaries/time/sessions'
import { priceDecimals, sectionsOf } from '../../detail/security'
import { secondsInto } from '../../detail/tape/dayClock'
import type { EngineChart } from '../frame/useEngineChart'
import { useChartFeed } from '../frame/useChartFeed'
import { ALL_TICKS, type TickZoom } from '../intraday/useTrendDays'
import type { ForeignTickChartProps } from './props'
import {
  groupsOf,
  loadRows,
  openDay,
  referenceOf,
  secondOf,
  type LineSource,
  type Reference,
  type TickDay,
  type TickRow,
} from './tickRows'

/**
 * The id under which the last price of a deal quote goes into a row.
 */
const DEAL = 'dealPrice'

interface History {
  rows: TickRow[]
  sections: readonly TradeSection[]
}

/** The ticks of an interbank currency or of gold: its deals, and the best offers, which have a code of their own. */
export function useForeignTicks(props: ForeignTickChartProps, chart: EngineChart<'外汇Tick图'>) {
  // A new object each time, because `put` adds to its rows. The date 0 matches no trading day, so
  // nothing of it is carried over.
  const noDay = (): TickDay => ({ date: 0, rows: [] })
  let day = noDay()
  let sections: readonly TradeSection[] = []
  let references: Partial<Record<string, Reference>> = {}
  // Undefined until a history is shown; `fillWith` gets it as the value to draw with.
  let decimals: number | undefined
  let zoom = ALL_TICKS
  // Kept so that a later full draw can pass the same zoom back to the chart.
  chart.listen({ ON_TICK_ZOOM: (shown: TickZoom) => (zoom = shown) })

  function codes() {
    const { prod_code, finance_mic } = props.stockCodeKey
    // A code such as USDCNY.T gives the base USDCNY, and from it both codes, ending in the
    // market's `finance_mic`.
    const [base] = prod_code.split('.')
    return { deals: `${base}.T.${finance_mic}`, offers: `${base}.Q.${finance_mic}` }
  }
  const shown = () => props.dataOptions.filter(({ isShow }) => isShow)

  async function request(): Promise<History> {
    const { deals, offers } = codes()
    const sources = shown().map(({ id, businessType }): LineSource => ({
      id,
      key: businessType ? offers : deals,
      businessType,
    }))
    // Without a count, `loadRows` fetches the whole day of each line.
    const [loaded, periods] = await Promise.all([loadRows(sources), sectionsOf(props.stockCodeKey)])
    return { rows: loaded.rows, sections: periods }
  }

  function show(history: History, first: SnapshotRecord) {
    sections = history.sections
    decimals = priceDecimals(props.stockCodeKey, first)
    const told = pricesOf(first)
    // Only shown lines count for a hole: the history was loaded for them alone.
    const ids = shown().flatMap(({ id }) => (id in told ? id : []))
    // The `day` passed in is the one held so far, so told rows that are newer than this history
    // survive a reload.
    day = openDay(history.rows, day, {
      security: props.stockCodeKey,
      sections,
      first,
      ids,
    })
    // Comes before `display`, which reads the references.
    follow(first)
    display()
    return day.gapEnd ? 'behind' : undefined
  }

  const isOffer = (quote: SnapshotRecord) => quote.prod_code.includes('.Q')

  /** Until there are offers, their lines compare with the deals. */
  function follow(quote: SnapshotRecord) {
    const isDeal = !isOffer(quote)
    const groups = groupsOf(quote)
    // Goes over hidden lines too, so their references are known once they are shown.
    for (const { id, businessType } of props.dataOptions) {
      if (isDeal && businessType) references[id] ??= referenceOf(quote)
      else if (isDeal) references[id] = referenceOf(quote)
      else if (businessType) references[id] = referenceOf(groups[businessType] ?? undefined)
    }
  }

  /** The lines that a quote tells, with their prices. */
  function pricesOf(quote: SnapshotRecord): Record<string, number> {
    const groups = groupsOf(quote)
    const prices = isOffer(quote)
      ? props.dataOptions.flatMap(({ id, businessType }) =>
          businessType ? [[id, groups[businessType]?.last_px] as const] : [],
        )
      : [[DEAL, quote.last_px] as const]
    // A line without a proper figure gets no entry at all, so it cannot overwrite a price in
    // `put`.
    return Object.fromEntries(
      prices.filter((entry): entry is [string, number] => isFigure(entry[1])),
    )
  }

  /** Sessions may end after midnight. */
  const momentOf = (time: string) => secondsInto(tradingDay(sections), Number(time))

  /** Puts a quote into the rows; answers the row that is new, or nothing but that one has changed. */
  function put(quote: SnapshotRecord): TickRow | 'changed' | undefined {
    const time = secondOf(quote)
    const prices = pricesOf(quote)
    const ids = Object.keys(prices)
    if (!time || !ids.length || !checkIsInTradeTime(sections, time.slice(0, 4))) return undefined
    const { rows } = day
    // Looks only at rows that have a price for one of this quote's own lines, as deals and offers
    // move on separately.
    const last = rows.findLast((row) => ids.some((id) => row[id]))
    // With the last offer at 100003 and a deal at 100005, an offer of 100005 passes and joins the
    // deal's row. A second offer of 100005 is dropped, so the first price of a second stays.
    if (last && momentOf(time) <= momentOf(last.time)) return undefined
    const same = rows.findLast((row) => row.time === time)
    if (same) {
      Object.assign(same, prices)
      return 'changed'
    }
    const row = { time, date: quote.market_date ?? 0, ...prices }
    rows.push(row)
    return row
  }

  function merge(quotes: SnapshotRecord[]) {
    const changes = quotes.flatMap((quote) => {
      follow(quote)
      return put(quote) ?? []
    })
    // Rows and references are up to date even while the chart is hidden; only the drawing is
    // skipped.
    if (!changes.length || !props.isShown) return
    const added = changes.filter((change) => change !== 'changed')
    // New rows alone can be handed over as they are; one filled-in row among them needs a full
    // draw.
    if (added.length === changes.length) chart.engine?.UpdateLastData(added)
    else display()
  }

  const { state } = useChartFeed<History>({
    props,
    codes: () => Object.values(codes()),
    // Only shown lines are requested, so their ids belong to what the load depends on.
    inputs: () => shown().map(({ id }) => id),
    ofToday: true,
    request,
    show,
    merge,
    clear() {
      day = noDay()
      // Must be emptied: `??=` in `follow` would otherwise keep an offer line's reference from the
      // former security.
      references = {}
      decimals = undefined
      zoom = ALL_TICKS
      chart.blank()
    },
  })
  const display = chart.fillWith(
    () => decimals,
    (engine, px_precision) => {
      const [leading] = shown()
      // The first shown line sets the reference: its close, or its open where the close is 0. With
      // no line shown there is none.
      const reference = leading && references[leading.id]
      const packet = {
        symbol: codes().deals,
        stockCodeKey: props.stockCodeKey,
        name: props.stockCodeKey.prod_name,
        px_precision,
        yclose: reference?.yclose || reference?.open,
        MultiTickDataOptions: props.dataOptions,
        data: day.rows,
        ...zoom,
      }
      engine.SetData(packet, sections, BuildMinuteCoordinate(sections))
    },
    () => props.isShown,
  )

  return { state, rows: () => day.rows }
}

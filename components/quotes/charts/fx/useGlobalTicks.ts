/*
 * Keeps the ticks of one currency in `rows` and hands them to the chart engine. The feed requests
 * the newest page and gives it to `show`, while `merge` puts live quotes at the end and
 * `loadOlder` puts earlier pages in front. `show` and `clear` replace the array, whereas the other
 * two grow it in place, and `loadOlder` relies on that difference. `ticksHeld` has to follow both
 * ends, since it is the offset of the next older page.
 */
import { watch } from 'vue'
import { logFailure } from '@/app_shell/utils/logFailure'
import type { SnapshotRecord } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { isFigure } from '@/dictionaries/market/values'
import { AddDays } from '@/dictionaries/time/ranges'
import { priceDecimals } from '../../detail/security'
import type { EngineChart } from '../frame/useEngineChart'
import { useChartFeed } from '../frame/useChartFeed'
import { globalReference, type Sides } from './globalReference'
import type { GlobalTickChartProps } from './props'
import { groupsOf, loadRows, referenceOf, secondOf, type TickPage, type TickRow } from './tickRows'

/**
 * A page with fewer ticks than this counts as the last: 2000 leave `hasOlder` true, 1999 end the
 * paging.
 */
const PAGE = 2_000
/** Twelve hours, as a difference of HHMMSS. */
const HALF_DAY = 120_000
const businessTypes = { middlePrice: 1, buyPrice: 2, sellPrice: 3 }

/** The ticks of an international currency: its buying, selling and middle price. */
export function useGlobalTicks(props: GlobalTickChartProps, chart: EngineChart<'国际外汇Tick图'>) {
  const key = () => keyOf(props.stockCodeKey)
  const shown = () => props.globalForeignTickDataOptions
  let rows: TickRow[] = []
  let hasOlder = true
  /** How far back the next page begins. */
  let ticksHeld = 0
  let look: { decimals: number; sides: Sides } | undefined
  const referenceFor = (lines: readonly string[]) =>
    look && globalReference(lines, look.sides, look.decimals)

  const load = (start: number) =>
    loadRows(
      Object.entries(businessTypes).map(([id, businessType]) => ({ id, key: key(), businessType })),
      { count: PAGE, start, everyTick: true },
    )

  function show(history: TickPage, first: SnapshotRecord) {
    ;({ rows, tickCount: ticksHeld } = history)
    hasOlder = history.tickCount >= PAGE
    const decimals = priceDecimals(props.stockCodeKey, first)
    // The groups come as in `rowOf`, the middle price second, then buying and selling. A side
    // without a reference gets that of no group, so `sides` has both.
    const [, , buy, sell] = groupsOf(first).map((group) => referenceOf(group ?? undefined))
    const sides = { buy: buy ?? referenceOf(), sell: sell ?? referenceOf() }
    look = { decimals, sides }
    display()
  }

  function rowOf(quote: SnapshotRecord): TickRow | undefined {
    const time = secondOf(quote)
    const last = rows.at(-1)
    const [, middle, buy, sell] = groupsOf(quote).map((group) => group?.last_px)
    const isComplete = [middle, buy, sell].every(isFigure)
    if (!time || !isComplete) return undefined
    // After 235958, a quote of 000003 gives 3 - 235958 = -235955, which is below -120000 and so
    // the next day. One of 101500 after 101503 gives -3 and is dropped as late. Without a last row
    // the 1 lets the quote in.
    const ahead = last ? Number(time) - Number(last.time) : 1
    const isNextDay = ahead < -HALF_DAY
    // The last quote comes again with every subscription.
    const isRepeated = ahead === 0 && buy === last!.buyPrice && sell === last!.sellPrice
    if (isRepeated || (ahead < 0 && !isNextDay)) return undefined
    const date = last ? AddDays(last.date, isNextDay ? 1 : 0) : (quote.market_date ?? 0)
    return { time, date, buyPrice: buy, sellPrice: sell, middlePrice: middle }
  }

  function merge(quotes: SnapshotRecord[]) {
    const added: TickRow[] = []
    for (const quote of quotes) {
      const row = rowOf(quote)
      // Pushed at once, because `rowOf` compares the next quote of the same batch with the last
      // row.
      if (row) rows.push(row)
      if (row) added.push(row)
    }
    // The offset counts back from the newest tick, so new ones move the older page further away.
    ticksHeld += added.length
    if (added.length && props.isShown) chart.engine?.UpdateLastData(added)
  }

  /** Before the view grows over the oldest tick, older ones are put in front. */
  async function loadOlder() {
    const [asked, held] = [key(), rows]
    try {
      const page = await load(ticksHeld)
      // Another array means that the rows were loaded anew or cleared during the wait, so this
      // page no longer belongs to them.
      if (rows !== held || !rows.length) return
      const [oldest] = rows
      const older = page.rows.filter(
        ({ date, time }) => `${date}${time}` < `${oldest!.date}${oldest!.time}`,
      )
      // Counts the ticks of the page, not the rows kept, or the next request would begin too
      // early.
      ticksHeld += page.tickCount
      hasOlder = page.tickCount >= PAGE
      rows.unshift(...older)
      if (older.length) chart.engine?.AppendGlobalForeignTickData(older)
    } catch (error) {
      logFailure(`Older ticks of ${asked} did not come`, error, 'warn')
    }
  }

  /** Several steps back wait for one page. */
  let paging: Promise<void> | undefined
  async function zoom(direction: 'UPARROW' | 'DOWNARROW') {
    if (direction === 'DOWNARROW' && hasOlder)
      await (paging ??= loadOlder().finally(() => (paging = undefined)))
    chart.engine?.ZoomTick(direction)
  }

  const { state } = useChartFeed<TickPage>({
    props,
    codes: key,
    ofToday: true,
    request: () => load(0),
    show,
    merge,
    clear() {
      rows = []
      look = undefined
      chart.blank()
    },
  })
  const display = chart.fillWith(
    () => look,
    (engine, { decimals }) =>
      engine.SetData({
        px_precision: decimals,
        yclose: referenceFor(shown()),
        symbol: key(),
        stockCodeKey: props.stockCodeKey,
        name: props.stockCodeKey.prod_name,
        globalForeignTickDataOptions: shown(),
        data: rows,
      }),
    () => props.isShown,
  )
  // All lines are loaded: showing one needs nothing new.
  watch(shown, (now, before) => {
    // If one line goes and the reference stays the same, the engine can drop that line alone; any
    // other change sets the data again.
    const [removed] = before.filter((id) => !now.includes(id))
    if (removed && now.length < before.length && referenceFor(now) === referenceFor(before))
      chart.engine?.DeleteGrobalForeignDataOptions(removed, now)
    else display()
  })

  return { state, rows: () => rows, zoom }
}

import { onScopeDispose, ref, shallowRef, watch } from 'vue'
import { isEqual } from '@/app_shell/utils/objects'
import { zuf } from '@/app_shell/zuf'
import type { SpreadDataPacket } from '@/chart_engine'
import { useBackOnline } from '@/components/common/load/useBackOnline'
import type { LoadStatus } from '@/components/common/load/useLoad'
import { useNewTries } from '@/components/common/load/useNewTries'
import { useViewActivity } from '@/components/common/viewActivity'
import { useNewMarketDay } from '@/components/quotes/shared/useNewMarketDay'
import type { StockCodeKey } from '@/contract/security'
import type { PriceDiffRecord } from '@/contract/spreads'
import { marketCodeOf } from '@/dictionaries/identity/category'
import { keyOf } from '@/dictionaries/identity/securities'
import { plainWeights } from '@/dictionaries/series/spread'
import { waitForTables } from '@/market_data/caches/waitForTables'
import { openSubscription, type Subscription } from '@/market_data/live/subscriptions'
import { asOfToday, hasLegs, securitiesOf, type SpreadConfig } from './config'
import { chartTypeOf, daysOf, queryOf, withPushed, withSoundPoints } from './packets'
import type { SpreadScreen } from './screens'
import { getTradeSection, type MergedSessions } from './sessions'

/** Every press of the button makes a new one. */
export interface AskedSpread {
  config: SpreadConfig
  /** The servers' code for it. */
  stockId: string
}

export interface ShownSpread extends MergedSessions {
  config: SpreadConfig
  packet: SpreadDataPacket
  /** The last answer or push. */
  figures: PriceDiffRecord
}

/** A query on the socket has no deadline of its own, in ms. */
const PATIENCE = 8_000

/** So long a day that has just begun is not asked for again, in ms. */
const NEXT_QUERY = 5_000

const precisionOf = (security: StockCodeKey) =>
  Math.max(2, zuf.api.fin.cache.getMarketSummary(marketCodeOf(security))?.px_precision ?? 0)

/** The chart of a spread before it has points. */
async function emptySpread(config: SpreadConfig): Promise<ShownSpread> {
  const [long, short] = securitiesOf(config)
  await waitForTables([long.finance_mic, short.finance_mic])
  const [symbol1Precision, symbol2Precision] = [precisionOf(long), precisionOf(short)]
  const packet = {
    stockName1: long.prod_name,
    stockName2: short.prod_name,
    calculateParams: config,
    defaultCalculateParams: plainWeights,
    precision: Math.max(symbol1Precision, symbol2Precision),
    symbol1Precision,
    symbol2Precision,
  }
  const sessions = await getTradeSection(keyOf(long), keyOf(short), config.timelineType)
  return { config, packet, figures: {}, ...sessions }
}

/** The series that the servers compute of a spread, kept current while the user sees it. */
export function useSpread(asked: () => AskedSpread | undefined, screen: SpreadScreen) {
  const shown = shallowRef<ShownSpread>()
  const state = ref<LoadStatus>('idle')
  const view = useViewActivity()
  let query: Subscription | undefined
  let pushes: Subscription | undefined
  let deadline: ReturnType<typeof setTimeout> | undefined
  let turn = 0
  let askedAt = 0

  function stop() {
    turn++
    clearTimeout(deadline)
    // At once: else the last push of the old legs is handed to the new ones.
    for (const subscription of [query, pushes]) subscription?.close(true)
    query = pushes = undefined
  }

  function show(spread: ShownSpread) {
    shown.value = spread
    state.value = spread.packet.data?.length ? 'ready' : 'empty'
  }

  function clear(status: LoadStatus) {
    shown.value = undefined
    state.value = status
  }

  function takePushes(pushed: PriceDiffRecord[]) {
    if (!shown.value) return
    const { packet, config, tradeSection } = shown.value
    const records = pushed.map((record) => withSoundPoints(record, chartTypeOf(config)))
    const figures = records.findLast(({ trend_grp }) => trend_grp?.length)
    if (!figures) return
    const rows = records.flatMap(({ trend_grp = [] }) => trend_grp)
    const grown = withPushed(packet, rows, chartTypeOf(config), tradeSection)
    if (grown) return show({ ...shown.value, figures, packet: grown })
    // The market's reset came before the first trade, so what was asked for then is still the day before. The server
    // that is asked may get the new one later than that which pushes.
    if (Date.now() - askedAt >= NEXT_QUERY) void ask()
  }

  function takeAnswer(empty: ShownSpread, answer: PriceDiffRecord, code: string) {
    clearTimeout(deadline)
    const { packet, config, tradeSection } = empty
    const figures = withSoundPoints(answer, chartTypeOf(config))
    const rows = figures.trend_grp ?? []
    const data = daysOf(rows, chartTypeOf(config), tradeSection, packet.precision)
    show({ ...empty, figures, packet: { ...packet, data } })
    const funcid = 'qsp_price_diff_subscribe'
    pushes ??= openSubscription({ funcid, data: [code] }, takePushes, { onReturn: ask })
  }

  async function ask() {
    stop()
    askedAt = Date.now()
    const { config, stockId } = asked() ?? {}
    if (!config || !hasLegs(config)) return clear('idle')
    if (!isEqual(config, shown.value?.config)) clear('loading')
    if (!view.isActive) return
    const own = turn
    deadline = setTimeout(() => clear('failed'), PATIENCE)
    const empty = await emptySpread(config)
    if (own !== turn) return
    const code = `${stockId}.${screen.market}`
    // The button may have been pressed days ago.
    const data = [{ ...queryOf(asOfToday(config), code) }]
    // The query stays open: should the answer to an earlier one be on its way, the right one follows.
    query = openSubscription(
      { funcid: 'qsp_price_diff_query', http: true, code: stockId, data },
      (answers) => takeAnswer(empty, answers.at(-1)!, code),
    )
  }

  watch([asked, () => view.isActive], ask, { immediate: true })
  useBackOnline(ask)
  useNewTries(() => state.value === 'failed', ask)
  const marketsInUse = () => {
    const config = asked()?.config
    return config && view.isActive ? securitiesOf(config).map((leg) => leg.finance_mic) : []
  }
  useNewMarketDay(marketsInUse, screen.name, ask)
  onScopeDispose(stop)

  return { shown, state, reload: ask }
}

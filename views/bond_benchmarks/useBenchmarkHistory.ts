/*
 * Two paths lead into the chart. A new subject loads its recent bars and fills the chart from
 * scratch, while loadOlder puts earlier bars before them. Both share the date of the earliest bar,
 * which the fill sets and each older portion moves back, so loadOlder does nothing until a fill
 * with bars has happened.
 */
import { logFailure } from '@/app_shell/utils/logFailure'
import { pause } from '@/app_shell/utils/timing'
import { zuf } from '@/app_shell/zuf'
import type { KLineDataPacket } from '@/chart_engine'
import { INTERBANK } from '@/components/bond/codes'
import { useLoadOfDay } from '@/components/bond/useLoadOfDay'
import { keepTrying } from '@/components/common/load/keepTrying'
import type { EngineChart } from '@/components/quotes/charts/frame/useEngineChart'
import { priceDecimals } from '@/components/quotes/detail/security'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { TodayRangeNumber } from '@/dictionaries/time/ranges'
import type { BenchmarkSelection } from './benchmarks'
import { askHistory, askOlderHistory, type HistoryBar } from './history'

export interface HistorySubject {
  selection: BenchmarkSelection
  bond: StockCodeKey
}

/** In ms. The terms that a held arrow key passes are not asked for. */
const SETTLING = 100

/**
 * Today's date stands in while the cache has no market date.
 */
const marketDate = () =>
  zuf.api.fin.cache.getPrimaryMarketSummary(INTERBANK)?.market_date || TodayRangeNumber()

/** The yields of a benchmark in a chart: two months, and two more whenever the user goes back beyond them. */
export function useBenchmarkHistory(
  subject: () => HistorySubject | undefined,
  chart: EngineChart<'历史K线图'>,
) {
  const { data, state, reload } = useLoadOfDay(
    '基准历史走势',
    subject,
    async ({ selection }, { signal }) => {
      await pause(SETTLING)
      // A subject that was replaced during the pause ends here without a request.
      return signal.aborted ? [] : askHistory(selection, marketDate())
    },
  )

  // Undefined before the first fill, and again once an older portion came back empty, which ends
  // the requests until the next fill.
  let oldest: number | undefined

  function packet(bars: HistoryBar[]): KLineDataPacket {
    const { bond } = subject()!
    return {
      bars,
      count: bars.length,
      symbol: keyOf(bond),
      symbolTypeCode: bond.hq_type_code,
      stockCodeKey: bond,
      px_precision: priceDecimals(bond),
      pointerToShares: 1,
      showVolFrame: false,
    }
  }

  chart.fillWith(
    () => (data.value?.length ? data.value : undefined),
    (engine, bars) => {
      // Relies on bars that run from the oldest to the newest.
      oldest = bars[0]!.date
      chart.blank()
      engine.SetData(packet(bars))
    },
  )

  async function loadOlder() {
    if (!oldest || !data.value?.length) return
    const older = await keepTrying(
      () => askOlderHistory(subject()!.selection, oldest!),
      chart.filling,
      (error) => logFailure('Older yields are asked for again', error, 'warn'),
    )
    // Without an answer the date stays, so the next call asks for the same portion.
    if (!older) return
    // An empty portion clears the date and tells the engine that it has all data.
    oldest = older[0]?.date
    chart.engine?.AppendData({ ...packet(older), hasGotAllData: !older.length })
  }

  return { state, reload, loadOlder }
}

/*
 * Builds a day's volume per price from a tape of history and live quotes. sourceOf gives each tick
 * the running total of shares; the watcher turns the differences between totals into lots and adds
 * them to the distribution. Nothing is counted before history has come, since the first live total
 * would otherwise land on one price as if it were a single trade. A new tick array starts the
 * count anew, a grown one goes on from `next`.
 */
import { computed, shallowRef, triggerRef, watch } from 'vue'
import type { LoadStatus } from '@/components/common/load/useLoad'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { sharesPerLot } from '@/dictionaries/market/comparison'
import { figureOrZero } from '@/dictionaries/market/values'
import { categoryOf } from '../security'
import { loadTicks, WHOLE_DAY } from '../tape/history'
import { isPriced, type Tick, tradeBetween } from '../tape/ticks'
import { type TapeSource, useTape } from '../tape/useTape'
import { Distribution } from './distribution'

/** A tick with the shares of the day up to it. That sum says exactly where history ends and quotes go on. */
type CountedTick = Tick & { total: number }

/** Markets whose trades before the opening auction were made outside the book. */
const withEarlyTrades = ['XHKG-M', 'XHKG-G']
const AUCTION = 92_000

function sourceOf(security: StockCodeKey): TapeSource<CountedTick> {
  let before: SnapshotRecord | undefined
  let traded = 0
  return {
    async page(skipped, size) {
      // The sum starts at 0 with the page, so it holds only if the page begins with the day's
      // first trade; hence the page size of WHOLE_DAY below.
      let total = 0
      const ticks = await loadTicks(security, { skipped, size })
      return ticks.map((tick) => ({ ...tick, total: (total += figureOrZero(tick.volume)) }))
    },
    read(quote) {
      const total = figureOrZero(quote.business_amount) + figureOrZero(quote.business_amount_am)
      const tick = total > traded && isPriced(quote) ? tradeBetween(before, quote) : undefined
      before = quote
      // `traded` moves only with a tick, so the shares of a quote without a price fall to the next
      // tick.
      return tick && { ...tick, total: (traded = total) }
    },
    orderOf: ({ total }) => total,
  }
}

/** The volume of a security's day by its prices. `onNewPrice` hears where a trade has put a row. */
export function useDistribution(security: () => StockCodeKey, onNewPrice: (row: number) => void) {
  const tape = useTape({
    key: () => keyOf(security()),
    pageSize: WHOLE_DAY,
    open: () => sourceOf(security()),
  })
  const lot = () => sharesPerLot(categoryOf(security()), tape.quote() ?? {})

  const distribution = shallowRef(new Distribution())
  let counted: readonly CountedTick[] | undefined
  let next = 0

  watch(tape.rows, (ticks) => {
    const isSame = ticks === counted
    if (!isSame) [distribution.value, counted, next] = [new Distribution(), ticks, 0]
    if (!tape.hasHistory.value) return
    const [own, shares] = [distribution.value, lot()]
    const from = withEarlyTrades.includes(security().finance_mic) ? AUCTION : 0
    for (; next < ticks.length; next++) {
      const { time, price, direction, total } = ticks[next]!
      // The difference also covers shares that no quote showed singly: totals of 900 and 1200
      // shares at 100 a lot give 3 lots.
      const lots = (total - (ticks[next - 1]?.total ?? 0)) / shares
      // `add` has to stand before isSame, as it does the counting. Rows of a fresh array are
      // filled in without a call for each.
      if (time >= from && own.add(price, lots, direction) && isSame) onNewPrice(own.touched)
    }
    // The rows change in place, which a shallow ref does not notice by itself.
    triggerRef(distribution)
  })

  // A failure shows only as long as there is no history; after that the rows alone decide.
  const state = computed((): LoadStatus => {
    if (!tape.hasHistory.value) return tape.failure.value ?? 'loading'
    return distribution.value.rows.length ? 'ready' : 'empty'
  })

  return {
    distribution,
    state,
    /** Lots of the whole day. */
    dayVolume: () => (tape.rows.value.at(-1)?.total ?? 0) / lot(),
    quote: tape.quote,
    reload: tape.restart,
  }
}

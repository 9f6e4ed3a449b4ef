import { computed, shallowReactive } from 'vue'
import type { LineValues } from '@/components/analysis/legendLines'
import { fromStored } from '@/components/analysis/parameters'
import { useDayQuotes } from '@/components/analysis/useDayQuotes'
import { useTimeRange } from '@/components/common/dates/useTimeRange'
import { useLoad } from '@/components/common/load/useLoad'
import { categoryOf } from '@/components/quotes/detail/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { sharesPerLot } from '@/dictionaries/market/comparison'
import { loadHistory, withDay } from './bars'
import { rangeOf, type VolatilityInputData } from './input'
import { Basis, changesOf, volatilities } from './volatility'

/** All by the bars of the range. */
export interface VolatilitySeries {
  dates: number[]
  /** For each window. */
  lines: LineValues[]
  /** What the lines are computed of. Volumes are in hands, and missing until a quote has said how large one is. */
  basis: LineValues
}

/** The volatilities that the user asks for. While the range ends today, the newest ones move with the market. */
export function useVolatility(input: () => VolatilityInputData) {
  const security = computed(() => fromStored(input()))
  const symbol = computed(() => keyOf(security.value))
  const range = useTimeRange(() => rangeOf(input()))
  // Shorter windows make do with the bars that are there.
  const reach = computed<number>((before = 0) => Math.max(before, ...input().hvData))

  const { data, state, reload } = useLoad(() => {
    const { startDate, endDate, hasToday } = range.value
    const period = input().lineTypeValue
    return { symbol: symbol.value, period, startDate, endDate, hasToday, reach: reach.value }
  }, loadHistory)

  const handSizes = shallowReactive(new Map<string, number>())
  const days = useDayQuotes(() => [symbol.value], {
    reload,
    isWanted: () => range.value.hasToday || !handSizes.has(symbol.value),
    onQuote: (quote) =>
      handSizes.set(symbol.value, sharesPerLot(categoryOf(security.value), quote)),
  })

  function linesOf(bars: Parameters<typeof changesOf>[0], from: number) {
    const { hvData, annualized, superposeTypeValue } = input()
    const changes = changesOf(bars, superposeTypeValue)
    return hvData.map((window) => volatilities(changes, window, annualized, from))
  }

  /** Lines up to the last bar, which no push changes. */
  const settled = computed(
    () => data.value && linesOf(data.value.bars.slice(0, -1), data.value.start),
  )

  const series = computed((): VolatilitySeries | undefined => {
    const history = data.value
    if (!history) return undefined
    const bars = withDay(history, range.value.hasToday ? days.get(symbol.value) : undefined)
    const shown = bars.slice(history.start)
    const newest = linesOf(bars, history.bars.length - 1)
    const hand = handSizes.get(symbol.value)
    const isVolume = input().superposeTypeValue === Basis.Volume
    return {
      dates: shown.map(({ date }) => date),
      lines: settled.value!.map((values, i) => [...values, ...newest[i]!]),
      basis: shown.map(({ close, volume }) =>
        isVolume ? hand && Math.floor(volume / hand) : close,
      ),
    }
  })

  return { security, range, series, state, reload }
}

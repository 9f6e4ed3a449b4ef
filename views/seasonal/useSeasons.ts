/*
 * Joins the stored histories of a request's legs with their present day quotes, and derives
 * seasons and monthly statistics from both. The same keys drive the history load and the quotes,
 * and `results` pairs the two by the position of a leg. `state` follows the load, but also looks
 * at `results`.
 */
import { computed } from 'vue'
import { useDayQuotes } from '@/components/analysis/useDayQuotes'
import { useLoad } from '@/components/common/load/useLoad'
import { keyOf } from '@/dictionaries/identity/securities'
import type { SeasonalRequest } from './choice'
import { loadHistory, withDay } from './history'
import { computeSeasonalMonthlyStats } from './months'
import { seasonsOf } from './seasons'

/** The seasons of a request and their months. The present year moves with the market. */
export function useSeasons(request: () => SeasonalRequest | undefined) {
  const keys = () => request()?.legs.map(keyOf) ?? []
  const history = useLoad(
    () => request() && { symbols: keys(), startDate: request()!.timeRange[0] },
    ({ symbols, startDate }) => Promise.all(symbols.map((key) => loadHistory(key, startDate))),
  )
  const days = useDayQuotes(keys, { reload: history.reload })

  const results = computed(() => {
    const [asked, loaded] = [request(), history.data.value]
    // Legs and histories are matched by position, so a differing number of histories cannot belong
    // to this request.
    if (!asked || loaded?.length !== asked.legs.length) return undefined
    const present = keys().map((key) => days.get(key))
    const histories = loaded.map((bars, leg) => withDay(bars, present[leg]))
    const seasons = seasonsOf(histories, asked.calculateType, asked.timeRange)
    if (!seasons.years.length) return undefined
    // A leg without a quote counts as 0, so one quoted leg is enough to give the date.
    const liveDate = Math.max(...present.map((day) => day?.date ?? 0))
    return { seasons, stats: computeSeasonalMonthlyStats(seasons, asked.timeRange, liveDate) }
  })

  // Histories can be loaded and still give no season with a value; that reads as 'empty', not
  // 'ready'.
  const state = computed(() =>
    history.state.value === 'ready' && !results.value ? 'empty' : history.state.value,
  )
  return { results, state, reload: history.reload }
}

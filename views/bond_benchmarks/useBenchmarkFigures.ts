/*
 * Quote events do not touch the figures directly: they ask the schedule for a repaint, which reads
 * the quotes of all benchmarks afresh. A change of the benchmarks themselves skips the schedule
 * and updates at once.
 */
import { onScopeDispose, shallowRef, watch } from 'vue'
import { isEqual } from '@/app_shell/utils/objects'
import { paintSchedule } from '@/components/common/table/paintSchedule'
import { useViewActivity } from '@/components/common/viewActivity'
import { keyOf } from '@/dictionaries/identity/securities'
import { useLiveQuotes } from '@/market_data/live/useLiveQuotes'
import { figuresOf, type Benchmark, type BenchmarkFigures } from './benchmarks'

/** The live figures of some benchmarks, in their order. They change eight times a second at most, and only for a reason. */
export function useBenchmarkFigures(benchmarks: () => readonly (Benchmark | undefined)[]) {
  const figures = shallowRef<BenchmarkFigures[]>([])
  const schedule = paintSchedule(update)
  onScopeDispose(schedule.cancel)

  const view = useViewActivity()
  const quotes = useLiveQuotes(
    () => benchmarks().flatMap((one) => (one?.code ? keyOf(one.code) : [])),
    {
      active: () => view.isActive,
      onQuotes: schedule.request,
      onForgotten: schedule.request,
    },
  )

  function update() {
    // A gap or a benchmark without a code gives an empty record, so figures[i] still belongs to
    // benchmarks()[i].
    const next = benchmarks().map((one) =>
      one?.code ? figuresOf(one, quotes.get(keyOf(one.code))) : {},
    )
    // The ref is shallow, so only a new array wakes its readers, and equal figures must not
    // replace it.
    if (!isEqual(next, figures.value)) figures.value = next
  }
  watch(benchmarks, update, { immediate: true })

  return figures as Readonly<typeof figures>
}

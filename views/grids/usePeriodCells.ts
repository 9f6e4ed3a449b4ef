import { computed } from 'vue'
import { useStored } from '@/app_shell/storage/useStored'
import { periodName } from '@/components/quotes/charts/period_bar/periodList'
import { cellCount, choiceOf, type GridShape, type PeriodChoice } from './grid'

/** The periods that a grid begins with, by the number of its cells. */
const usualPeriods: Partial<Record<number, number[]>> = {
  9: [-1, 1, 2, 3, 4, 5, 6, 7, 8],
  6: [-1, 2, 3, 6, 7, 8],
  4: [-1, 2, 6, 7],
  3: [-1, 6, 7],
  2: [-1, 6],
}

const cellOf = (value: number) => ({ ...choiceOf(value), periodListDataShow: false })

/** The shape of the grid of periods, and the period of each cell: remembered for each number of cells. */
export function usePeriodCells() {
  const ranks = useStored<GridShape>(
    'multicycle.ranks',
    { lineClick: 2, columnClick: 3 },
    { accepts: (shape) => cellCount(shape) in usualPeriods },
  )
  const periodAll = useStored<Partial<Record<string, PeriodChoice[]>>>('multicycle.periodlist', {})

  const count = computed(() => cellCount(ranks.value))
  const member = computed(() => `periodlist${count.value}`)
  const periods = computed(() =>
    usualPeriods[count.value]!.map((usual, index) => {
      const stored = periodAll.value[member.value]?.[index]?.value
      // The cell of the day stays what it is.
      return usual > 0 && stored && stored > 0 && periodName(stored) ? stored : usual
    }),
  )

  function setPeriod(index: number, code: number) {
    const cells = periods.value.with(index, code).map(cellOf)
    periodAll.value = { ...periodAll.value, [member.value]: cells }
  }

  return { ranks, periods, setPeriod }
}

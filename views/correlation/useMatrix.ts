/*
 * Computes a coefficient for each pair of row and column and paints the cells as answers come.
 * Each refresh makes its own Correlations, and being the one in `correlations` marks it as the
 * newest, so a slower older refresh cannot paint over it. A new subject must lay out waiting cells
 * before it refreshes, since the refresh writes into a copy of them.
 */
import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import type { BarRange } from '@/components/analysis/parameters'
import { useRangeRefresh } from '@/components/analysis/useRangeRefresh'
import { useNewTries } from '@/components/common/load/useNewTries'
import { useReachable } from '@/components/common/load/useReachable'
import { useViewActivity } from '@/components/common/viewActivity'
import { isRefusal } from '@/market_data/requests/refused'
import { cellOf, failedCell, refusedCell, waitingCell, type MatrixCellRecord } from './cells'
import { createCorrelations, type Correlations } from './correlations'

export interface MatrixSubject extends BarRange {
  /** Keys of securities. */
  rows: string[]
  columns: string[]
}

/** The cells of a matrix, filled as the bars come. Another subject empties them; a refresh leaves them until it knows better. */
export function useMatrix(subject: () => MatrixSubject) {
  const cells = shallowRef<MatrixCellRecord[][]>([])
  /** What the newest refresh computes: a chart that takes its bars from here shows what the cells were made of. */
  const correlations = shallowRef<Correlations>()
  const isComputing = shallowRef(false)
  let frame: number | undefined

  function cancelPaint() {
    if (frame !== undefined) cancelAnimationFrame(frame)
    frame = undefined
  }

  async function refresh() {
    const { rows, columns, ...range } = subject()
    const own = (correlations.value = createCorrelations(range))
    const grid = cells.value.map((line) => [...line])
    const isNewest = () => correlations.value === own
    function paint() {
      cancelPaint()
      // Another copy, because a shallowRef only notices a new value and later answers still write
      // into `grid`.
      cells.value = grid.map((line) => [...line])
    }

    // A frame left by the previous refresh would paint that one's grid.
    cancelPaint()
    isComputing.value = true
    await Promise.all(
      rows.flatMap((row, i) =>
        columns.map(async (column, j) => {
          // A rejection becomes a cell here, so one lost security does not end the wait for the
          // others.
          grid[i]![j] = await own
            .getCorrelationCoefficient(row, column)
            .then(cellOf, (error) => (isRefusal(error) ? refusedCell : failedCell))
          // Answers that come before the pending frame share it.
          if (isNewest()) frame ??= requestAnimationFrame(paint)
        }),
      ),
    )
    // The newer refresh is still at work and will reset `isComputing` itself.
    if (!isNewest()) return
    paint()
    isComputing.value = false
  }

  // Compared as text, so a new object with the same content does not empty the cells.
  watch(
    () => JSON.stringify(subject()),
    () => {
      const { rows, columns } = subject()
      cells.value = rows.map(() => columns.map(() => waitingCell))
      void refresh()
    },
    { immediate: true },
  )

  const holds = (cell: MatrixCellRecord) => cells.value.some((line) => line.includes(cell))
  const hasFailed = computed(() => holds(failedCell))
  const view = useViewActivity()
  useRangeRefresh(subject, refresh, () => view.isActive)
  // Coming back also asks again for what was refused, which the repeated tries below leave alone.
  watch(useReachable(), (isBack) => isBack && (hasFailed.value || holds(refusedCell)) && refresh())
  useNewTries(() => hasFailed.value && !isComputing.value, refresh)
  onScopeDispose(cancelPaint)

  return { cells, correlations, isComputing, hasFailed, refresh }
}

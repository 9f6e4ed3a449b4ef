import { shallowRef, watch, type ShallowRef } from 'vue'
import { isEqual } from '@/app_shell/utils/objects'
import type { ExrightsMarker } from '@/chart_engine/container/exrightsMarkers'
import type { TitleResult } from '@/chart_engine/title/chartTitle'
import type { EngineChart } from '../frame/useEngineChart'
import type { ChartProps } from '../hub/types'

/** The title of a window: its indicator, and where there is room beside its name. */
export interface IndexTitle {
  windowIndex: number
  indexType: string
  position: { x: number; y: number }
}

/** What the main title leaves free for its arrow, in px. */
const ARROW_ROOM = 20

/** The engine tells with every frame; the page hears of changes alone. */
function change<T>(held: ShallowRef<T>, value: T) {
  if (!isEqual(held.value, value)) held.value = value
}

/** The places in a chart of bars at which the page shows something: its titles and the "S" under the pointer. */
export function useChartMarks(props: Readonly<ChartProps>, chart: EngineChart) {
  const mainTitle = shallowRef<IndexTitle['position']>()
  const titles = shallowRef<IndexTitle[]>([])
  const exrights = shallowRef<ExrightsMarker>()

  const titleOf = ({ Identify, position: { x, y } }: TitleResult): IndexTitle => ({
    windowIndex: Identify,
    indexType: chart.engine?.REDarorContainer?.WindowIndex[Identify]?.ID ?? '',
    position: { x, y: y + 1 },
  })

  chart.listen({
    DRAW_TITLE({ x, y, show }: IndexTitle['position'] & { show: boolean }) {
      change(mainTitle, show ? { x, y: y + 1 } : undefined)
      return ARROW_ROOM
    },
    DRAW_INDEX_TITLE: (drawn: TitleResult[]) => change(titles, drawn.map(titleOf)),
    MOVE_TO_EXRIGHTS_INFO: (marker?: ExrightsMarker) => change(exrights, marker),
  })
  watch(
    () => props.stockCodeKey,
    () => (exrights.value = undefined),
  )
  return { mainTitle, titles, exrights }
}

export type ChartMarks = ReturnType<typeof useChartMarks>

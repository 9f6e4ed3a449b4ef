/*
 * Turns a component's props and a list of lines into the one reactive subject that the loaders of
 * days and ticks read. Missing props get defaults here, so the loaders need not handle them.
 */
import { computed, reactive } from 'vue'
import { useViewActivity } from '@/components/common/viewActivity'
import { NO_SECURITY, type StockCodeKey } from '@/contract/security'
import { Feature } from '@/dictionaries/features'
import { keyOf } from '@/dictionaries/identity/securities'
import type { ChartProps } from '../hub/types'
import { dressLines, type DressedLine } from './lines'
import type { SeriesLine } from './types'

/** What a chart of lines is about. */
export interface SeriesSubject extends Readonly<ChartProps> {
  /** The security's key text; empty without one, and the chart is idle. */
  readonly key: string
  readonly lines: readonly DressedLine[]
  readonly precision?: number
}

interface Given {
  stockCodeKey?: StockCodeKey
  precision?: number
  featureType?: number
  isActive?: boolean
}

export function useSeriesSubject(
  props: Readonly<Given>,
  lines: () => readonly SeriesLine[],
  colors: string,
): SeriesSubject {
  const view = useViewActivity()
  // `reactive` unwraps the computed values, so `subject.lines` reads as a plain list and still
  // follows the props. Destructuring takes a snapshot, so readers do it inside the function that
  // needs the values. The chart is active only while its view is, and unless the prop says false.
  return reactive({
    stockCodeKey: computed(() => props.stockCodeKey ?? NO_SECURITY),
    key: computed(() => (props.stockCodeKey?.prod_code ? keyOf(props.stockCodeKey) : '')),
    lines: computed(() => dressLines(lines(), colors)),
    precision: computed(() => props.precision),
    featureType: computed(() => props.featureType ?? Feature.SecurityGrid),
    isActive: computed(() => view.isActive && props.isActive !== false),
    isShown: true,
  })
}

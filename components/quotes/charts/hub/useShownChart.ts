import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { useChartStore } from '@/app_shell/store/chart'
import { barPeriodOf } from '../menus/classes'
import { chartKindOf } from './chartKinds'
import { hasOwnPeriod, Period } from './periods'
import type { ChartHubProps, ChartKind } from './types'

/** Charts that end when they are left. */
const bondKinds: readonly ChartKind[] = [
  'BONDTICKCHART',
  'DBONDTICK',
  'BONDKLINECHART',
  'DBONDKLINE',
]

type Shown = Required<Pick<ChartHubProps, 'stockCodeKey' | 'currentType' | 'featureType'>>

/** Which chart a screen shows, and which ones it has shown before. */
export function useShownChart(props: Readonly<Shown>) {
  const store = useChartStore()

  /** Until another security is complete, the last one stays. */
  const security = shallowRef(props.stockCodeKey)
  watch(
    () => props.stockCodeKey,
    (next) => {
      if (next.prod_code) security.value = next
    },
  )

  /** Both kinds of periods remember what was chosen last. */
  const trendPeriod = ref<number>(Period.Minutes)
  const ownKlinePeriod = ref<number>(Period.Day)
  watch(
    () => props.currentType,
    (code) => {
      if (code > 0) ownKlinePeriod.value = code
      else trendPeriod.value = code
    },
    { immediate: true },
  )
  const klinePeriod = computed(() => {
    const isOwn = hasOwnPeriod(props.featureType)
    return barPeriodOf(security.value, isOwn ? ownKlinePeriod.value : store.periodKlineIntegrated)
  })

  const kind = computed(() => {
    const { currentType: period, featureType } = props
    return chartKindOf({ security: security.value, period, featureType })
  })
  /** A chart is made when it is first shown, and then stays. */
  const opened = reactive(new Set<ChartKind>())
  watch(
    kind,
    (shown, before) => {
      if (before && bondKinds.includes(before)) opened.delete(before)
      if (shown) opened.add(shown)
    },
    { immediate: true },
  )

  return { security, trendPeriod, klinePeriod, kind, opened }
}

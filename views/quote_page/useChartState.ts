import { computed, ref, shallowRef } from 'vue'

const DAY_BARS = 6

/** What the charts last said of themselves. */
export function useChartState() {
  const chartType = ref('TREND')
  const reported = ref<number>()
  const cursor = shallowRef<Readonly<Record<string, unknown>>>({})
  return {
    chartType,
    /** The period of the bars; days while the chart shows none. */
    period: computed(() =>
      reported.value === undefined || reported.value < 0 ? DAY_BARS : reported.value,
    ),
    setPeriod: (code: number) => (reported.value = code),
    /** The record under the cursor. */
    columnData: computed(() => ({ ...cursor.value, periodType: reported.value })),
    setColumnData: (record: Record<string, unknown>) => (cursor.value = record),
  }
}

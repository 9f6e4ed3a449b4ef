import { computed, ref, watch, type ShallowRef } from 'vue'
import type { EChartsType } from 'echarts/core'

const steps: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 }

interface AxisPointerEvent {
  dataIndex?: number
}

interface CursorOptions {
  rest?: () => number | undefined
  seriesAt?: (index: number) => number
}

/**
 * The index of the point on a plot's axis that pointer or arrow keys have chosen; that of `rest`, or the last one,
 * while the user is elsewhere.
 */
export function usePlotCursor(
  plot: ShallowRef<EChartsType | undefined>,
  count: () => number,
  { rest, seriesAt }: CursorOptions = {},
) {
  const held = ref<number>()
  const index = computed(() => Math.min(held.value ?? rest?.() ?? Infinity, count() - 1))
  // Who stands on the newest point goes on with it.
  watch(count, (now, before) => {
    if (held.value === before - 1) held.value = now ? now - 1 : undefined
  })

  /** The plot answers a tip with the nearest point, which may be another one at the same position. */
  let isShowing = false

  /** Every new option takes the tip away. */
  function showTip() {
    if (held.value === undefined) return
    const dataIndex = index.value
    isShowing = true
    plot.value?.dispatchAction({
      type: 'showTip',
      seriesIndex: seriesAt?.(dataIndex) ?? 0,
      dataIndex,
    })
    isShowing = false
  }

  function onKey(event: KeyboardEvent) {
    const step = steps[event.key]
    if (!step || !count()) return
    event.preventDefault()
    event.stopPropagation()
    held.value = Math.max(0, Math.min(index.value + step, count() - 1))
    showTip()
  }

  function release() {
    held.value = undefined
    plot.value?.dispatchAction({ type: 'updateAxisPointer', currTrigger: 'leave' })
  }

  watch(plot, (shown, _, onCleanup) => {
    if (!shown) return
    shown.on('updateAxisPointer', (event) => {
      if (!isShowing) held.value = (event as AxisPointerEvent).dataIndex ?? held.value
    })
    const area = shown.getDom()
    const listening = new AbortController()
    area.tabIndex = 0
    area.addEventListener('keydown', onKey, listening)
    area.addEventListener('mouseleave', release, listening)
    onCleanup(() => listening.abort())
  })

  return { index, showTip, onKey }
}

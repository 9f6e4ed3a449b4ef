/*
 * Turns the chart's frame info, given in the chart area's own coordinates, into an offset and a
 * height beside a panel. Frames from the hub pass through follow, and a resized or reactivated
 * panel runs it again on the frame that the hub holds.
 */
import { onScopeDispose, shallowRef, watch } from 'vue'
import { isEqual } from '@/app_shell/utils/objects'
import { useElementSize } from '@/components/common/useElementSize'
import { useViewActivity } from '@/components/common/viewActivity'
import { type KlineFrameInfo, klineInfoHub } from '../../charts/indicators/klineInfoHub'

/** The prices that the chart of bars shows, and where they stand below the top of a panel beside it. */
export function usePriceAxis(panel: () => Element | null) {
  const axis = shallowRef<Omit<KlineFrameInfo, 'area'> & { top: number; height: number }>()
  const view = useViewActivity()

  function follow({ sPoint = 0, ePoint = 0, area, ...prices }: KlineFrameInfo) {
    const own = panel()
    if (!own || !area || !view.isActive) return
    const top = area.getBoundingClientRect().top + ePoint - own.getBoundingClientRect().top
    const now = { ...prices, top, height: sPoint - ePoint }
    // An equal object would still wake the watchers, as a shallow ref compares by identity.
    if (!isEqual(now, axis.value)) axis.value = now
  }

  const slot = klineInfoHub.subscribe(follow)
  onScopeDispose(() => void slot.then(klineInfoHub.unSubscribe))
  watch([useElementSize(panel), () => view.isActive], () => follow(klineInfoHub.klineInfo))
  return axis
}

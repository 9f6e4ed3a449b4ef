import { onScopeDispose, watch } from 'vue'
import { isSetZoom } from '@/app_shell/flags'
import { useRootStore } from '@/app_shell/store/root'
import { zuf } from '@/app_shell/zuf'

/** Shows the window as large as the user has chosen. */
export function useZoom() {
  const store = useRootStore()
  if (!isSetZoom) return
  watch(
    () => store.zoomRatio,
    (ratio) => void zuf.api.platform.setZoomFactor(ratio),
    { immediate: true },
  )
  // The sign-in page, which this window may show next, has a fixed size.
  onScopeDispose(() => void zuf.api.platform.setZoomFactor(1))
}

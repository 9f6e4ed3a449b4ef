import { watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { zuf } from '@/app_shell/zuf'
import { openTab } from '../tabs'

/** Opens the page that shows what embedded pages may call, where the installation asks for it. */
export function useDemoPage() {
  if (!zuf.api.client.settings.showDemoPage) return
  const common = useCommonStore()
  const url = `${location.origin}/zuf-same-origin-demo`
  // Once the window has started, so that the home tab stands first.
  watch(
    () => common.loadingStatus === 3,
    (hasStarted) => hasStarted && openTab({ isThird: true, title: '同源ZUF示例', url }),
    { immediate: true },
  )
}

import { watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'

/** Calls back when the servers can be asked again after the network was gone. */
export function useBackOnline(callback: () => unknown) {
  const common = useCommonStore()
  watch(
    () => common.networkStatus === 'ONLINE',
    (isBack) => isBack && callback(),
  )
}

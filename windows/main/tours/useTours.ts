import { onScopeDispose, watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { closeDialog, openDialog } from '../dialogs/openDialog'
import { dueTours, resetTours } from '../menus/model/firstLogin'
import { readSignIn } from '../rights/authorities'
import { useTopics } from '../topics/useTopics'

/** Runs the tours that are due, once the window has started and its header can be seen. */
export function useTours() {
  const common = useCommonStore()
  watch(
    () => (common.loadingStatus === 3 ? dueTours.value : undefined),
    (tours) => tours?.length && openDialog('tour', { tours }),
  )
  const stop = () => closeDialog('tour')
  useTopics({
    'tour/stop': stop,
    'tour/complete': stop,
    'vyr/tour/reset': async () => resetTours((await readSignIn()).userInfo.userId),
  })
  onScopeDispose(() => (dueTours.value = []))
}

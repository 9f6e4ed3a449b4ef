import { onScopeDispose } from 'vue'
import { zuf } from '@/app_shell/zuf'
import { closeTab } from '../tabs'

/** Closes the tabs of views that may keep unsaved changes. None does so yet, so nobody is asked. */
export function useUnsavedChanges() {
  const close = ({ id }: { id: string }) => void closeTab(id, { force: true, isPart: true })
  const slot = zuf.channel.subscribe('vyr/main/tab/delete', close)
  onScopeDispose(() => zuf.channel.unSubscribe('vyr/main/tab/delete', slot))
}

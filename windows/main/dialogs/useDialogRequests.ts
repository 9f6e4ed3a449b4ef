import { onScopeDispose, watch } from 'vue'
import { useQuotesStore } from '@/app_shell/store/quotes'
import { zuf } from '@/app_shell/zuf'
import { openDialog, openDialogs } from './openDialog'

/** Screens ask for some dialogs without knowing the main window. */
export function useDialogRequests() {
  const quotes = useQuotesStore()
  watch(
    () => quotes.showNewPlate,
    (settings) => {
      if (!openDialogs.has('watchListGroups')) void openDialog('watchListGroups', settings)
    },
  )
  const slot = zuf.channel.subscribe('openWarning', (request) => void openDialog('alerts', request))
  onScopeDispose(() => {
    zuf.channel.unSubscribe('openWarning', slot)
    openDialogs.clear()
  })
}

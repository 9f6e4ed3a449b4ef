import { onScopeDispose, watch } from 'vue'
import { useQuotesStore } from '@/app_shell/store/quotes'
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
  onScopeDispose(() => openDialogs.clear())
}

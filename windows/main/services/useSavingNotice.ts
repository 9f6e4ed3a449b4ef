import { watch } from 'vue'
import { isWeb } from '@/app_shell/flags'
import { unsavedChanges } from '@/app_shell/records/recordsOf'
import { telling } from '@/components/common/dialogs/notices'
import { useListener } from '@/components/common/useListener'

/** In ms. A change takes two answers: with a server far away the notice would flicker at each one. */
const USUAL = 1_000

/**
 * Says so while the record service has not answered for what the user has changed. Nobody leaves by mistake meanwhile: the
 * terminal asks at its end, and a browser before it closes the tab.
 */
export function useSavingNotice() {
  let end: (() => void) | undefined
  watch(unsavedChanges, (count) => {
    if (!count) {
      end?.()
      end = undefined
    } else if (!end) {
      const untilSaved = () => new Promise<void>((saved) => (end = saved))
      void telling('正在保存…', untilSaved, USUAL)
    }
  })
  if (isWeb)
    useListener(window, 'beforeunload', (event) => {
      if (unsavedChanges.value) event.preventDefault()
    })
}

import { watch } from 'vue'
import { unsavedChanges } from '@/app_shell/records/recordsOf'
import { telling } from '@/components/common/dialogs/notices'

/** Says so while the record service has not answered for what the user has changed. */
export function useSavingNotice() {
  let end: (() => void) | undefined
  watch(unsavedChanges, (count) => {
    if (!count) {
      end?.()
      end = undefined
    } else if (!end) void telling('正在保存…', () => new Promise<void>((saved) => (end = saved)))
  })
}

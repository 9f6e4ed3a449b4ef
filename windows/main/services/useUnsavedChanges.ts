import { onScopeDispose } from 'vue'
import { arbitrageTemplateService } from '@/app_shell/records/arbitrageTemplates'
import { storage } from '@/app_shell/storage/pageStorage'
import {
  ARBITRAGE_ANALYSIS,
  editedLists,
  type ListEntry,
  saveEdit,
} from '@/app_shell/storage/unsavedEdits'
import { zuf } from '@/app_shell/zuf'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { openDialog } from '../dialogs/openDialog'
import { closeTab } from '../tabs'

async function saveTemplates() {
  if (!(await arbitrageTemplateService.updateAllTabs()))
    showMessageBox({ message: '套利模板未能保存，请稍后重试。' })
}

function askBeforeClosing({ id, codes: [code = ''] }: { id: string; codes: string[] }) {
  if (code === ARBITRAGE_ANALYSIS) void saveTemplates()
  const close = () => void closeTab(id, { force: true, isPart: true })
  const list = editedLists[code]
  const edit = list && storage.get<ListEntry>(list.unsavedKey)
  if (!edit) return close()

  void openDialog('saveChanges', {
    prompt: list.prompt,
    onAnswer(isSaved) {
      if (isSaved) saveEdit(list, edit)
      close()
      storage.set(list.unsavedKey, null)
    },
  })
}

/** Closes the tabs of views that may keep unsaved changes, and first asks whether to save those. */
export function useUnsavedChanges() {
  const slot = zuf.channel.subscribe('vyr/main/tab/delete', askBeforeClosing)
  onScopeDispose(() => zuf.channel.unSubscribe('vyr/main/tab/delete', slot))
}

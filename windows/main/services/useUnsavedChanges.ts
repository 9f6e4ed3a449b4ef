import { storage } from '@/app_shell/storage/pageStorage'
import {
  type EditedList,
  editedLists,
  type ListEntry,
  saveEdit,
} from '@/app_shell/storage/unsavedEdits'
import { inTurn } from '@/app_shell/utils/inTurn'
import { useTopic } from '@/components/common/useTopic'
import { openDialog } from '../dialogs/openDialog'
import { closeTab, selectTab, tabList } from '../tabs'

const close = (id: string) => void closeTab(id, { force: true, isPart: true })

async function ask(id: string, list: EditedList, edit: ListEntry) {
  const before = tabList.selectedId.value
  selectTab(id)
  await new Promise<void>((onClose, onFailure) => {
    function onAnswer(isSaved: boolean) {
      // Written together with what is saved: an edit that is back after a crash would be asked about again.
      storage.set(list.unsavedKey, null)
      if (isSaved) saveEdit(list, edit)
      close(id)
    }
    const { prompt } = list
    openDialog('saveChanges', { prompt, onAnswer, onClose }).catch(onFailure)
  })
  if (before) selectTab(before)
}

/** Closes the tabs of views that may keep unsaved changes, and first asks whether to save those. */
export function useUnsavedChanges() {
  /** Whoever closes several tabs is asked about one after the other, and sees which one it is about. */
  const askInTurn = inTurn(ask)
  /** Tabs whose question waits, or is open: a second press on "close" asks no second one. */
  const asked = new Set<string>()

  function askBeforeClosing({ id, codes: [code = ''] }: { id: string; codes: string[] }) {
    const list = editedLists[code]
    const edit = list && storage.get<ListEntry>(list.unsavedKey)
    if (!edit) return close(id)
    if (asked.has(id)) return
    asked.add(id)
    void askInTurn(id, list, edit).finally(() => asked.delete(id))
  }

  useTopic('vyr/main/tab/delete', askBeforeClosing)
}

import { showUserSkin } from '@/windows/auxiliary/appearance'
import { ownWindow } from '@/windows/auxiliary/ownWindow'
import FileQuestionWindow from '@/windows/files/FileQuestionWindow.vue'
import { mountAuxiliary } from './auxiliary/mount'

void showUserSkin().finally(() => {
  mountAuxiliary(FileQuestionWindow)
  // Until now it would be an empty white one.
  void ownWindow.show()
})

import { showUserSkin } from '@/windows/auxiliary/appearance'
import { ownWindow } from '@/windows/auxiliary/ownWindow'
import FileQuestionWindow from '@/windows/files/FileQuestionWindow.vue'
import { mountAuxiliary } from './auxiliary/mount'

void showUserSkin().finally(() => {
  mountAuxiliary(FileQuestionWindow)
  // The window would have been an empty white one until now.
  void ownWindow.show()
})

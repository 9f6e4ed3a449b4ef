import { showUserSkin } from '@/windows/detached/colours'
import FileQuestionWindow from '@/windows/files/FileQuestionWindow.vue'
import { mountAuxiliary } from './auxiliary/mount'

void showUserSkin().finally(() => mountAuxiliary(FileQuestionWindow))

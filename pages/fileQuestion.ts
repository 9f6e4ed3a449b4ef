import FileQuestionWindow from '@/windows/files/FileQuestionWindow.vue'
import { mountAuxiliary } from './auxiliary/mount'

mountAuxiliary(FileQuestionWindow)

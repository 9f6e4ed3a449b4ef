/*
 * Boots the notice window's page through the shared auxiliary mount.
 */
import NoticeWindow from '@/windows/notice/NoticeWindow.vue'
import { mountAuxiliary } from './auxiliary/mount'

mountAuxiliary(NoticeWindow)

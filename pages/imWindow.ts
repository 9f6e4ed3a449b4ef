/*
 * Boots the chat window's page through the shared auxiliary mount.
 */
import ChatWindow from '@/windows/chat/ChatWindow.vue'
import { mountAuxiliary } from './auxiliary/mount'

mountAuxiliary(ChatWindow)

/*
 * Boots the detached window's page through the shared auxiliary mount.
 */
import NewWindowView from '@/windows/detached/NewWindowView.vue'
import { mountAuxiliary } from './auxiliary/mount'

mountAuxiliary(NewWindowView)

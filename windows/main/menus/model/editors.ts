import { computed, ref } from 'vue'
import { getSignedInUser } from '@/app_shell/storage/userStorage'
import { findFunction } from '../../rights/authorities'
import { openFunction } from '../../tabs'
import { userMarks } from './userMarks'

/** The pages in which users shape their menus and their home page are functions of their own. */
const editorFunction = (prefix: string) =>
  computed(() => findFunction(({ functionCode }) => String(functionCode).startsWith(prefix)))

const menuEditor = editorFunction('SJBCJCD')
const homeEditor = editorFunction('KWNTPRDA')

export const hasMenuFunction = computed(() => !!menuEditor.value)
export const hasHomeFunction = computed(() => !!homeEditor.value)

/** There are scene menus that the user has not looked at in the editor. */
export const menuEditorHasNew = ref(false)

const lookedAt = userMarks('clickedUser')

export function markMenuEditor(userId: string, hasNewMenus: boolean) {
  if (hasNewMenus) lookedAt.remove(userId)
  menuEditorHasNew.value = !lookedAt.has(userId)
}

export async function openMenuEditor() {
  if (menuEditor.value) openFunction(menuEditor.value)
  const user = menuEditorHasNew.value && (await getSignedInUser())
  if (!user) return
  menuEditorHasNew.value = false
  lookedAt.add(user.userId)
}

export function openHomeEditor() {
  if (homeEditor.value) openFunction(homeEditor.value)
}

/*
 * Opens the two editors as dialogs and keeps the mark for scene menus not yet looked at. An
 * editor's prefix finds its function in the user's rights; that function decides whether the
 * editor is offered and supplies the parameter of its address. The mark is set by markMenuEditor
 * and cleared, for the stored user too, when the menu editor opens.
 */
import { computed, ref } from 'vue'
import { getSignedInUser } from '@/app_shell/storage/userStorage'
import { serverAddress } from '../../addresses/hosts'
import { openDialog } from '../../dialogs/openDialog'
import { findFunction } from '../../rights/authorities'
import { editorAddress } from './editorAddress'
import { closeLeftMenu } from './openMenu'
import { userMarks } from './userMarks'

/** The pages in which users shape their menus and their home page are functions of their own. */
const editors = {
  menu: {
    prefix: 'SJBCJCD',
    path: '/custom-home/#/scene-menu',
    title: '场景菜单',
    width: 896,
    height: 540,
  },
  home: {
    prefix: 'KWNTPRDA',
    path: '/custom-home/#/homeList',
    title: '自定义首页',
    width: 1000,
    height: 723,
  },
}

type Editor = typeof editors.menu

const functionOf = ({ prefix }: Editor) =>
  findFunction(({ functionCode }) => String(functionCode).startsWith(prefix))

export const hasMenuFunction = computed(() => !!functionOf(editors.menu))
export const hasHomeFunction = computed(() => !!functionOf(editors.home))

function openEditor(editor: Editor) {
  const { path, title, width, height } = editor
  // A blank server address gives way to the window's own origin, so editorAddress has a base to
  // put paths behind.
  const site = serverAddress('Web').trim() || location.origin
  const url = editorAddress(functionOf(editor)?.functionParam ?? '', site, path)
  closeLeftMenu()
  void openDialog('webPage', { url, title, width, height })
}

/** There are scene menus that the user has not looked at in the editor. */
export const menuEditorHasNew = ref(false)

const lookedAt = userMarks('clickedUser')

export function markMenuEditor(userId: string, hasNewMenus: boolean) {
  if (hasNewMenus) lookedAt.remove(userId)
  // New menus have just removed the user's mark, so this yields true for them; otherwise it is
  // true only for a user without a stored mark.
  menuEditorHasNew.value = !lookedAt.has(userId)
}

export async function openMenuEditor() {
  openEditor(editors.menu)
  // The user is looked up only while the mark stands, and it stays if no user is found.
  const user = menuEditorHasNew.value && (await getSignedInUser())
  if (!user) return
  menuEditorHasNew.value = false
  lookedAt.add(user.userId)
}

export const openHomeEditor = () => openEditor(editors.home)

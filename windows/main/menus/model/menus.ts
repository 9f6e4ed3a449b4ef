import { computed, shallowRef, watch } from 'vue'
import { collectCaption, imFunctionCode } from '@/app_shell/functions/functionCodeTables'
import { useCommonStore } from '@/app_shell/store/common'
import { logFailure } from '@/app_shell/utils/logFailure'
import { inTurn } from '@/app_shell/utils/inTurn'
import { pause } from '@/app_shell/utils/timing'
import { zuf } from '@/app_shell/zuf'
import type { Authorities, MenuNode } from '@/contract/account'
import { openImWindow } from '../../dialogs/functionWindows'
import {
  functionByCode,
  functionByCommand,
  loadAuthorities,
  readSignIn,
  reloadAuthorities,
} from '../../rights/authorities'
import { useTopics } from '../../topics/useTopics'
import { markMenuEditor } from './editors'
import { favoritesOf, loadFavorites } from './favorites'
import { checkFirstLogin } from './firstLogin'
import { openHomeTab } from './homeTab'
import { recommendedOf, type Captioned } from './menuTree'
import { noteNewSceneMenus, readSceneMenus } from './sceneMenus'

/** The menus that the window offers; nothing until they are known. */
const menuTree = shallowRef<MenuNode[]>()

/** The titles of the menu row with their groups. The user's favourites come last. */
export const leftBars = computed<(Captioned & { menus?: MenuNode[] })[]>(() => {
  const bars = menuTree.value
  if (!bars) return []
  const favorites = { ...collectCaption.group, id: 'favorites', menus: favoritesOf(bars) }
  return [...bars, { ...collectCaption.menu, menus: [favorites] }]
})

export const topHoverMenuList = computed(() => recommendedOf(menuTree.value ?? []))

/** The home page shows the recommended entries too. */
watch(topHoverMenuList, (groups) => void zuf.api.favorite.updateChosenMenu(JSON.stringify(groups)))

const report = (task: string) => (error: unknown) => logFailure(task, error)

function grantData() {
  const common = useCommonStore()
  if (functionByCode('DATA5001')) common.setDebtDataPermission(true)
  if (functionByCode('DATA5002')) common.setStockDataPermission(true)
}

const getUserId = async () => (await readSignIn()).userInfo.userId

/** Answers whether the menus are the user's own choice. */
async function buildMenus(authorities: Authorities) {
  grantData()
  void loadFavorites()
  const chosen = await readSceneMenus(authorities).catch(
    report('The choice of scene menus cannot be read'),
  )
  menuTree.value = chosen ?? authorities.menus
  return !!chosen
}

const refreshMenus = inTurn(async () => {
  const authorities = await reloadAuthorities()
  if (await buildMenus(authorities)) await noteNewSceneMenus(authorities, await getUserId())
})

/** What the editor's page has stored may not yet be in the copy that a service reads from, in ms. */
const LAG = 3_000

async function followEditor() {
  const refresh = () => refreshMenus().catch(report('initMenus refresh failed'))
  await refresh()
  await pause(LAG)
  await refresh()
}

/** Opens the home tab and builds the menus from the user's rights. */
export async function initMenus() {
  useTopics({ 'vyr/menu/refresh': followEditor })

  const authorities = await loadAuthorities()
  openHomeTab(authorities)
  await buildMenus(authorities)
  if (functionByCommand(imFunctionCode)) void openImWindow(false)

  const userId = await getUserId()
  checkFirstLogin(userId)
  const hasNew = await noteNewSceneMenus(authorities, userId).catch(
    report('The scene menus of the last time cannot be read'),
  )
  markMenuEditor(userId, !!hasNew)
}

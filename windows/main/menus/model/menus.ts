import { computed, shallowRef, watch } from 'vue'
import { collectCaption, imFunctionCode } from '@/app_shell/functions/functionCodeTables'
import { getSignedInUser } from '@/app_shell/storage/userStorage'
import { useCommonStore } from '@/app_shell/store/common'
import { log } from '@/app_shell/utils/commonUtils'
import { zuf } from '@/app_shell/zuf'
import type { Authorities, MenuNode } from '@/contract/account'
import { openImWindow } from '../../dialogs/functionWindows'
import { findFunction, loadAuthorities, reloadAuthorities } from '../../rights/authorities'
import { markMenuEditor } from './editors'
import { favoritesOf, setCollectMenus } from './favorites'
import { checkAndMarkFirstLogin } from './firstLogin'
import { openHomeTab } from './homeTab'
import { inTurn } from './inTurn'
import { recommendedOf, type Captioned } from './menuTree'
import { noteNewSceneMenus, readSceneMenus } from './sceneMenus'

/** A title of the menu row with the groups of its drawer. */
export interface MenuBar extends Captioned {
  menus: MenuNode[]
}

/** The menus that the window offers; nothing until they are known. */
const menuTree = shallowRef<MenuNode[]>()

/** The user's favourites stand behind the menus. */
export const leftBars = computed<MenuBar[]>(() => {
  const bars = menuTree.value
  if (!bars) return []
  const favorites = { ...collectCaption.group, id: '', menus: favoritesOf(bars) }
  return [
    ...bars.map((bar) => ({ ...bar, menus: bar.menus ?? [] })),
    { ...collectCaption.menu, menus: [favorites] },
  ]
})

export const topHoverMenuList = computed(() => recommendedOf(menuTree.value ?? []))

/** The home page shows them too. */
watch(topHoverMenuList, (groups) => void zuf.api.favorite.updateChosenMenu(JSON.stringify(groups)))

const report = (task: string) => (error: unknown) =>
  log(`${task}: ${error instanceof Error ? error.message : String(error)}`, 'error')

function grantData() {
  const common = useCommonStore()
  const has = (code: string) => !!findFunction(({ functionCode }) => functionCode === code)
  if (has('DATA5001')) common.setDebtDataPermission(true)
  if (has('DATA5002')) common.setStockDataPermission(true)
}

/** Answers whether the menus are the user's own choice. */
async function buildMenus(authorities: Authorities) {
  grantData()
  void zuf.api.fin.collect
    .initCollect()
    .then(setCollectMenus)
    .catch(report('The favourite menus cannot be read'))
  const chosen = await readSceneMenus(authorities).catch(
    report('The choice of scene menus cannot be read'),
  )
  menuTree.value = chosen ?? authorities.menus
  return !!chosen
}

const refreshMenus = inTurn(async () => {
  const authorities = await reloadAuthorities()
  const user = await getSignedInUser()
  if ((await buildMenus(authorities)) && user) await noteNewSceneMenus(authorities, user.userId)
})

/** Opens the home tab and builds the menus from the user's rights. */
export async function initMenus() {
  const refresh = () => refreshMenus().catch(report('initMenus refresh failed'))
  void zuf.api.platform.subscribe('vyr/menu/refresh', refresh)

  const authorities = await loadAuthorities()
  openHomeTab(authorities)
  await buildMenus(authorities)
  if (findFunction(({ functionCmd }) => functionCmd === imFunctionCode)) void openImWindow(false)

  const user = await getSignedInUser()
  if (!user) return
  checkAndMarkFirstLogin(user.userId)
  markMenuEditor(user.userId, await noteNewSceneMenus(authorities, user.userId))
}

import { shallowRef } from 'vue'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { logFailure } from '@/app_shell/utils/logFailure'
import { zuf } from '@/app_shell/zuf'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import type { MenuNode } from '@/contract/account'
import { entriesOf } from './menuTree'

/** The functions among the user's favourites, in their order. */
const collected = shallowRef<ReadonlySet<string>>(new Set())

const idOf = ({ functionId }: MenuNode) => String(functionId)

export const isCollected = (entry: MenuNode) => collected.value.has(idOf(entry))

/** The favourites that the user's menus still offer, each once. */
export function favoritesOf(bars: readonly MenuNode[]): MenuNode[] {
  const offered = new Map(entriesOf(bars).map((entry) => [idOf(entry), entry]))
  return [...collected.value].flatMap((id) => offered.get(id) ?? [])
}

/** The latest group comes first. */
async function readStored() {
  const groups = await zuf.api.fin.collect.getCollectionMenus()
  return new Set(groups.toReversed().flatMap(({ menus = [] }) => menus.map(idOf)))
}

/** Marks what the stored favourites hold. */
const setCollectMenus = async () => void (collected.value = await readStored())

export const loadFavorites = () =>
  zuf.api.fin.collect
    .initCollect()
    .then(setCollectMenus, (error) => logFailure('The favourite menus cannot be read', error))

let waiting = 0

/** The mark changes at once. A change that could not be stored loses it again, and its user is told. */
async function change(entry: MenuNode, isNowCollected: boolean) {
  const marks = new Set(collected.value)
  if (isNowCollected) marks.add(idOf(entry))
  else marks.delete(idOf(entry))
  collected.value = marks
  void usageTracker.trackCollectMenu({ ...entry, isCollected: isNowCollected })

  waiting++
  const { addCollectionMenus, removeCollectionMenus } = zuf.api.fin.collect
  try {
    await (isNowCollected ? addCollectionMenus(entry) : removeCollectionMenus(entry))
  } catch (error) {
    logFailure('The favourite menus could not be stored', error)
    showMessageBox({ message: '收藏未能保存，请稍后重试。' })
  }
  if (!--waiting) await setCollectMenus()
}

export function collectMenu(entry: MenuNode) {
  void zuf.api.sa.track({
    eventName: 'terminal_menuSubscribe',
    menu_id: entry.id,
    menu_third_cate: entry.menuCnCaption,
  })
  return change(entry, true)
}

export const cancelCollectMenu = (entry: MenuNode) => change(entry, false)

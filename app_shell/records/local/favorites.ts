/*
 * Keeps the favourites in page storage as a collection of at most one group. The key is asked for
 * on each call, so another user gets another list. A change is stored before it is announced.
 */
import type { MenuNode } from '@/contract/account'
import { fromJsonText } from '@/contract/kinds'
import type { FavoriteMenus } from '@/contract/services/market'
import { storage } from '../../storage/pageStorage'
import { zuf } from '../../zuf'
import { announceCollection, collectionOf } from '../favoriteCollection'
import { storedList } from './stored'

async function userKey() {
  const user = await zuf.api.user.userInfo()
  if (!user) throw new Error('The favourites need a sign-in')
  return fromJsonText(user).userInfo.userId
}

const collectionAt = (key: string) => storedList<MenuNode>(key) ?? []

async function change(menu: MenuNode, isWanted: boolean) {
  const key = await userKey()
  const favorites = collectionAt(key)[0]?.menus ?? []
  const rest = favorites.filter(({ menuCode }) => menuCode !== menu.menuCode)
  // A shorter rest means that the menu is there: with 2 of 3 left, adding has nothing to do and
  // removing goes on.
  if (rest.length < favorites.length === isWanted) return
  const next = isWanted ? [...favorites, menu] : rest
  // Without favourites the group goes too, and an empty list is stored.
  const collection = next.length ? collectionOf(next) : []
  await storage.keep(key, collection)
  announceCollection(collection)
}

/** The favourites of a build without the user-record service: the whole collection, under the user's id. */
export const localFavoriteMenus: FavoriteMenus = {
  initCollect: async () => announceCollection(collectionAt(await userKey())),
  getCollectionMenus: async () => collectionAt(await userKey()),
  addCollectionMenus: (menu) => change(menu, true),
  removeCollectionMenus: (menu) => change(menu, false),
}

import type { MenuNode } from '@/contract/account'
import { favoriteEventToHomePage } from '../embedded/pages'
import { collectCaption } from '../functions/functionCodeTables'
import { zuf } from '../zuf'

/** The favourites as a tree of menus: one group that holds them all. */
export const collectionOf = (favorites: MenuNode[]): MenuNode[] => [
  { ...collectCaption.menu, id: '', menus: favorites },
]

/** Tells the main process and the home page. */
export function announceCollection(collection: MenuNode[]) {
  void zuf.api.favorite.updateFavoriteMenu(JSON.stringify(collection))
  favoriteEventToHomePage()
}

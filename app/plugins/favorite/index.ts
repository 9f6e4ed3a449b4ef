/*
 * Holds two menus as converted JSON text: an update replaces the text and the getter answers with
 * the latest.
 */
import type { FavoritePlugin } from '@/contract/services/plugins'
import { known } from '../../runtime/bridge/members'
import { toChosenMenu, toFavoriteMenu } from './answers'

/**
 * Converting `[]` gives pages a valid empty list before the first update.
 */
const [getFavoriteMenu, setFavoriteMenu] = known(toFavoriteMenu('[]'))
const [getChosenMenu, setChosenMenu] = known(toChosenMenu('[]'))

export const favorite: FavoritePlugin = {
  updateFavoriteMenu: async (text) => setFavoriteMenu(toFavoriteMenu(text)),
  updateChosenMenu: async (text) => setChosenMenu(toChosenMenu(text)),
  getFavoriteMenu,
  getChosenMenu,
}

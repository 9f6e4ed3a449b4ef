/*
 * Keeps the user's favourite menus in one named record, as a list of short entries. When stored
 * records come in, the entries are joined with the functions and pictures of the sign-in, the list
 * in memory is replaced and the collection is announced. Adding and removing work on the stored
 * entries, not on that list, which is only what getCollectionMenus answers from. With isHQ, a
 * store that is imported on demand takes over.
 */
import type { FunctionData, MenuNode } from '@/contract/account'
import { recordsIn } from '@/contract/kinds'
import type { UserDataRecord } from '@/contract/server'
import type { FavoriteMenus } from '@/contract/services/market'
import { isHQ } from '../flags'
import { findSignIn } from '../network/signIn'
import { onFirstUse } from '../utils/onFirstUse'
import { announceCollection, collectionOf } from './favoriteCollection'
import { decodeBody, encodeBody } from './jsonBody'
import { recordsOf, type Stored } from './recordsOf'
import { families } from './request'

const RECORD = 'USER_FAVORITE'

interface FavoriteMenuEntry {
  menuName: string
  FunctionId?: number | string
  FunctionCode?: string
}

let favorites: MenuNode[] = []

const toEntry = ({ menuCnCaption, functionId, function: target }: MenuNode): FavoriteMenuEntry => ({
  menuName: menuCnCaption,
  FunctionId: functionId,
  FunctionCode: target?.functionCode,
})

/** The pictures of the user's menus, three levels deep, by function. */
function pictures(menus: readonly MenuNode[]) {
  const second = menus.flatMap(({ menus: children = [] }) => children)
  const third = second.flatMap(({ menus: children = [] }) => children)
  // Keys are texts, so 12 and "12" meet. A later menu with the same function replaces an earlier
  // one's picture, so the deepest level wins.
  return new Map(
    [...menus, ...second, ...third].map((menu) => [String(menu.functionId), menu.menuBigImage]),
  )
}

async function toMenus(entries: readonly FavoriteMenuEntry[]): Promise<MenuNode[]> {
  // Without a sign-in the entries still become menus, with a name but no picture or function.
  const { menus = [], functionDatas = [] } = (await findSignIn())?.authorities ?? {}
  const pictureOf = pictures(menus)
  const functions = new Map(functionDatas.map((each: FunctionData) => [String(each.id), each]))
  return entries
    .filter(({ FunctionId }) => FunctionId !== undefined)
    .map(({ menuName, FunctionId }) => ({
      id: FunctionId!,
      menuCnCaption: menuName,
      functionId: FunctionId,
      menuBigImage: pictureOf.get(String(FunctionId)),
      function: functions.get(String(FunctionId)),
    }))
}

const findRecord = (records: readonly UserDataRecord[]) =>
  records.find(({ name }) => name === RECORD)

/** Nothing where they cannot be read: writing would lose them. */
function entriesIn(stored: readonly UserDataRecord[]) {
  // A record without a value counts as an empty list, which is how begin makes it.
  const record = findRecord(stored)
  const entries = record?.value ? decodeBody(record) : []
  return Array.isArray(entries) ? recordsIn<FavoriteMenuEntry>(entries) : undefined
}

const records = recordsOf(families.favorites, async (stored) => {
  favorites = await toMenus(entriesIn(stored) ?? [])
  announceCollection(collectionOf(favorites))
})

const begin = async ({ records: stored, add }: Stored) =>
  findRecord(stored)?.id ?? (await add({ name: RECORD }))

/** Puts a menu among the favourites, or takes it from there, whatever else has become of them elsewhere. */
const change = (menu: MenuNode, isWanted: boolean) =>
  records.change(async (stored) => {
    // Compared as texts, since a stored id may be a number or a string.
    const isMenu = ({ FunctionId }: FavoriteMenuEntry) => `${FunctionId}` === `${menu.functionId}`
    function edit(record: UserDataRecord) {
      const entries = entriesIn([record])
      if (!entries) throw new Error('The stored favourites cannot be read and are left as they are')
      // Checked again on the record that update hands over, so a menu that is already there gets
      // no twin.
      if (entries.some(isMenu) === isWanted) return entries
      return isWanted ? [...entries, toEntry(menu)] : entries.filter((each) => !isMenu(each))
    }
    // Removing a menu when there is no record ends here, before begin would make one. Unreadable
    // entries give undefined, which equals neither choice, so edit gets to throw.
    if (entriesIn(stored.records)?.some(isMenu) === isWanted) return
    const fields = (record: UserDataRecord) => ({ name: RECORD, value: encodeBody(edit(record)) })
    await stored.update(await begin(stored), fields)
  })

/** The menus that the user has put among the favourites, in one record. */
const storedOnServer: FavoriteMenus = {
  async initCollect() {
    // The new record is not waited for.
    if (!findRecord(await records.load())) void records.begin(begin)
  },
  getCollectionMenus: async () => collectionOf(favorites),
  addCollectionMenus: (menu) => change(menu, true),
  removeCollectionMenus: (menu) => change(menu, false),
}

export const favoriteMenus = isHQ
  ? onFirstUse(storedOnServer, async () => (await import('./local/favorites')).localFavoriteMenus)
  : storedOnServer

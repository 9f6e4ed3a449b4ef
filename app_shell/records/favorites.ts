import type { FunctionData, MenuNode } from '@/contract/account'
import { recordsIn } from '@/contract/kinds'
import type { FavoriteMenus } from '@/contract/services/market'
import { isHQ } from '../flags'
import { findSignIn } from '../network/signIn'
import { onFirstUse } from '../utils/onFirstUse'
import { announceCollection, collectionOf } from './favoriteCollection'
import { decodeBody, encodeBody } from './jsonBody'
import { families, recordsOf } from './request'

const RECORD = 'USER_FAVORITE'

interface FavoriteMenuEntry {
  menuName: string
  FunctionId?: number | string
  FunctionCode?: string
}

const records = recordsOf(families.favorites)
let recordId: string | undefined
let favorites: MenuNode[] = []
/** The stored favourites could not be read: writing would lose them. */
let isUnreadable = false

const toEntry = ({ menuCnCaption, functionId, function: target }: MenuNode): FavoriteMenuEntry => ({
  menuName: menuCnCaption,
  FunctionId: functionId,
  FunctionCode: target?.functionCode,
})

/** The pictures of the user's menus, three levels deep, by function. */
function pictures(menus: readonly MenuNode[]) {
  const second = menus.flatMap(({ menus: children = [] }) => children)
  const third = second.flatMap(({ menus: children = [] }) => children)
  return new Map(
    [...menus, ...second, ...third].map((menu) => [String(menu.functionId), menu.menuBigImage]),
  )
}

async function toMenus(entries: readonly FavoriteMenuEntry[]): Promise<MenuNode[]> {
  const { menus = [], functionDatas = [] } = (await findSignIn())?.authorities ?? {}
  const pictureOf = pictures(menus)
  const functions = new Map(functionDatas.map((each: FunctionData) => [String(each.id), each]))
  return recordsIn(entries)
    .filter(({ FunctionId }) => FunctionId !== undefined)
    .map(({ menuName, FunctionId }) => ({
      id: FunctionId!,
      menuCnCaption: menuName,
      functionId: FunctionId,
      menuBigImage: pictureOf.get(String(FunctionId)),
      function: functions.get(String(FunctionId)),
    }))
}

const announce = () => announceCollection(collectionOf(favorites))

async function toggle(menu: MenuNode) {
  if (!recordId || isUnreadable) await storedOnServer.initCollect()
  if (isUnreadable) throw new Error('The stored favourites cannot be read and are left as they are')
  const rest = favorites.filter((each) => String(each.functionId) !== String(menu.functionId))
  const next = rest.length < favorites.length ? rest : [...favorites, menu]
  await records.update(recordId!, { name: RECORD, value: encodeBody(next.map(toEntry)) })
  favorites = next
  announce()
}

/** The menus that the user has put among the favourites, in one record. */
const storedOnServer: FavoriteMenus = {
  async initCollect() {
    const record = (await records.get()).find(({ name }) => name === RECORD)
    if (!record) {
      recordId = await records.add({ name: RECORD })
      return
    }
    recordId = String(record.id)
    const entries = decodeBody<FavoriteMenuEntry[]>(record)
    isUnreadable = !!record.value && !Array.isArray(entries)
    favorites = Array.isArray(entries) ? await toMenus(entries) : []
    announce()
  },
  getCollectionMenus: async () => collectionOf(favorites),
  addCollectionMenus: toggle,
  removeCollectionMenus: toggle,
}

export const favoriteMenus = isHQ
  ? onFirstUse(storedOnServer, async () => (await import('./local/favorites')).localFavoriteMenus)
  : storedOnServer

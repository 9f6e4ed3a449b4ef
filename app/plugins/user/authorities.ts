import type { Authorities, MenuNode } from '@/contract/account'
import { isRecord, recordsIn } from '@/contract/kinds'

const readMenus = (menus: unknown): MenuNode[] =>
  recordsIn<MenuNode>(menus).map((menu) => ({
    ...menu,
    menus: menu.menus ? readMenus(menu.menus) : undefined,
  }))

/** What can be read of a user's rights: the main window would stay empty over a damaged member of their lists. */
export function readAuthorities(sent: unknown): Authorities {
  const {
    menus,
    functionDatas,
    sceneMenus,
    functionCodes4ContentRights: codes,
    ...others
  } = isRecord(sent) ? sent : {}
  return {
    ...others,
    menus: readMenus(menus),
    functionDatas: recordsIn(functionDatas),
    sceneMenus: readMenus(sceneMenus),
    functionCodes4ContentRights: Array.isArray(codes) ? codes : undefined,
  }
}

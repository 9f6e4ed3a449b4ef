import type { FunctionData, MenuNode } from '@/contract/account'
import type { Shortcuts } from '@/contract/services/market'
import { entriesOf } from '../../main/menus/model/menuTree'

export type MenuRow = MenuNode & { function: FunctionData }

/** The entries that open a function, under the titles of the menu row. */
export const menuGroups = (bars: readonly MenuNode[]) =>
  bars
    .map((bar) => ({
      rootName: bar.menuCnCaption,
      subMenus: entriesOf([bar]).filter((entry): entry is MenuRow => !!entry.function),
    }))
    .filter(({ subMenus }) => subMenus.length)

/** Why a function cannot have a key; "" when it can. */
export function keyFault(key: string, functionCode: string, shortcuts: Shortcuts): string {
  if (!/^[\dA-Z]+$/.test(key)) return '请输入数字或字母'
  // The wizard lists hot keys first: this one would stand before a security.
  if (/^\d{6}$/.test(key)) return '六位数字是证券代码，不能用作快捷键'
  const holder = shortcuts[key]
  return holder && holder.menuId !== functionCode ? `该快捷键已被“${holder.desc}”使用` : ''
}

/*
 * Converts the account's menu groups, which come as JSON text, into the flat item lists of the
 * home page, again as JSON text.
 */
import type { MenuNode } from '@/contract/account'
import { toJsonText } from '@/contract/kinds'
import type { HomeMenuItem } from '@/contract/services/plugins'

type Group = Pick<MenuNode, 'menuEnCaption' | 'menus'>

/**
 * Entries without a function are dropped here, which is what lets `toItem` use `target!`.
 */
const itemsOf = (groups: Group[]) =>
  groups.flatMap(({ menus = [] }) => menus).filter((menu) => menu.function)

const toItem = ({ menuCnCaption, menuBigImage = '', function: target }: MenuNode) => ({
  MenuName: menuCnCaption,
  IconUrl: menuBigImage,
  FunctionCode: target!.functionCode,
  FunctionParam: target!.functionParam,
})

/**
 * Without a `Collect` group the answer is an empty list.
 */
export function toFavoriteMenu(text: string) {
  const groups = JSON.parse(text) as Group[]
  const collected = groups.find(({ menuEnCaption }) => menuEnCaption === 'Collect')
  return toJsonText<HomeMenuItem[]>(itemsOf(collected ? [collected] : []).map(toItem))
}

export function toChosenMenu(text: string) {
  const items = itemsOf(JSON.parse(text) as Group[]).map((menu) => ({
    ...toItem(menu),
    RecommendOrder: menu.recommendOrder,
    RecommendStyle: menu.recommendStyle,
  }))
  // An item without an order counts as 0, so orders 2, none, 1 come out as none, 1, 2. Equal
  // orders keep their sequence.
  const order = ({ RecommendOrder = 0 }: HomeMenuItem) => RecommendOrder
  return toJsonText<HomeMenuItem[]>(items.sort((a, b) => order(a) - order(b)))
}

import type { MenuNode } from '@/contract/account'
import { toJsonText } from '@/contract/kinds'
import type { FavoritePlugin, HomeMenuItem } from '@/contract/services/plugins'
import { known } from '../../runtime/bridge/members'

type Group = Pick<MenuNode, 'menuEnCaption' | 'menus'>

const [getFavoriteMenu, setFavoriteMenu] = known(toJsonText<HomeMenuItem[]>([]))
const [getChosenMenu, setChosenMenu] = known(toJsonText<HomeMenuItem[]>([]))

const itemsOf = (groups: Group[]) =>
  groups.flatMap(({ menus = [] }) => menus).filter((menu) => menu.function)

const toItem = ({ menuCnCaption, menuBigImage = '', function: target }: MenuNode) => ({
  MenuName: menuCnCaption,
  IconUrl: menuBigImage,
  FunctionCode: target!.functionCode,
  FunctionParam: target!.functionParam,
})

export const favorite: FavoritePlugin = {
  async updateFavoriteMenu(text) {
    const groups = JSON.parse(text) as Group[]
    const collected = groups.find(({ menuEnCaption }) => menuEnCaption === 'Collect')
    setFavoriteMenu(toJsonText(itemsOf(collected ? [collected] : []).map(toItem)))
  },
  async updateChosenMenu(text) {
    const items = itemsOf(JSON.parse(text) as Group[]).map((menu) => ({
      ...toItem(menu),
      RecommendOrder: menu.recommendOrder,
      RecommendStyle: menu.recommendStyle,
    }))
    const order = ({ RecommendOrder = 0 }: HomeMenuItem) => RecommendOrder
    setChosenMenu(toJsonText(items.sort((a, b) => order(a) - order(b))))
  },
  getFavoriteMenu,
  getChosenMenu,
}

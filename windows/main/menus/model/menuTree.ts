import type { MenuNode } from '@/contract/account'

/** The menus come as trees of three levels: bars, their groups, and entries that open a function. */
const ENTRY_LEVEL = 3

const childrenOf = ({ menus = [] }: MenuNode) => menus

export const entriesOf = (bars: readonly MenuNode[]) => bars.flatMap(childrenOf).flatMap(childrenOf)

/** Keeps the chosen entries, with the bars and groups above them. */
export function filterMenusByThirdLevelIds(ids: readonly unknown[], bars: readonly MenuNode[]) {
  const chosen = new Set(ids.map(Number))
  const cut = (nodes: readonly MenuNode[], level: number): MenuNode[] =>
    nodes.flatMap((node) => {
      if (level === ENTRY_LEVEL) return chosen.has(Number(node.id)) ? { ...node, menus: [] } : []
      const menus = cut(childrenOf(node), level + 1)
      return menus.length ? { ...node, menus } : []
    })
  chosen.delete(Number.NaN)
  return cut(bars, 1)
}

/** The ids of the leaves that were added to the scene menus of late. */
export const getNew1LeafIds = (nodes: readonly MenuNode[]): (number | string)[] =>
  nodes.flatMap((node) => {
    const children = childrenOf(node)
    if (children.length) return getNew1LeafIds(children)
    return Number(node.newScene) === 1 ? node.id : []
  })

/** What the user sees of a menu, a group or an entry. */
export interface Captioned {
  menuCnCaption: string
  menuEnCaption?: string
}

export interface ChosenMenuGroup extends Captioned {
  /** The symbol of the group's bar. */
  menuImage?: string
  menus: MenuNode[]
}

/** The recommended entries of each bar; there may be none. */
export const recommendedOf = (bars: readonly MenuNode[]): ChosenMenuGroup[] =>
  bars.map(({ menuCnCaption, menuEnCaption, menuImage, ...bar }) => ({
    menuCnCaption,
    menuEnCaption,
    menuImage,
    menus: childrenOf(bar as MenuNode)
      .flatMap(childrenOf)
      .filter(({ recommend }) => Number(recommend) === 1),
  }))

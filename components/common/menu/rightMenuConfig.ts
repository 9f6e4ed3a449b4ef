/** An entry of a context menu. */
export type RightMenuItem = {
  /** A submenu's entries take their parent's id, "-" and a number. */
  id: string | number
  title: string
  /** False hides the entry. */
  show?: boolean
  /** Given, the entry can be checked. */
  checked?: boolean
  /** False makes the children check boxes of their own; otherwise one of them is checked. */
  isRadio?: boolean
  /** A child that can be checked by itself although its siblings exclude one another. */
  extraField?: boolean
  children?: RightMenuItem[]
  callback?: (item: RightMenuItem, config: RightMenuConfig) => void
}

export interface RightMenuConfig {
  /** The page-storage key of the checked states. A menu without a name is not shown. */
  name: string
  menus: RightMenuItem[][]
}

const isShown = (item: RightMenuItem) => item.show !== false
const canBeChecked = (item: RightMenuItem) => typeof item.checked === 'boolean'

/** The groups that have something to show, without their hidden entries. */
export function shownGroups(config?: Partial<RightMenuConfig>) {
  if (!config?.name) return []
  return (config.menus ?? []).map((group) => group.filter(isShown)).filter((group) => group.length)
}

export const shownChildren = (item: RightMenuItem) => item.children?.filter(isShown) ?? []

export function toggle(item: RightMenuItem) {
  if (canBeChecked(item)) item.checked = !item.checked
}

export function checkChild(parent: RightMenuItem, child: RightMenuItem) {
  if (parent.isRadio === false || child.extraField) {
    child.checked = !child.checked
    return
  }
  for (const sibling of parent.children ?? [])
    if (canBeChecked(sibling) && !sibling.extraField) sibling.checked = sibling === child
}

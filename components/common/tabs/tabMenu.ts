import type { RightMenuConfig } from '../menu/rightMenuConfig'

/** The context menu of a tab. The fixed first tab of the main window cannot be closed. */
export function tabMenu(
  isFixed: boolean,
  actions: { close: () => void; closeOthers: () => void; closeAll: () => void },
): RightMenuConfig {
  const closeOthers = { id: 1, title: '关闭其它', callback: actions.closeOthers }
  if (isFixed) return { name: 'rightMenusDefault', menus: [[closeOthers]] }
  return {
    name: 'rightMenus',
    menus: [
      [
        { id: 0, title: '关闭', callback: actions.close },
        closeOthers,
        { id: 2, title: '关闭所有', callback: actions.closeAll },
      ],
    ],
  }
}

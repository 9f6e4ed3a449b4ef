import { openRightMenus } from '@/components/common/directives/rightMenus'
import { keyOf } from '@/dictionaries/identity/securities'
import {
  type MenuChoice,
  SecurityItem,
  securityMenuItem,
  securityMenuItems,
  type SecurityMenuSubject,
} from '../../shared/securityMenu'
import type { QuoteBoardProps } from '../boardProps'
import type { BoardReport } from '../params'

const name = 'QuoteBoardRightMenus'

/** Moves are reported wherever they come from, and exports once they are written. */
const reportedElsewhere = new Set<MenuChoice['item']>([
  SecurityItem.MoveToTop,
  SecurityItem.MoveToBottom,
  SecurityItem.Export,
])

/** What the host offers for a row's security. */
export function rowMenu(props: Readonly<QuoteBoardProps>, report: (report: BoardReport) => void) {
  const reporting = (subject: SecurityMenuSubject): SecurityMenuSubject => ({
    ...subject,
    report({ item, menu }) {
      if (reportedElsewhere.has(item)) return
      const stock_code = keyOf(subject.security)
      report({ eventName: 'menu', menu, tabName: props.params.name, stock_code })
    },
  })

  return {
    open(subject: SecurityMenuSubject, event: MouseEvent) {
      const items = securityMenuItems(props.rightMenuIds ?? [], reporting(subject))
      if (items.length) openRightMenus({ name, menus: [items] }, event)
    },

    /** The key of an item does what the item does, and only where that is offered. */
    choose(id: MenuChoice['item'], subject: SecurityMenuSubject) {
      const item = props.rightMenuIds?.includes(id) && securityMenuItem(id, reporting(subject))
      if (item) item.callback?.(item, { name, menus: [[item]] })
    },
  }
}

import { QUOTE } from '@/app_shell/functions/functionCodes'
import { bringToFront, type Jump, claimView } from '@/app_shell/jumps/order'
import { uuid } from '@/contract/uuid'
import { nowText } from '@/dictionaries/time/dates'
import { loadAgain } from '../../embedded/shownPages'
import { functionByCommand } from '../../rights/authorities'
import type { Tab } from '../tab'
import type { TabList } from '../tabList'
import { refuseTab } from './refuseTab'
import type { TabPlan, Wish } from './wish'

/** More tabs than this make a terminal slow, and nobody finds them again. */
const maxTabNum = 30

/** Research tabs lead back to the pages that they have shown. */
function remember({ historyTabs }: Tab, { name, url, f9config, deepMaterial }: Partial<Tab>) {
  if (!historyTabs || !name || !url) return
  if (historyTabs.at(-1)?.name === name) historyTabs.pop()
  historyTabs.push({ name, url, f9config, deepMaterial })
}

/** Selects the tab that serves the wish already, with its new content, or adds one. */
export function show(list: TabList, { code, ...wish }: Wish, plan: TabPlan, jump: Jump) {
  const open = list.tabConfig.tabs.find(plan.fits)
  if (open) {
    // Its user has opened it for something newer since. For the quotes, their store has found that out.
    if (code !== QUOTE && !claimView(open.id, jump)) return undefined
    const { url } = plan.content
    if (url && url === open.url) loadAgain(open.id, url)
    remember(open, plan.content)
    list.change(open.id, plan.content)
    return bringToFront(jump) && list.select(open.id)
  }
  if (list.tabConfig.tabs.length >= maxTabNum) return refuseTab()

  // A page that is named by its address has no code, and some rights have none either.
  const fn = wish.fn ?? (code ? functionByCommand(code) : undefined)
  const tab: Tab = {
    id: uuid(),
    code,
    name: plan.name,
    functionCode: fn?.functionCode,
    functionId: fn?.id,
    menuId: wish.menuId,
    operation_mode: wish.operation_mode,
    menu_open_time: nowText(),
    ...plan.initial,
    ...plan.content,
  }
  claimView(tab.id, jump)
  list.add(tab, { isBehind: !bringToFront(jump) })
}

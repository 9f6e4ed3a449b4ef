import type { FunctionData, MenuNode } from '@/contract/account'
import type { AddTabOptions } from '@/contract/topics'
import { beginJump, goToTab, type Jump } from '@/app_shell/jumps/order'
import { QUOTE } from '@/app_shell/functions/functionCodes'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { logFailure } from '@/app_shell/utils/logFailure'
import { nowText } from '@/dictionaries/time/dates'
import { findResearched, type Researched } from '../addresses/research'
import { loadAuthorities } from '../rights/authorities'
import { tabList } from './mainTabs'
import { open } from './opening/open'
import type { Wish } from './opening/wish'
import { wishOfFunction, wishOfRequest } from './opening/wishes'

export { tabList } from './mainTabs'
export { closeAllTabs, closeOtherTabs, closeTab } from './closing/closeTab'

export function selectTab(id: string) {
  goToTab()
  tabList.select(id)
}

/** Whoever asks in a burst gets the tabs in that order; one that fails does not keep the others waiting. */
let last: Promise<unknown> = Promise.resolve()

const logSkipped = (error: unknown) => logFailure('Error flushing add tab queue', error)

function openInTurn(jump: Jump, wish: () => Wish | undefined) {
  last = last
    .then(loadAuthorities)
    .then(() => {
      const wanted = wish()
      return wanted && open(tabList, wanted, jump)
    })
    .catch(logSkipped)
}

/** This report tells two ways apart, and spells the upper one as its readers have always found it. */
const reportedModes: Partial<Record<string, string>> = { 顶部logo菜单: '顶部log菜单' }

function report({ fn, menuId }: Wish, operation_mode: string) {
  const menu_name = fn?.functionName
  void usageTracker.trackEventBasicOperation({
    eventName: 'terminal_main_menu',
    operation_type: reportedModes[operation_mode] ?? '左侧导航菜单',
    menu_name,
    menu_third_cate: menu_name,
    menu_id: Number(menuId) || 0,
    menu_open_time: nowText(),
  })
}

export interface OpeningOptions extends Pick<Wish, 'target'> {
  /** How the user came to the function. */
  operation_mode?: string
}

/** Opens what a menu entry, or one of the user's functions, stands for; one that is open already is selected. */
export function openFunction(
  entry: MenuNode | FunctionData,
  { operation_mode = '左侧导航菜单', target }: OpeningOptions = {},
) {
  const jump = beginJump()
  const ask = (subject?: Researched) =>
    openInTurn(jump, () => {
      const wish = wishOfFunction(entry)
      if (wish) report(wish, operation_mode)
      return wish && { ...wish, operation_mode, target, subject }
    })
  const isQuote = 'functionCmd' in entry && entry.functionCmd === QUOTE
  // Looked up in its turn, the security that a page names would keep all other tabs waiting.
  if (target && !isQuote) findResearched(target).then(ask).catch(logSkipped)
  else ask()
}

/** Opens a view by its code, or a page of the web by its address. */
export const openTab = (request: AddTabOptions) =>
  openInTurn(request.jump ?? beginJump(), () => wishOfRequest(request, tabList.selected.value))

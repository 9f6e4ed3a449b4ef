import { beforeCloseFunctionCodes } from '@/app_shell/functions/functionCodeTables'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { logFailure } from '@/app_shell/utils/logFailure'
import { zuf } from '@/app_shell/zuf'
import { pageOf } from '../../embedded/shownPages'
import { tabList } from '../mainTabs'
import type { Tab } from '../tab'
import { reportClosed } from './reportClosed'

const reportChoice = (operation_mode: string) =>
  usageTracker.trackEventRightMenuClose({
    eventName: 'terminal_main_menutab_operation',
    operation_mode,
  })

/** A page says that its user is writing something in it. */
function isEdited({ id, url }: Tab) {
  const edited = zuf.__tabEditing
  return !!url && (edited === id || (edited === true && tabList.selectedId.value === id))
}

/** The page asks its user, and closes the tab itself when it may go. */
function askPage(id: string) {
  tabList.select(id)
  pageOf(id)
    ?.executeJavaScript('void window.beforeTabClose?.()')
    .catch((error) => logFailure('The page was not asked to close', error, 'warn'))
}

/** The window asks whether to save what was changed in the view, and closes the tab with force. */
const askUser = ({ id, code }: Tab) =>
  zuf.channel.publish('vyr/main/tab/delete', {
    codes: [code],
    vm: undefined,
    index: tabList.positionOf(id),
    id,
  })

export interface Closing {
  /** Close without asking. */
  force?: boolean
  /** The user did not choose "close" on the tab itself. */
  isPart?: boolean
}

/** False when the tab stays open because its page or its view has to ask the user first. */
export function closeTab(id: string, { force = false, isPart = false }: Closing = {}): boolean {
  const tab = tabList.find(id)
  if (!tab) return false
  if (!isPart) void reportChoice('关闭菜单')

  if (!force && isEdited(tab)) {
    askPage(id)
    return false
  }
  if (!force && beforeCloseFunctionCodes.includes(tab.code)) {
    askUser(tab)
    return false
  }
  tabList.remove(id)
  reportClosed(tab)
  return true
}

/** The first tab always stays. */
function closeAllBut(id?: string) {
  for (const title of tabList.tabConfig.names.slice(1))
    if (title.id !== id) closeTab(title.id, { isPart: true })
}

export function closeOtherTabs(id: string) {
  void reportChoice('关闭其他')
  closeAllBut(id)
}

export function closeAllTabs() {
  void reportChoice('关闭所有')
  closeAllBut()
}

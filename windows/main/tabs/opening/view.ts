/*
 * Plans tabs for codes that have a component in the table. What a new tab starts with goes into
 * `initial`; `content` also reaches a tab that is open already, so it holds just the members that
 * the wish settles.
 */
import { QUOTE_BOARD, WATCH_LIST } from '@/app_shell/functions/functionCodes'
import type { FunctionData } from '@/contract/account'
import { functionComponentMap, quoteFeatureTabs } from '@/app_shell/functions/functionCodeTables'
import { functionByCommand } from '../../rights/authorities'
import type { TabPlan, Wish } from './wish'

/** Functions that share one tab, each with a title of its own. */
const sharedViews = new Set([QUOTE_BOARD, '10702', '10202'])

const nameOf = (code: string) =>
  quoteFeatureTabs.find((tab) => tab.code === code)?.name ?? functionByCommand(code)?.functionName

export const isView = ({ code }: Wish) => code in functionComponentMap

export function planView({ code, fn, anyTab, name, params, firstParams }: Wish): TabPlan {
  const isShared = sharedViews.has(code)
  const title = name ?? (isShared ? fn?.functionName : undefined)
  // The watch list takes its default group whatever the wish hands over. Undefined parameters are
  // left out below, since assigning them would wipe those of an open view.
  const given = code === WATCH_LIST ? { groupId: 'default' } : params
  const source = fn ?? (params as FunctionData | undefined)
  return {
    name: title ?? fn?.functionName ?? nameOf(code) ?? code,
    // For '10702' a second function lands in the open tab and renames it; an unshared view gets
    // one tab per function code unless `anyTab` is set.
    fits: (tab) =>
      tab.code === code && (isShared || anyTab || tab.functionCode === fn?.functionCode),
    initial: { component: functionComponentMap[code], params: firstParams },
    content: {
      ...(title && { name: title }),
      ...(given !== undefined && { params: given }),
      ...(source && { functionParam: source.functionParam }),
    },
  }
}

import { isHQ } from '@/app_shell/flags'
import { jumpToMultipleShares } from '@/app_shell/jumps/jumps'
import { DEFAULT_KEY, useOptionalsStore } from '@/app_shell/store/optionals'
import { type QuoteList, useQuotesStore } from '@/app_shell/store/quotes'
import {
  getCodeExistGroups,
  getCurrStockOptional,
  getOptionalGroups,
} from '@/app_shell/utils/securities'
import { keyText } from '@/app_shell/keys/commands'
import { zuf } from '@/app_shell/zuf'
import type { RightMenuItem } from '@/components/common/menu/rightMenuConfig'
import type { StockCodeKey } from '@/contract/security'
import { hideRelatedPlateRightMenu } from '@/dictionaries/identity/securities'
import { type ListEnd, savingWatchList } from './savingWatchList'

/** The items that menus of securities share, by the ids that boards ask for them with. */
export const SecurityItem = {
  Watch: 1,
  AddToGroup: 2,
  RemoveFromGroup: 3,
  MultipleShares: 4,
  MoveToTop: 5,
  MoveToBottom: 6,
  Export: 7,
  RelatedPlate: 8,
} as const

/** What the user chose, for the host's usage record. */
export interface MenuChoice {
  item: (typeof SecurityItem)[keyof typeof SecurityItem]
  /** What the records call the choice: "加入板块股-银行". */
  menu: string
  /** The line as it was shown. */
  title: string
  /** The watch list that the choice changes. */
  groupId?: string
}

export interface SecurityMenuSubject {
  security: StockCodeKey
  /** What goes into a watch list or out of it, where more is selected than the security. */
  selected?: () => StockCodeKey[]
  /** What is shown side by side with the security. */
  list?: () => QuoteList
  /** Moves what is selected within the watch list that the host shows: see `moveInWatchList`. */
  move?: (end: ListEnd) => unknown
  /** Writes the host's whole list to a file, or the rows in sight. */
  exportData?: (choice: { title: string; isAll: boolean }) => unknown
  report?: (choice: MenuChoice) => void
}

/** A line that does something. Without `menu`, it is recorded by its title. */
interface Command extends Pick<MenuChoice, 'title' | 'groupId'> {
  menu?: string
  run: () => unknown
}

type Entry = Command | { title: string; commands: Command[] }

const changing =
  (action: 'addStock' | 'removeStock') =>
  ({ security, selected = () => [{ ...security }] }: SecurityMenuSubject, groupId: string) => ({
    groupId,
    run: () => savingWatchList(useOptionalsStore()[action]({ items: selected(), groupId })),
  })
const add = changing('addStock')
const remove = changing('removeStock')

const moving =
  (title: string, end: ListEnd) =>
  ({ move }: SecurityMenuSubject) =>
    !!move && { title, menu: `右键菜单${title}`, run: () => move(end) }

const exports = [
  { title: '导出所有数据', isAll: true },
  { title: '导出屏幕数据', isAll: false },
]

/** A submenu's lines for some watch lists. */
const perGroup = (
  parent: string,
  groups: ReturnType<typeof getOptionalGroups>,
  change: (groupId: string) => ReturnType<typeof add>,
) =>
  groups.map(({ groupId, groupName: title }) => ({
    title,
    menu: `${parent}-${title}`,
    ...change(groupId),
  }))

/** An entry that has nothing to offer for the security answers false. */
const entries: Record<MenuChoice['item'], (subject: SecurityMenuSubject) => Entry | false> = {
  [SecurityItem.Watch]: (subject) =>
    getCurrStockOptional(subject.security)
      ? { title: '删除自选股', ...remove(subject, DEFAULT_KEY) }
      : { title: '加入自选股', ...add(subject, DEFAULT_KEY) },

  [SecurityItem.AddToGroup]: (subject) => ({
    title: '加入板块股',
    commands: [
      {
        title: '新建板块',
        menu: '加入板块-新建板块',
        run: () =>
          useQuotesStore().setShowNewPlate({
            newPlateShow: true,
            code: subject.security,
            items: subject.selected?.(),
          }),
      },
      ...perGroup('加入板块股', getOptionalGroups(), (groupId) => add(subject, groupId)),
    ],
  }),

  [SecurityItem.RemoveFromGroup](subject) {
    const holders = getCodeExistGroups(subject.security)
    const commands = perGroup('从板块删除', holders, (groupId) => remove(subject, groupId))
    return commands.length > 0 && { title: '从板块删除', commands }
  },

  [SecurityItem.MultipleShares]: ({ security, list = () => ({ items: [security] }) }) => ({
    title: `多股同列 ${keyText('compare')}`,
    menu: '多股同列',
    run: () => jumpToMultipleShares(security, list()),
  }),

  [SecurityItem.MoveToTop]: moving('置于顶部', 'top'),
  [SecurityItem.MoveToBottom]: moving('置于底部', 'bottom'),

  [SecurityItem.Export]: ({ exportData }) =>
    !!exportData && {
      title: '数据导出',
      commands: exports.map((choice) => ({ title: choice.title, run: () => exportData(choice) })),
    },

  [SecurityItem.RelatedPlate]: ({ security: code }) =>
    !hideRelatedPlateRightMenu(code, isHQ) && {
      title: `所属板块 ${keyText('sectors')}`,
      menu: '所属板块',
      run: () => zuf.channel.publish('quote/relatedPlate', { code, eventName: 'open' }),
    },
}

/**
 * One item as things stand now, so it is built when the menu opens; nothing where it does not apply. A menu that
 * numbers its items otherwise gives the id.
 */
export function securityMenuItem(
  item: MenuChoice['item'],
  subject: SecurityMenuSubject,
  id = String(item),
): RightMenuItem | undefined {
  const toLine = ({ title, menu = title, groupId, run }: Command, id: string): RightMenuItem => ({
    id,
    title,
    callback() {
      subject.report?.({ item, menu, title, groupId })
      run()
    },
  })
  const entry = entries[item](subject)
  if (!entry) return undefined
  if ('run' in entry) return toLine(entry, id)
  const children = entry.commands.map((command, index) => toLine(command, `${id}-${index + 1}`))
  return { id, title: entry.title, children }
}

const isShared = (id: number): id is MenuChoice['item'] => id in entries

/** The items of these ids, in their order. `own` has the host's, which go before the shared ones. */
export const securityMenuItems = (
  ids: readonly number[],
  subject: SecurityMenuSubject,
  own: Partial<Record<number, RightMenuItem>> = {},
) => ids.flatMap((id) => own[id] ?? ((isShared(id) && securityMenuItem(id, subject)) || []))

/*
 * Builds the buttons at the right end of the header as data: icon, title, action and the
 * conditions for showing or marking them. The groups are made once, while the computed result
 * filters them again whenever something reactive that an `isShown` reads has changed. Two topics
 * feed the unread marks of bell and chat. Sharing is handed in by the caller, and the other
 * actions come from the modules around.
 */
import { computed, ref, type Ref } from 'vue'
import { feedbackFunctionCode, imFunctionCode } from '@/app_shell/functions/functionCodeTables'
import { zuf } from '@/app_shell/zuf'
import type { IconName } from '@/components/common/icons/symbols'
import { openFeedbackWindow, openImWindow } from '../dialogs/functionWindows'
import { openDialog } from '../dialogs/openDialog'
import {
  hasHomeFunction,
  hasMenuFunction,
  openHomeEditor,
  openMenuEditor,
} from '../menus/model/editors'
import { functionByCommand } from '../rights/authorities'
import { tabList } from '../tabs'
import { useTopics } from '../topics/useTopics'
import { goBack, refresh } from './shownPage'

export interface HeaderControl {
  icon: IconName
  /** The hover text. */
  title: string
  run: () => unknown
  /**
   * Left out, the control is always shown. It is a function so that rights and the selected tab
   * are read at each evaluation and not just at setup.
   */
  isShown?: () => boolean
  /** Something behind the control has not been read. */
  isUnread?: Ref<boolean>
  /** What usage reports call the control; without a name it is not reported. */
  button_type?: string
  /** The mark by which a guided tour finds the control. */
  tour?: string
}

function openMessageCentre() {
  void zuf.api.platform.publish('setShowMessageNotify/showMessageNotify', true)
  // The same topic feeds the bell's mark below, so opening the centre also reports its messages as
  // read.
  void zuf.api.platform.publish('messageNotify/pushMessageStatus', false)
}

/**
 * Returns a function and not the answer, because the user's rights may change after the controls
 * were built.
 */
const mayOpen = (code: string) => () => !!functionByCommand(code)

/** The buttons at the right end of the header, in groups. */
export function useHeaderControls(share: () => void) {
  // Both marks start as read and change only when their topic is published.
  const hasUnReadMessage = ref(false)
  const hasUnReadNotifyMessage = ref(false)
  useTopics({
    'im/pushMessageStatus': (isUnread) => (hasUnReadMessage.value = isUnread),
    'messageNotify/pushMessageStatus': (isUnread) => (hasUnReadNotifyMessage.value = isUnread),
  })

  const groups: HeaderControl[][] = [
    [
      {
        icon: 'editMenu',
        title: '场景菜单',
        run: openMenuEditor,
        isShown: () => hasMenuFunction.value,
        tour: 'scene-menu-entry',
      },
      {
        icon: 'home',
        title: '自定义首页',
        run: openHomeEditor,
        isShown: () => hasHomeFunction.value,
        tour: 'custom-home',
      },
    ],
    [
      { icon: 'back', title: '返回', run: goBack, button_type: '返回' },
      {
        icon: 'refresh',
        title: '刷新页面',
        run: refresh,
        // A tab without an address has no page to load again. Tab and address may both be missing,
        // hence the double negation to a plain boolean.
        isShown: () => !!tabList.selected.value?.url,
        button_type: '刷新页面',
      },
    ],
    [
      {
        icon: 'bell',
        title: '消息通知',
        run: openMessageCentre,
        isUnread: hasUnReadNotifyMessage,
        button_type: '消息中心',
      },
      {
        icon: 'chat',
        title: '即时通讯',
        // Wrapped so that nothing a caller passes to `run`, such as a click event, reaches
        // `openImWindow` as an argument.
        run: () => openImWindow(),
        isShown: mayOpen(imFunctionCode),
        isUnread: hasUnReadMessage,
        button_type: '即时通讯',
      },
      {
        icon: 'share',
        title: '分享',
        run: share,
        isShown: mayOpen(imFunctionCode),
        button_type: '分享',
      },
      {
        icon: 'feedback',
        title: '用户反馈',
        run: openFeedbackWindow,
        isShown: mayOpen(feedbackFunctionCode),
        button_type: '用户反馈',
      },
      {
        icon: 'settings',
        title: '设置',
        run: () => openDialog('settings', {}),
        button_type: '设置',
      },
    ],
  ]

  // A group whose controls are all hidden is dropped too: without the menu and home functions the
  // first one disappears, and no empty group is left to be drawn.
  return computed(() =>
    groups
      .map((controls) => controls.filter(({ isShown }) => isShown?.() ?? true))
      .filter(({ length }) => length),
  )
}

/*
 * Joins the message service, the notice window and the message centre to each other for as long as
 * the calling scope lives. Pushed notices go from the socket to the notice window, together with
 * the user's choice about popping up. Past notices take another way: a topic opens the centre,
 * whose history asks for them page by page.
 */
import { onScopeDispose, watch } from 'vue'
import type { MessageNotice } from '@/contract/topics'
import { recordsIn } from '@/contract/kinds'
import { parseRecord } from '@/contract/parseRecord'
import { useRootStore } from '@/app_shell/store/root'
import { zuf } from '@/app_shell/zuf'
import { getServerAddress } from '@/market_data/servers'
import { closeDialog, openDialog } from '../dialogs/openDialog'
import { useReconnectingSocket } from '../session/reconnectingSocket'
import { useTopics } from '../topics/useTopics'
import { createHistory, type HistoryReply } from './history'

const actions = { push: 1, subscribe: 3, heartbeat: 9 }

const MOST_ATTEMPTS = 32
const LONGEST_DELAY = 36_000_000
const HISTORY_AGE = 600_000

interface MessageNotifyFrame {
  code: number
  Action: number
  info: MessageNotice[] | string
}

/** Hands what the message service pushes to the notice window. */
function useNoticeSocket() {
  const store = useRootStore()
  useReconnectingSocket({
    name: '消息通知websocket',
    async address() {
      const { messageNotifyAddress: service, accessToken } = await getServerAddress()
      // Without a service address there is nothing to connect to, and undefined says so.
      return service ? { service, credentials: `?token=${accessToken}&channel=0` } : undefined
    },
    heartbeat: JSON.stringify({ Action: actions.heartbeat, heartMessage: 'Ping' }),
    beat: 5_000,
    answerTime: 5_000,
    // The delay doubles with each loss: 2 seconds after the first, about 9 hours after the 15th,
    // and 10 hours from the 16th on. After more than 32 losses no delay is given.
    delay: (losses) =>
      losses > MOST_ATTEMPTS ? undefined : Math.min(1_000 * 2 ** losses, LONGEST_DELAY),
    onOpen: (send) => send(JSON.stringify({ Action: actions.subscribe, pid: '25104' })),
    onMessage(text) {
      const { code, Action, info } = parseRecord<MessageNotifyFrame>(text)
      const notices = recordsIn<MessageNotice>(info)
      // Answers to the subscription or the heartbeat, and pushes without a usable notice, must not
      // open the window.
      if (code !== 200 || Action !== actions.push || !notices.length) return
      void zuf.api.platform.publish('page/messageNotify/open', {
        info: notices,
        title: '消息',
        type: 'messageNotify',
        webServerObject: store.webServerObject,
        isEject: store.basic.messageNotify,
      })
    },
  })
}

/** The check box of the notice window and the user's setting follow each other. */
function usePopupChoice() {
  const store = useRootStore()
  useTopics({
    'operation/isEject': (isWanted) =>
      store.setBasic({ ...store.basic, messageNotify: isWanted ? 'eject' : 'noeject' }),
  })
  // Runs only when the choice differs from the last one, so setting the same choice again
  // publishes nothing.
  watch(
    () => store.basic.messageNotify,
    (choice) => void zuf.api.platform.publish('messageNotify/isEject', choice),
  )
}

/** The dialog finds its page again as the user left it. */
function useMessageCentre() {
  // Created once, outside the topic handler, so page and size outlive the closing of the dialog.
  const history = createHistory(
    (paging) => zuf.api.fin.news.historyMessageNotify({ ...paging }) as Promise<HistoryReply>,
  )
  let renewal: ReturnType<typeof setInterval> | undefined
  useTopics({
    'setShowMessageNotify/showMessageNotify'(isShown) {
      // Comes before the check, so hiding ends the renewal and showing twice does not leave two
      // timers running.
      clearInterval(renewal)
      if (!isShown) return closeDialog('messageCentre')
      history.refresh()
      // Every 10 minutes the current page is asked for again; refresh leaves its number and size
      // alone.
      renewal = setInterval(history.refresh, HISTORY_AGE)
      return openDialog('messageCentre', { history })
    },
  })
  // The scope can end while the centre is still shown, and the timer would go on without this.
  onScopeDispose(() => clearInterval(renewal))
}

/**
 * Call it within a component's setup or another effect scope, since the watcher and the timer are
 * cleaned up with that scope.
 */
export function useMessageNotify() {
  useNoticeSocket()
  usePopupChoice()
  useMessageCentre()
}

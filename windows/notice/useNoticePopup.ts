import { onScopeDispose, ref, shallowRef } from 'vue'
import type { MessageNotice } from '@/contract/topics'
import { zuf } from '@/app_shell/zuf'
import { ownWindow } from '../auxiliary/ownWindow'
import { openNotice } from '../main/messages/openNotice'
import { useTopics } from '../main/topics/useTopics'

const CLOSE_TIME = 20_000
/** Of the window's top left corner from the screen's bottom right one: clear of the edge and of a task bar. */
const DISTANCE = { x: 370, y: 285 }

/** Beside another screen, the own one begins where that ends. Every browser tells so, and no type. */
function cornerOfScreen() {
  const { availLeft, availTop, availWidth, availHeight } = screen as Screen &
    Record<'availLeft' | 'availTop', number>
  return [availLeft + availWidth - DISTANCE.x, availTop + availHeight - DISTANCE.y] as const
}

/** Shows each pushed notice for a while; one that nobody attends to leaves a mark at the bell. */
export function useNoticePopup() {
  const { publish } = zuf.api.platform
  const newsData = shallowRef<MessageNotice>()
  const showMessageModal = ref(true)
  let newsLink = ''
  let isCentreOpen = false
  let isShown = false
  let timer: ReturnType<typeof setTimeout> | undefined

  const stay = () => clearTimeout(timer)

  function forget() {
    stay()
    isShown = false
  }

  function hide() {
    forget()
    void ownWindow.hide()
  }

  function expire() {
    if (!isCentreOpen) void publish('messageNotify/pushMessageStatus', true)
    hide()
  }

  /** The pointer also leaves a window that has just been hidden. */
  function countDown() {
    stay()
    if (isShown) timer = setTimeout(expire, CLOSE_TIME)
  }

  function read() {
    if (newsData.value) openNotice(newsLink, newsData.value)
    hide()
  }

  function choose(isWanted: boolean) {
    showMessageModal.value = isWanted
    void publish('operation/isEject', isWanted)
  }

  useTopics({
    'page/messageNotify/open'({ info, webServerObject, isEject }) {
      newsLink = webServerObject.newsLink
      showMessageModal.value = isEject === 'eject'
      if (!showMessageModal.value) return
      newsData.value = info[0]
      isShown = true
      void ownWindow.moveTo(...cornerOfScreen())
      void ownWindow.show()
      countDown()
    },
    'messageNotify/isEject': (choice) => (showMessageModal.value = choice === 'eject'),
    'setShowMessageNotify/showMessageNotify': (isOpen) => (isCentreOpen = isOpen),
  })
  onScopeDispose(forget)

  return { newsData, showMessageModal, stay, countDown, forget, read, choose }
}

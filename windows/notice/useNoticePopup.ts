import { onScopeDispose, ref, shallowRef } from 'vue'
import type { MessageNotice } from '@/contract/topics'
import { zuf } from '@/app_shell/zuf'
import { ownWindow } from '../auxiliary/ownWindow'
import { openNotice } from '../main/messages/openNotice'
import { useTopics } from '../main/topics/useTopics'

const CLOSE_TIME = 20_000
/** From the screen's bottom right corner to the window's top left one: clear of the edge and of a task bar. */
const DISTANCE = { x: 370, y: 285 }

/** Moves the notice to the corner of the screen on which the main window stands. */
async function moveToCorner() {
  const mainWindow = await zuf.api.platform.getWindowById(await zuf.getMainWindowID())
  if (!mainWindow) return
  const { x, y, width, height } = await mainWindow.getWorkArea()
  await ownWindow.moveTo(x + width - DISTANCE.x, y + height - DISTANCE.y)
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
    async 'page/messageNotify/open'({ info, webServerObject, isEject }) {
      newsLink = webServerObject.newsLink
      showMessageModal.value = isEject === 'eject'
      if (!showMessageModal.value) return
      newsData.value = info[0]
      isShown = true
      countDown()
      await moveToCorner()
      if (isShown) void ownWindow.show()
    },
    'messageNotify/isEject': (choice) => (showMessageModal.value = choice === 'eject'),
    'setShowMessageNotify/showMessageNotify': (isOpen) => (isCentreOpen = isOpen),
  })
  onScopeDispose(forget)

  return { newsData, showMessageModal, stay, countDown, forget, read, choose }
}

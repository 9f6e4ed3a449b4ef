/*
 * Answers a chat request for a screenshot. `start` captures the window and opens the dialog, which
 * gets `end` as its callback; `end` closes it and publishes the outcome. `isActive` spans the two,
 * so that one request runs at a time.
 */
import { isWeb } from '@/app_shell/flags'
import { logFailure } from '@/app_shell/utils/logFailure'
import { zuf } from '@/app_shell/zuf'
import { closeDialog, openDialog } from '../dialogs/openDialog'
import { useTopics } from '../topics/useTopics'

async function captureWindow() {
  const ownWindow = (await zuf.api.platform.getWindowById(zuf.id))!
  // A window that is minimised paints nothing.
  if (await ownWindow.isMinimized()) await ownWindow.restore()
  await ownWindow.focus()
  const png = await fetch(`data:image/png;base64,${await ownWindow.capturePage()}`)
  return createImageBitmap(await png.blob())
}

const report = (task: string) => (error: unknown) => logFailure(task, error)

/** Takes screenshots for the chat page. Its window hides meanwhile, and comes back with the result: there is always one. */
export function useScreenshots() {
  const { platform, tool } = zuf.api
  let isActive = false

  async function end(picture?: string) {
    closeDialog('screenshot')
    isActive = false
    if (!picture) return platform.publish('page/im/notify', { result: 'cancel' })
    // Cuts off the data URL's prefix up to the comma, leaving the bare base64 text.
    const data = picture.slice(picture.indexOf(',') + 1)
    await tool.copyToClipboard('image', data).catch(report('The screenshot was not copied'))
    await platform.publish('page/im/notify', { result: 'success', dest: 'clipboard', data })
  }

  async function start() {
    if (isActive) return
    if (isWeb) return end()
    // Set before the first `await`, so that a second request during the capture is ignored.
    isActive = true
    try {
      await openDialog('screenshot', { capture: await captureWindow(), onEnd: end })
    } catch (error) {
      report('The window could not be captured')(error)
      // Without this, `isActive` would stay true and block later requests.
      await end()
    }
  }

  useTopics({ 'im/openScreenshoter': start })
}

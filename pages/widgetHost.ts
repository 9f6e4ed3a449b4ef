import { storage } from '@/app_shell/storage/pageStorage'
import { getZoneTime } from '@/app_shell/utils/dateUtils'
import { zuf } from '@/app_shell/zuf'
import type { WidgetHost } from '@/components/common/host'
import type { TopicName } from '@/contract/topics'
import { edition } from '@/windows/login/edition'

const { channel, api } = zuf
const { platform, os } = api

function watchFullScreen(listener: (fullScreen: boolean) => void) {
  let isWatched = true
  const report = (fullScreen: boolean) => () => isWatched && listener(fullScreen)
  void platform.getWindowById(zuf.id).then((ownWindow) => {
    void ownWindow?.on('enter-full-screen', report(true))
    void ownWindow?.on('leave-full-screen', report(false))
  })
  return () => void (isWatched = false)
}

/** What this page offers the widgets that stand on it. */
export const widgetHost: Partial<WidgetHost> = {
  platform: async () => os.getSystemInfo().platform,
  watchFullScreen,
  publish: (topic, data) => void platform.publish(topic as TopicName, data as never),
  channel: {
    publish: (topic, data) => channel.publish(topic as never, data as never),
    subscribe(topic, handler) {
      const slot = channel.subscribe(topic as never, handler)
      return () => channel.unSubscribe(topic as never, slot)
    },
  },
  store: (key, value) => storage.set(key, value),
  zoneTime: getZoneTime,
  customerServicePhone: edition.servicePhone,
}

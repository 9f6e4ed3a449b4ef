import { ifWindowMax } from '@/app_shell/flags'
import { zuf } from '@/app_shell/zuf'
import type { WidgetHost } from '@/components/common/host'

const { channel } = zuf
const { platform, os } = zuf.api

function watchFullScreen(listener: (fullScreen: boolean) => void) {
  let isWatched = true
  const report = (fullScreen: boolean) => () => isWatched && listener(fullScreen)
  void platform.getWindowById(zuf.id).then((ownWindow) => {
    void ownWindow?.on('enter-full-screen', report(true))
    void ownWindow?.on('leave-full-screen', report(false))
  })
  return () => void (isWatched = false)
}

/** No system draws its buttons over a browser's page, so a title bar leaves no room for them. */
function asInFullScreen(listener: (fullScreen: boolean) => void) {
  listener(true)
  return () => undefined
}

/** What every window offers its widgets, also one without stores. */
export const windowHost: Pick<WidgetHost, 'platform' | 'watchFullScreen' | 'publish' | 'channel'> =
  {
    platform: async () => os.getSystemInfo().platform,
    watchFullScreen: ifWindowMax ? watchFullScreen : asInFullScreen,
    publish: (topic, data) => void platform.publish(topic, ...([data] as never)),
    channel: {
      publish: (topic, ...data) => channel.publish(topic, ...data),
      subscribe(topic, handler) {
        const slot = channel.subscribe(topic, handler)
        return () => channel.unSubscribe(topic, slot)
      },
    },
  }

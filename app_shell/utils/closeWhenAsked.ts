import { zuf } from '../zuf'

/** Any window but the first is only asked to close, and its page decides. This page has nothing to keep. */
export function closeWhenAsked() {
  const { subscribe, getWindowById } = zuf.api.platform
  void subscribe('onWindowClose', async (id) => {
    if (id === zuf.id) void (await getWindowById(id))?.destroy()
  })
}

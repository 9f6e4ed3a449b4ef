import { toJsonText } from '@/contract/kinds'
import type { GuestEvent, WebviewService } from '@/contract/services/runtime'
import type { Zuf } from '@/contract/zuf'
import { trigger } from '../runtime/bus'
import { getListedOrigins } from '../runtime/listed'
import { FRAME_NEWS, type FrameNews } from './frameNews'
import { unavailable } from './unavailable'

/** Who follows the page in a frame, by the frame's name. */
const watchers = new Map<string, { watcher: (event: GuestEvent) => void; keepsKeys?: boolean }>()

export const webview: WebviewService = {
  watch: async (name, watcher, keepsKeys) => void watchers.set(name, { watcher, keepsKeys }),
  unwatch: async (name) => void watchers.delete(name),
  getListedOrigins,
  // The element runs scripts in pages of the own origin itself, and a browser allows no others.
  ...unavailable('webview', 'executeJavaScript', 'createView'),
}

function welcome({ name, src, contentDocument: page }: HTMLIFrameElement, zuf: Zuf) {
  const watched = watchers.get(name)
  if (!watched || page?.URL === 'about:blank') return
  // All that is known of a page of another origin is that it has come.
  if (!page) return watched.watcher({ type: 'loaded', url: src, title: '' })
  Object.assign(page.defaultView!, { zuf })
  const script = page.createElement('script')
  page.head?.append(Object.assign(script, { type: 'module', src: '/bootstrap/guest.js' }))
}

function hear({ target, detail: news }: FrameNews) {
  const watched = watchers.get((target as HTMLIFrameElement).name)
  if (news.type !== 'key') watched?.watcher(news)
  else if (watched && !watched.keepsKeys)
    trigger('wizard/keybord', toJsonText({ eventKeyboard: news.eventKeyboard }))
}

/** Does for the frames of `zuf-webview` what the shell does for guests, as far as a browser allows. */
export function followFrames(zuf: Zuf) {
  document.addEventListener(
    'load',
    ({ target }) => target instanceof HTMLIFrameElement && welcome(target, zuf),
    true,
  )
  document.addEventListener(FRAME_NEWS, (news) => hear(news as FrameNews), true)
}

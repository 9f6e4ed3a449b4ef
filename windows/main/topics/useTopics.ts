import { onScopeDispose } from 'vue'
import type { Topics } from '@/contract/topics'
import { zuf } from '@/app_shell/zuf'

type Handlers = { [Topic in keyof Topics]?: (data: Topics[Topic]) => unknown }

/** Hears topics of all windows for as long as the scope lives. */
export function useTopics(handlers: Handlers) {
  const { subscribe, unSubscribe } = zuf.api.platform
  for (const [name, handler] of Object.entries(handlers)) {
    const topic = name as keyof Topics
    const slot = subscribe(topic, handler as never)
    onScopeDispose(async () => unSubscribe(topic, await slot))
  }
}

interface Addressed {
  windowId?: number
}

/** Only for this window. */
export const own =
  <Data extends Addressed>(handler: (data: Data) => unknown) =>
  (data: Data) =>
    data?.windowId === zuf.id ? handler(data) : undefined

/** For every main window, or this one. */
export const notForOthers =
  <Data extends Addressed>(handler: (data: Data) => unknown) =>
  (data: Data) =>
    (data?.windowId ?? zuf.id) === zuf.id ? handler(data) : undefined

import { onScopeDispose } from 'vue'
import { zuf } from '@/app_shell/zuf'
import type { ChannelTopics } from '@/contract/topics'

/** Hears a topic of the page for as long as the component lives. */
export function useTopic<T extends keyof ChannelTopics>(
  topic: T,
  handler: (data: ChannelTopics[T]) => void,
) {
  const slot = zuf.channel.subscribe(topic, handler)
  onScopeDispose(() => zuf.channel.unSubscribe(topic, slot))
}

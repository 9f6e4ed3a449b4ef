import { isRecord } from '@/contract/kinds'
import type { ChannelTopics } from '@/contract/topics'
import { zuf } from '../zuf'
import { isListed } from './listed'

/**
 * Publishes a page's message inside this window, under the `channel` that it names. Only listed servers may; a foreign
 * page can send thousands a second, so its origin is judged first, and at once.
 */
export function ipcMessage({ data, origin }: Pick<MessageEvent<unknown>, 'data' | 'origin'>) {
  if (isListed(origin) && isRecord(data) && typeof data.channel === 'string')
    zuf.channel.publish(data.channel as keyof ChannelTopics, data as never)
}

import { isRecord } from '@/contract/kinds'
import type { ChannelTopics } from '@/contract/topics'
import { zuf } from '../zuf'
import { isListed } from './listed'

/** Publishes a page's message inside this window, under the `channel` that it names. Only listed servers may. */
export async function ipcMessage({ data, origin }: Pick<MessageEvent<unknown>, 'data' | 'origin'>) {
  if (!isRecord(data) || typeof data.channel !== 'string') return
  if (await isListed(origin))
    zuf.channel.publish(data.channel as keyof ChannelTopics, data as never)
}

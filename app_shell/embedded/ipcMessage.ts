import { listedOrigins } from '@/contract/hosts'
import { isRecord } from '@/contract/kinds'
import type { ServerList } from '@/contract/servers'
import type { ChannelTopics } from '@/contract/topics'
import { parseRecord } from '../storage/parseRecord'
import { zuf } from '../zuf'

/** Publishes a page's message inside this window, under the `channel` that it names. Only listed servers may. */
export async function ipcMessage({ data, origin }: Pick<MessageEvent<unknown>, 'data' | 'origin'>) {
  if (!isRecord(data) || typeof data.channel !== 'string') return
  const servers = parseRecord<ServerList>(await zuf.api.storage.get('serverlist'))
  if (listedOrigins(servers).has(origin))
    zuf.channel.publish(data.channel as keyof ChannelTopics, data as never)
}

import { parseRecord } from '@/contract/parseRecord'
import type { ServerList } from '@/contract/servers'
import { zuf } from '../zuf'

/** The list that the main site handed out last; empty before the first one. */
export const readServerList = async () =>
  parseRecord<ServerList>(await zuf.api.storage.get('serverlist'))

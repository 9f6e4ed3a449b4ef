import { parseRecord } from '@/contract/parseRecord'
import { readServers } from '@/contract/servers'
import { zuf } from '../zuf'

/** The list that the main site handed out last; empty before the first one. */
export const readServerList = async () =>
  readServers(parseRecord(await zuf.api.storage.get('serverlist')))

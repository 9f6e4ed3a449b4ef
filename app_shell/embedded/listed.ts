import { listedOrigins } from '@/contract/hosts'
import type { ServerList } from '@/contract/servers'
import { parseRecord } from '../storage/parseRecord'
import { zuf } from '../zuf'

/** Whether an origin is that of one of the server list's own web addresses. */
export const isListed = async (origin: string) =>
  listedOrigins(parseRecord<ServerList>(await zuf.api.storage.get('serverlist'))).has(origin)

/** The origin of the address that a frame was given, wherever its page has gone since. */
export const originOfFrame = ({ src }: HTMLIFrameElement) => (src ? new URL(src).origin : '')

import { listedOrigins } from '@/contract/hosts'
import type { ServerList } from '@/contract/servers'
import { known } from './bridge/members'

const [getListedOrigins, setListedOrigins] = known<string[]>([])
export { getListedOrigins }

/** Every page judges by the newest list at once, however often it is asked. */
export const tellServers = (list: ServerList) => setListedOrigins([...listedOrigins(list)])

import type { PageServices } from '@/contract/services'
import type { Zuf } from '@/contract/zuf'
import type { Members } from '../runtime/bridge/members'
import { channel } from './channel'
import { connect, offer } from './connection'
import { listenToKeys, shortcuts } from './keys'
import { addPageMembers } from './pageMembers'
import { createRelay } from './relay'
import { buildMembers } from './services'

/** Gives the page its `zuf`, whose calls reach the services through `send`. */
export function installZuf(id: number, services: Members, send: (text: string) => void) {
  const connection = connect(send)
  const api = buildMembers({} as PageServices, services, '', connection)
  const zuf: Zuf = {
    ...(api.client as object),
    id,
    getMainWindowID: () => connection.call('page.getMainWindowID', []) as Promise<number>,
    api,
    channel,
    shortcuts,
    client: api.client?.client,
  }
  Object.assign(window, { zuf })

  addPageMembers(zuf, connection)
  const relay = createRelay(zuf, connection)
  api.bridge = relay.bridge
  offer(relay.calls)
  listenToKeys()
  return zuf
}

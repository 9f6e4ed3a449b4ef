import type { InvokeReply } from '@/contract/services/applet'
import type { NetService } from '@/contract/services/net'
import { zuf } from '../core'
import { ok } from './messages'

type Connection = Promise<Awaited<ReturnType<NetService['createWebsocket']>> | void>

const ids = ['wscb_1', 'wscb_2', 'wscb_3', 'wscb_4', 'wscb_5']

const success = (data: object): InvokeReply => ({
  info: { error_code: 0, error_message: 'success' },
  data,
})

/** The connections of one mini-program: five at most, and a sixth takes the place of any of them. */
export function createSockets() {
  const socketTaskIdMap = new Map<string, Connection>()

  function close(id: string) {
    void socketTaskIdMap.get(id)?.then((socket) => socket?.close())
    socketTaskIdMap.delete(id)
  }

  /** `tell` hears every event of the connection. */
  function open(url: string, tell: (reply: InvokeReply) => void) {
    const connectionId =
      ids.find((id) => !socketTaskIdMap.has(id)) ?? ids[Math.floor(Math.random() * ids.length)]!
    close(connectionId)

    const onError = () => tell(ok({ event: 'onError' }))
    function onClose() {
      if (socketTaskIdMap.get(connectionId) === connection) socketTaskIdMap.delete(connectionId)
      tell(ok({ event: 'onClose' }))
    }
    const connection: Connection = zuf.net
      .createWebsocket({
        url,
        onOpen: () => tell(success({ connectionId, event: 'onOpen', data: 'Success' })),
        onMessage: (data) => tell(success({ event: 'onMessage', data })),
        onError,
        onClose,
      })
      // What is no address ends as one where nobody listens.
      .catch(() => {
        onError()
        onClose()
      })
    socketTaskIdMap.set(connectionId, connection)
  }

  return {
    open,
    close,
    send: async (id: string, message: string) => (await socketTaskIdMap.get(id))?.send(message),
    closeAll: () => ids.forEach(close),
  }
}

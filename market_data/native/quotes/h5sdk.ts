import { SDK_PATH, SdkMessage, type SdkSecurity } from '@/contract/nativeQuotes'
import { createWebsocket, hangUp } from '../../live/quoteServer/createWebsocket'

export interface SdkHandlers {
  OnConnect(): void
  OnSdkLogin(): void
  OnReceived(text: string): void
  OnClose(): void
  OnError(): void
  /** The library itself has crashed. */
  OnCore(): void
}

export interface SdkOptions extends SdkHandlers {
  /** Scheme and host. */
  addr: string
  port: number
  app_key: string
  app_secret: string
  username: string
  password: string
  h5data_path: string
  h5log_path: string
  sdkparam_path: string
}

/** The native quote SDK, which a page finds as `node_h5sdk`. */
export interface H5sdk {
  initialize(options: SdkOptions): void
  subscribe(securities: SdkSecurity[]): void
  unSubscribe(securities: SdkSecurity[]): void
  /** Ends the connection: no handler is called any more. */
  unInitialize(): void
}

declare global {
  // oxlint-disable-next-line no-var
  var node_h5sdk: H5sdk | undefined
}

/** A server that has not taken the login by then is silent. */
const LOGIN_TIME = 15_000

/** The SDK's calls over a WebSocket, for a page that has no library of its own. It writes no files. */
function createSocketSdk(): H5sdk {
  let socket: WebSocket | undefined
  let deadline: ReturnType<typeof setTimeout> | undefined

  const send = (func_id: number, body: object) => socket?.send(JSON.stringify({ func_id, ...body }))

  function unInitialize() {
    clearTimeout(deadline)
    if (socket) hangUp(socket)
    socket = undefined
  }

  function initialize({ addr, port, app_key, app_secret, ...handlers }: SdkOptions) {
    let isLoggedIn = false
    function lose() {
      unInitialize()
      handlers.OnClose()
    }
    deadline = setTimeout(lose, LOGIN_TIME)
    socket = createWebsocket({
      url: `${addr}:${port}${SDK_PATH}`,
      onOpen() {
        handlers.OnConnect()
        send(SdkMessage.login, { app_key, app_secret })
      },
      onMessage(text) {
        if (isLoggedIn) return handlers.OnReceived(text)
        // The server speaks to none but those whom it has let in.
        isLoggedIn = true
        clearTimeout(deadline)
        handlers.OnSdkLogin()
      },
      onError: handlers.OnError,
      onClose: lose,
    })
  }

  return {
    initialize,
    subscribe: (prod_grp) => send(SdkMessage.subscribe, { prod_grp }),
    unSubscribe: (prod_grp) => send(SdkMessage.unSubscribe, { prod_grp }),
    unInitialize,
  }
}

export const findSdk = () => (globalThis.node_h5sdk ??= createSocketSdk())

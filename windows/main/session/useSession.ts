/*
 * Binds the user's sign-in to the scope that calls useSession. The token refresh reports states
 * and a socket brings coded messages; a replaced sign-in and a listed code lead to the same
 * sign-out with a reason. When the scope ends, the tabs, the authorities and the unknown mark are
 * reset, since they live outside it.
 */
import { onScopeDispose } from 'vue'
import { parseRecord } from '@/contract/parseRecord'
import { log } from '@/app_shell/utils/log'
import { zuf } from '@/app_shell/zuf'
import { keepTokenFresh, refreshToken, type SignInState } from '@/market_data/tokenRefresh'
import { serverAddress } from '../addresses/hosts'
import { openDialogs } from '../dialogs/openDialog'
import { forgetAuthorities, readSignIn } from '../rights/authorities'
import { tabList } from '../tabs/mainTabs'
import { beginSession, exitSignedOut, signOut } from './endSession'
import { useReconnectingSocket } from './reconnectingSocket'
import { setSignInUnknown } from './unknownSignIn'

const OTHER_DEVICE = '当前用户已在其他设备登录，如需继续使用请重新登录！'

/** Why the account service ends a session. */
const reasons: Partial<Record<string, string>> = {
  CK0001: OTHER_DEVICE,
  CK0002: '密码已修改，请重新登录！',
}

/** An open dialog could hide the reason. */
function end(reason: string) {
  openDialogs.clear()
  exitSignedOut(reason)
}

function followSignIn(state: SignInState) {
  // Runs for every state, so any state but 'unknown' takes the mark back and closes its notice.
  setSignInUnknown(state === 'unknown')
  if (state === 'replaced') end(OTHER_DEVICE)
}

/** Keeps the user signed in for as long as the account service lets them, and signs them out with the window. */
export function useSession() {
  beginSession()
  onScopeDispose(keepTokenFresh(followSignIn))

  useReconnectingSocket({
    name: '实时踢人websocket',
    async address() {
      const service = serverAddress('Notification')
      if (!service) return undefined
      return { service: `${service}/ws/`, credentials: (await readSignIn()).refresh_token }
    },
    heartbeat: 'HeartBeat',
    onMessage(text) {
      // A message without content is dropped unlogged. A code that reasons does not list is logged
      // but ends nothing.
      const { content = '' } = parseRecord<{ content: string }>(text)
      if (!content) return
      log(`实时踢人websocket message:${text}`)
      const sentence = reasons[content]
      if (sentence) end(sentence)
    },
    renew: () => refreshToken(followSignIn),
  })

  // The mark and its notice belong to a module, so without this reset they would outlast the
  // session.
  onScopeDispose(() => {
    tabList.clear()
    forgetAuthorities()
    setSignInUnknown(false)
  })

  void zuf.api.platform.getWindowById(zuf.id).then((ownWindow) => ownWindow?.on('close', signOut))
}

import { onScopeDispose } from 'vue'
import type { LoginResult } from '@/contract/account'
import { fromJsonText } from '@/contract/kinds'
import type { Topics } from '@/contract/topics'
import { socketSnapshotExcel } from '@/app_shell/embedded/homeQuotes'
import { createRelay } from '@/app_shell/embedded/relay'
import { logFailure } from '@/app_shell/utils/logFailure'
import { inTurn } from '@/app_shell/utils/inTurn'
import { zuf } from '@/app_shell/zuf'
import { initWebsocket } from '@/market_data/live'
import { getServerAddress } from '@/market_data/servers'
import { initCodeTable } from '@/market_data/startup'
import { tellAddIn } from '../login/road/addIn'
import { keepSignIn } from '../login/signIn/signIn'
import { useTopics } from '../main/topics/useTopics'

/** In turn, so that the tokens of the last call are those that stay. */
const adopt = inTurn(async (signIn: LoginResult) => {
  await zuf.api.user.setUserData(signIn)
  await keepSignIn(signIn)
  const { status, msg } = fromJsonText(await zuf.api.user.refreshToken())
  if (status !== 200) throw new Error(msg ?? `The sign-in was refused: ${status}`)
})

/** Answers the function by which the add-in names its securities. Each list takes the place of the one before. */
export function useAddInQuotes() {
  let calls = 0
  let connectedUser: string | undefined

  /** Once for a user: connections and requests read the newest token by themselves. */
  const connect = inTurn(async (userId: string) => {
    if (userId === connectedUser) return
    const { requestAddr: host, wsAddr: wsServer, newsAddress } = await getServerAddress()
    await initCodeTable({ host, newsAddress })
    initWebsocket({ wsServer })
    connectedUser = userId
  })

  const relay = createRelay((keys) => socketSnapshotExcel(keys, tellAddIn))
  useTopics({
    excelSubscribe: (securities) =>
      relay(securities.map(({ ProdCode, MarketCode }) => `${ProdCode}.${MarketCode}`)),
  })
  onScopeDispose(() => relay([]))

  return async (securities: Topics['excelSubscribe'], signIn: LoginResult) => {
    const own = ++calls
    await adopt(signIn)
    connect(signIn.userInfo.userId)
      .then(async () => {
        if (own === calls) await zuf.api.platform.publish('excelSubscribe', securities)
      })
      .catch((error: unknown) => logFailure('The add-in gets no quotes', error))
  }
}

import { GATE_DOOR, type ProxyGate } from '../proxy'
import type { Session } from './connection'

/**
 * Gives the engine the gate's secret, which its command line would show to every user of the machine. The
 * empty window is sent to the gate's door once; the engine remembers the answer for all requests and sockets to come.
 * Unlike a script's request this needs no page, so it is over before the window's process has come up.
 */
export async function handOverPass({ send, on }: Session, { address, credentials }: ProxyGate) {
  const ignore = () => undefined
  let isKnocking = true
  on('Fetch.requestPaused', ({ requestId, responseStatusCode, responseErrorReason }) => {
    if (!isKnocking) return
    // Whatever is answered, and by whomever, the window shows none of it.
    if (responseStatusCode ?? responseErrorReason)
      send('Fetch.failRequest', { requestId, errorReason: 'Aborted' }).catch(ignore)
    else send('Fetch.continueRequest', { requestId }).catch(ignore)
  })
  on('Fetch.authRequired', ({ requestId, authChallenge }) => {
    // A company's policy may have put a proxy of its own in the gate's place.
    const authChallengeResponse =
      authChallenge.origin === address
        ? ({ response: 'ProvideCredentials', ...credentials } as const)
        : ({ response: 'CancelAuth' } as const)
    send('Fetch.continueWithAuth', { requestId, authChallengeResponse }).catch(ignore)
  })
  await send('Fetch.enable', {
    patterns: [{ urlPattern: GATE_DOOR }, { urlPattern: GATE_DOOR, requestStage: 'Response' }],
    handleAuthRequests: true,
  })
  await send('Page.navigate', { url: GATE_DOOR })
  isKnocking = false
  await send('Fetch.disable')
}

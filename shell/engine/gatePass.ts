import { GATE_DOOR, type ProxyGate } from '../proxy'
import type { Session } from './connection'

/**
 * Gives the engine the gate's secret, which its command line would show to every user of the machine. A page
 * that is still empty knocks once; the engine remembers the answer for all requests and sockets to come.
 */
export async function handOverPass({ send, on }: Session, { address, credentials }: ProxyGate) {
  const ignore = () => undefined
  let isKnocking = true
  on('Fetch.requestPaused', ({ requestId }) => {
    if (isKnocking) send('Fetch.continueRequest', { requestId }).catch(ignore)
  })
  on('Fetch.authRequired', ({ requestId, authChallenge }) => {
    // A company's policy may have put a proxy of its own in the gate's place.
    const authChallengeResponse =
      authChallenge.origin === address
        ? ({ response: 'ProvideCredentials', ...credentials } as const)
        : ({ response: 'CancelAuth' } as const)
    send('Fetch.continueWithAuth', { requestId, authChallengeResponse }).catch(ignore)
  })
  await send('Fetch.enable', { patterns: [{ urlPattern: GATE_DOOR }], handleAuthRequests: true })
  await send('Runtime.evaluate', {
    expression: `fetch('${GATE_DOOR}', { mode: 'no-cors', credentials: 'include' })`,
    awaitPromise: true,
  })
  isKnocking = false
  await send('Fetch.disable')
}

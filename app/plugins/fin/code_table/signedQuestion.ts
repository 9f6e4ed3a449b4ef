import { prepareRequest, send } from '../../../runtime/net/request'
import { getSignature } from '../../user/encryption'

/** All tables take their time on a slow line. */
const TIMEOUT = 60_000

/** Asks a service that takes its question in the address; answers the body, unread. */
export async function askSigned(address: string, question: object, token: string) {
  const time = Date.now()
  const headers = {
    Signature: getSignature(time, token),
    'Content-Type': 'application/x-www-form-urlencoded;charset=utf-8',
    Timestamp: String(time),
    Authorization: `Bearer ${token}`,
  }
  const url = `${address}?${encodeURIComponent(JSON.stringify(question))}`
  return (await send(prepareRequest(url, { method: 'POST', headers, timeout: TIMEOUT }))).body
}

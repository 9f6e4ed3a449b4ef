import type { Protocol } from 'devtools-protocol'
import { BLOB_DOOR } from '@/contract/window'
import type { Session } from '../engine/connection'
import type { SchemeAnswer } from '../types'
import { ownFolder, ownRequests } from './address'
import { asSavedFile, permission, readableBy, withoutFrameRefusal } from './frameHeaders'
import { answerLent, isLent, lentRequests } from './lent'

type Paused = Protocol.Fetch.RequestPausedEvent
type Pattern = Protocol.Fetch.RequestPattern

const wasAnswered = ({ responseStatusCode, responseErrorReason }: Paused) =>
  responseStatusCode !== undefined || responseErrorReason !== undefined

const frameAnswers: Pattern = { resourceType: 'Document', requestStage: 'Response' }
const windowPatterns: Pattern[] = [
  { urlPattern: ownRequests },
  { urlPattern: lentRequests },
  { resourceType: 'Document' },
  frameAnswers,
  // Requests of scripts; their preflights come under the same type.
  { resourceType: 'XHR' },
  { resourceType: 'XHR', requestStage: 'Response' },
  { resourceType: 'Fetch' },
  { resourceType: 'Fetch', requestStage: 'Response' },
]

/** A PDF is saved, as one from a server is. */
const blobDoor: SchemeAnswer = {
  status: 200,
  headers: { 'Content-Type': 'text/html' },
  body: `<script>
    const href = 'blob:' + location.origin + '/' + location.hash.slice(1)
    fetch(href).then(({ headers }) => {
      if (headers.get('Content-Type') !== 'application/pdf') location.replace(href)
      else Object.assign(document.createElement('a'), { href, download: '' }).click()
    })
  </script>`,
}

export interface WindowRequests {
  /** The frame of the window's own page. */
  frameId: string
  /** Whether the window itself may go to an address. */
  mayShow(address: URL): boolean
  answerOwn(address: URL, body: string): Promise<SchemeAnswer>
  guestUserAgent?: string
}

/** The engine takes no status that it doesn't know without a phrase: the request would stay open for ever. */
const statusOf = (code = 200, text?: string) => ({
  responseCode: code,
  responsePhrase: text || String(code),
})

function createAnswers({ send }: Session) {
  // A request whose page has gone needs no answer.
  const ignore = () => undefined
  return {
    proceed: ({ requestId }: Paused, headers?: Protocol.Fetch.HeaderEntry[]) =>
      send('Fetch.continueRequest', { requestId, headers }).catch(ignore),
    refuse: ({ requestId }: Paused) =>
      send('Fetch.failRequest', { requestId, errorReason: 'Aborted' }).catch(ignore),
    fulfil: ({ requestId }: Paused, { status, headers = {}, body = '' }: SchemeAnswer) =>
      send('Fetch.fulfillRequest', {
        requestId,
        ...statusOf(status),
        responseHeaders: Object.entries(headers).map(([name, value]) => ({ name, value })),
        body: Buffer.from(body).toString('base64'),
      }).catch(ignore),
    /** Hands an answer on, with other headers if given. */
    handOn: (
      { requestId, responseStatusCode, responseStatusText }: Paused,
      headers?: Protocol.Fetch.HeaderEntry[],
    ) =>
      send('Fetch.continueResponse', {
        requestId,
        ...(headers && {
          ...statusOf(responseStatusCode, responseStatusText),
          responseHeaders: headers,
        }),
      }).catch(ignore),
  }
}

/**
 * Shows a page in a frame although its server forbids it. The engine reads those headers before it
 * asks here, so only an answer made anew comes without them.
 */
async function releaseFrame({ send }: Session, event: Paused) {
  const { requestId, responseStatusCode = 200, responseStatusText, responseHeaders = [] } = event
  const headers = asSavedFile(responseHeaders) ?? withoutFrameRefusal(responseHeaders)
  const isRedirect = responseStatusCode >= 300 && responseStatusCode < 400
  try {
    if (!headers || isRedirect || event.responseErrorReason)
      return await send('Fetch.continueResponse', { requestId })
    const { body, base64Encoded } = await send('Fetch.getResponseBody', { requestId })
    await send('Fetch.fulfillRequest', {
      requestId,
      ...statusOf(responseStatusCode, responseStatusText),
      responseHeaders: headers,
      body: base64Encoded ? body : Buffer.from(body).toString('base64'),
    })
  } catch {
    // The page has gone.
  }
}

const bodyOf = ({ postDataEntries = [], postData = '' }: Protocol.Network.Request) =>
  postDataEntries.length
    ? Buffer.concat(
        postDataEntries.map(({ bytes = '' }) => Buffer.from(bytes, 'base64')),
      ).toString()
    : postData

const withUserAgent = (headers: Record<string, string>, value: string) =>
  Object.entries({ ...headers, 'User-Agent': value }).map(([name, text]) => ({ name, value: text }))

/** Serves a window's page: its own files, its requests to any server, and the frames in it. */
export function interceptWindow(session: Session, window: WindowRequests) {
  const { proceed, refuse, fulfil, handOn } = createAnswers(session)
  const { frameId, mayShow, answerOwn, guestUserAgent } = window

  function answered(event: Paused) {
    if (event.resourceType === 'Document')
      return event.frameId === frameId ? handOn(event) : releaseFrame(session, event)
    const origin = event.request.headers.Origin
    return handOn(event, origin ? readableBy(origin, event.responseHeaders ?? []) : undefined)
  }

  session.on('Fetch.requestPaused', async (event) => {
    const { request, resourceType } = event
    if (wasAnswered(event)) return answered(event)
    const address = new URL(request.url)
    if (ownFolder(address) !== undefined) {
      // No server sends anybody on to the application's own pages.
      if (event.redirectedRequestId) return refuse(event)
      return fulfil(event, await answerOwn(address, bodyOf(request)))
    }
    if (isLent(request.url)) return fulfil(event, answerLent(address))
    if (resourceType === 'Document') {
      if (event.frameId === frameId) return mayShow(address) ? proceed(event) : refuse(event)
      if (address.pathname === BLOB_DOOR) return fulfil(event, blobDoor)
      const headers = guestUserAgent && withUserAgent(request.headers, guestUserAgent)
      return proceed(event, headers || undefined)
    }
    const { Origin: origin, 'Access-Control-Request-Method': asked } = request.headers
    if (request.method !== 'OPTIONS' || !origin || !asked) return proceed(event)
    return fulfil(event, { status: 204, headers: permission(origin, request.headers) })
  })
  return { patterns: windowPatterns }
}

/** Keeps guests out of the application's own addresses, serves what was lent to them, and lets their frames show. */
export function interceptGuest(session: Session) {
  const { refuse, fulfil } = createAnswers(session)
  session.on('Fetch.requestPaused', (event) => {
    if (wasAnswered(event)) return releaseFrame(session, event)
    const { url } = event.request
    return isLent(url) ? fulfil(event, answerLent(new URL(url))) : refuse(event)
  })
  return { patterns: [{ urlPattern: ownRequests }, { urlPattern: lentRequests }, frameAnswers] }
}

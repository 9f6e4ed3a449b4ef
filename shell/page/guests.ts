import type { Connection, Session } from '../engine/connection'
import type { Guest } from './guest'
import { goOn } from './guestFrames'

/** What the page of a session calls the element that shows a frame. */
export async function frameName({ send }: Session, frameId: string) {
  try {
    const { backendNodeId } = await send('DOM.getFrameOwner', { frameId })
    const { node } = await send('DOM.describeNode', { backendNodeId })
    const attributes = node.attributes ?? []
    // Names and values take turns.
    const index = attributes.findIndex((text, at) => at % 2 === 0 && text === 'name')
    return (index >= 0 && attributes[index + 1]) || ''
  } catch {
    return ''
  }
}

/** Answers the guests of a window by the id of their session. Each waits until it is prepared and `onGuest` has heard. */
export function followGuests(
  connection: Connection,
  session: Session,
  prepare: (guest: Session, id: string, frameName: string) => Guest,
  onGuest: (guest: Guest) => void,
) {
  const attached = new Set<string>()
  const guests = new Map<string, Guest>()
  session.on('Target.attachedToTarget', async ({ sessionId, targetInfo }) => {
    const guestSession = connection.session(sessionId)
    if (targetInfo.type !== 'iframe') return goOn(guestSession)
    attached.add(sessionId)
    const name = await frameName(session, targetInfo.targetId)
    if (!attached.has(sessionId)) return
    const guest = prepare(guestSession, targetInfo.targetId, name)
    guests.set(sessionId, guest)
    onGuest(guest)
    goOn(guestSession)
  })
  session.on('Target.detachedFromTarget', ({ sessionId }) => {
    attached.delete(sessionId)
    connection.forget(sessionId)
    guests.get(sessionId)?.closed()
    guests.delete(sessionId)
  })
  return guests
}

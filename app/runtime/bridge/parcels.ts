import type { SchemeAnswer } from '@/shell/types'
import { parcelName } from './protocol'

/** From this length on a text is fetched by the page: as a message, every quote in it would be escaped three times. */
export const LONG = 50_000

/** What waits for the page of a window, by the window's id. */
const waiting = new Map<number, Map<string, string>>()
let count = 0

/** A new page wants nothing that was meant for the one before. */
export const emptyParcels = (windowId: number) => void waiting.set(windowId, new Map())

/** Answers the name under which the page fetches the text. */
export function leaveParcel(windowId: number, text: string) {
  const name = parcelName(++count, text)
  waiting.get(windowId)?.set(name, text)
  return name
}

/** A page that got no whole text asks once more within this time. */
const KEPT = 5_000

export function collectParcel(windowId: number, name: string): SchemeAnswer {
  const texts = waiting.get(windowId)
  const body = texts?.get(name)
  setTimeout(() => texts?.delete(name), KEPT).unref()
  return body === undefined ? { status: 404 } : { status: 200, body }
}

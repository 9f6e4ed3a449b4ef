import { base64Decode, base64Encode } from '../utils/base64Utils'

/** A watch list is stored by the ids of its securities: the one truth about what it holds. */

export const encodeIds = (ids: readonly string[]) => (ids.length ? base64Encode(ids.join(',')) : '')

/** Fails for what no client has written: who took it for an empty list would write over it. */
export function decodeIds(value?: string | null): string[] {
  if (!value) return []
  const text = base64Decode(value)
  if (!/^[\x20-\x7e]+$/.test(text)) throw new Error('The stored ids cannot be read')
  return text.split(',').filter(Boolean)
}

/**
 * The new order of a list's ids. An id whose security could not be looked up is unknown to the screens
 * that order the list: it stays behind the one it followed.
 */
export function keepUnknown(
  stored: readonly string[],
  known: ReadonlySet<string>,
  next: readonly string[],
): string[] {
  const result = [...next]
  let before: string | undefined
  for (const id of stored) {
    if (known.has(id)) {
      if (next.includes(id)) before = id
      continue
    }
    if (next.includes(id)) continue
    result.splice(before === undefined ? 0 : result.indexOf(before) + 1, 0, id)
    before = id
  }
  return result
}

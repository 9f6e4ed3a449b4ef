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

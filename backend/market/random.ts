/**
 * Everything in the market follows from hashes of the seed, a security and a time, so that any moment
 * can be computed without the ones before it.
 */

/** Mixes up to four whole numbers into 32 even bits. */
export function hash(a: number, b = 0, c = 0, d = 0): number {
  let h = Math.imul(a ^ 0x9e3779b9, 0x85ebca6b)
  h = Math.imul(h ^ (h >>> 15) ^ b, 0xc2b2ae35)
  h = Math.imul(h ^ (h >>> 13) ^ c, 0x27d4eb2f)
  h = Math.imul(h ^ (h >>> 16) ^ d, 0x165667b1)
  h ^= h >>> 15
  h = Math.imul(h, 0x85ebca6b)
  return (h ^ (h >>> 13)) >>> 0
}

export function hashText(text: string): number {
  let h = 2166136261
  for (let i = 0; i < text.length; i++) h = Math.imul(h ^ text.charCodeAt(i), 16777619)
  return h >>> 0
}

const scale = 1 / 4294967296

/** From 0 up to 1. */
export const fraction = (a: number, b = 0, c = 0, d = 0) => hash(a, b, c, d) * scale

/** About normal, with a mean of 0 and a deviation of 1, never beyond 3.5. */
export function deviation(a: number, b = 0, c = 0, d = 0): number {
  const h = hash(a, b, c, d)
  const sum = (h & 2047) + ((h >>> 11) & 2047) + ((h >>> 22) & 1023) * 2
  return (sum - 3070) / 1024
}

/** A fast sequence for the inside of a day. */
export function sequence(start: number): () => number {
  let state = start || 1
  return () => {
    state ^= state << 13
    state ^= state >>> 17
    state ^= state << 5
    return (state >>> 0) * scale
  }
}

export const pick = <T>(items: readonly T[], chance: number): T =>
  items[Math.floor(chance * items.length)]!

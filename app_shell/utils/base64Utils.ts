/**
 * The form in which user records are stored: base 64 of the text's bytes, where every UTF-16 unit is
 * written by itself. What lies outside of the first plane takes twice three bytes, and U+0000 two.
 */

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/'
const valueOf = new Map(Array.from(ALPHABET, (letter, value) => [letter, value]))

function bytesOf(text: string): number[] {
  const bytes: number[] = []
  for (let i = 0; i < text.length; i++) {
    const unit = text.charCodeAt(i)
    if (unit > 0 && unit < 0x80) bytes.push(unit)
    else if (unit < 0x800) bytes.push(0xc0 | (unit >> 6), 0x80 | (unit & 0x3f))
    else bytes.push(0xe0 | (unit >> 12), 0x80 | ((unit >> 6) & 0x3f), 0x80 | (unit & 0x3f))
  }
  return bytes
}

/** The UTF-16 units that some bytes stand for. Other clients may have written four bytes for two. */
function unitsOf(bytes: readonly number[]): number[] {
  const units: number[] = []
  let i = 0
  const rest = () => (bytes[i++] ?? 0) & 0x3f
  while (i < bytes.length) {
    const lead = bytes[i++]!
    if (lead < 0x80) units.push(lead)
    else if (lead >= 0xc0 && lead < 0xe0) units.push(((lead & 0x1f) << 6) | rest())
    else if (lead >= 0xe0 && lead < 0xf0) {
      units.push(((lead & 0x0f) << 12) | (rest() << 6) | rest())
    } else if (lead >= 0xf0 && lead < 0xf5) {
      const offset = (((lead & 0x07) << 18) | (rest() << 12) | (rest() << 6) | rest()) - 0x10000
      units.push(0xd800 | (offset >> 10), 0xdc00 | (offset & 0x3ff))
    }
  }
  return units
}

/** Encodes a text, or in byte mode a list of bytes. */
export function base64Encode(text: string): string
export function base64Encode(bytes: readonly number[], byteMode: true): string
export function base64Encode(data: string | readonly number[]): string {
  const bytes = typeof data === 'string' ? bytesOf(data) : data
  let encoded = ''
  for (let i = 0; i < bytes.length; i += 3) {
    const group = (bytes[i]! << 16) | ((bytes[i + 1] ?? 0) << 8) | (bytes[i + 2] ?? 0)
    for (let digit = 0; digit < 4; digit++) {
      const isPadding = i + digit > bytes.length
      encoded += isPadding ? '=' : ALPHABET[(group >> (18 - 6 * digit)) & 0x3f]
    }
  }
  return encoded
}

/** Skips what is not in the alphabet. Padding ends the text. */
function decodeBytes(text: string): number[] {
  const bytes: number[] = []
  let bits = 0
  let count = 0
  for (const letter of text) {
    if (letter === '=' && count >= 2) break
    const value = valueOf.get(letter)
    if (value === undefined) continue
    bits = (bits << 6) | value
    count = (count + 1) % 4
    if (count !== 1) bytes.push((bits >> (((4 - count) % 4) * 2)) & 0xff)
  }
  return bytes
}

/** Decodes to a text, or in byte mode to bytes, and with a reading mode to character codes. */
export function base64Decode(text: string, byteMode?: false): string
export function base64Decode(text: string, byteMode: true, readingMode?: 'u' | 'd'): number[]
export function base64Decode(text: string, byteMode = false, readingMode?: 'u' | 'd') {
  const bytes = decodeBytes(text)
  if (byteMode) return readingMode ? unitsOf(bytes) : bytes
  return unitsOf(bytes).reduce((decoded, unit) => decoded + String.fromCharCode(unit), '')
}

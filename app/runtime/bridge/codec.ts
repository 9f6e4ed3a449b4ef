/** The member that marks a value which JSON cannot hold. */
const TAG = '__zuf'

/** Turns one special value (a function, a live object) into plain data and back. */
export interface SpecialValues {
  /** Undefined: nothing special. */
  encode(value: object): [kind: string, data: unknown] | undefined
  /**
   * Never sees `none`, `bytes`, `error` or `record`: `decodeTagged` takes these itself, so
   * `encode` must not answer with such a kind.
   */
  decode(kind: string, data: unknown): unknown
}

const tagged = (kind: string, value?: unknown) => ({ [TAG]: kind, value })

/** What an error holds besides may be large, or the error itself again, as with a certificate that was refused. */
const tellsMore = ([, member]: [string, unknown]) => typeof member !== 'object'

const describeError = (error: Error) => ({
  ...Object.fromEntries(Object.entries(error).filter(tellsMore)),
  name: error.name,
  message: error.message,
  stack: error.stack,
})

/** Copies only what holds something special, so plain data costs one walk and no memory. */
function encodeValue(value: unknown, special: SpecialValues): unknown {
  // JSON would turn an `undefined` in an array into null. `[1, undefined]` travels as
  // `[1,{"__zuf":"none"}]`.
  if (value === undefined) return tagged('none')
  if (typeof value === 'function' || (typeof value === 'object' && value !== null)) {
    // Only the bytes travel: a `Float32Array` of 2 numbers comes back as a `Uint8Array` of 8.
    if (ArrayBuffer.isView(value)) return tagged('bytes', toBase64(bytesOf(value)))
    if (value instanceof ArrayBuffer) return tagged('bytes', toBase64(new Uint8Array(value)))
    if (value instanceof Error) return tagged('error', describeError(value))
    const found = special.encode(value)
    if (found) return tagged(...found)
    return encodeMembers(value as Record<string, unknown>, special)
  }
  return value
}

function encodeMembers(value: Record<string, unknown>, special: SpecialValues): unknown {
  // Left to `JSON.stringify`, which calls `toJSON` itself: a `Date` arrives as a string.
  if (typeof value.toJSON === 'function') return value
  let copy: Record<string, unknown> | undefined
  for (const key of Object.keys(value)) {
    const member = value[key]
    if (typeof member === 'string' || typeof member === 'number') continue
    if (member === undefined && !Array.isArray(value)) continue
    const encoded = encodeValue(member, special)
    if (encoded === member) continue
    // Made at the first member that changes, so the caller's object is never written to.
    copy ??= (Array.isArray(value) ? [...value] : { ...value }) as Record<string, unknown>
    copy[key] = encoded
  }
  const result = copy ?? value
  // Data with a member named like the tag would be taken for a special value. As entries it is
  // told apart: `{ __zuf: 'a' }` travels as kind `record` with `[["__zuf","a"]]`.
  return TAG in value ? tagged('record', Object.entries(result)) : result
}

function decodeValue(value: unknown, special: SpecialValues): unknown {
  if (typeof value !== 'object' || value === null) return value
  const record = value as Record<string, unknown>
  if (TAG in record) return decodeTagged(record[TAG] as string, record.value, special)
  // Works in place, which is fine as the tree comes fresh from `JSON.parse` and belongs to nobody
  // else.
  for (const key of Object.keys(record)) {
    const member = record[key]
    if (typeof member === 'object' && member !== null) record[key] = decodeValue(member, special)
  }
  return record
}

function decodeTagged(kind: string, value: unknown, special: SpecialValues): unknown {
  if (kind === 'none') return undefined
  if (kind === 'bytes') return fromBase64(value as string)
  // The class is lost but the name stays: a `TypeError` comes back as a plain `Error` named
  // `TypeError`, with the sender's stack.
  if (kind === 'error') return Object.assign(new Error(), value)
  if (kind === 'record')
    return Object.fromEntries(
      (value as [string, unknown][]).map(([key, member]) => [key, decodeValue(member, special)]),
    )
  return special.decode(kind, value)
}

export const encode = (value: unknown, special: SpecialValues) =>
  JSON.stringify(encodeValue(value, special))

export function decode(text: string, special: SpecialValues): unknown {
  const value: unknown = JSON.parse(text)
  // Text without the tag needs no walk. A string that merely equals the tag causes one, which
  // changes nothing.
  return text.includes(`"${TAG}"`) ? decodeValue(value, special) : value
}

/**
 * A view may cover just a part of its buffer; offset and length keep the rest out.
 */
const bytesOf = ({ buffer, byteOffset, byteLength }: ArrayBufferView) =>
  new Uint8Array(buffer, byteOffset, byteLength)

/**
 * Each byte becomes an argument of `String.fromCharCode`, and engines limit how many one call
 * takes. 70000 bytes need three calls of at most 32768.
 */
const CHUNK = 0x8000

/** Newer engines do this themselves, Node.js does it with its buffers. The rest takes seconds for a large file. */
interface Base64Bytes {
  toBase64?(): string
}
const { fromBase64: read } = Uint8Array as { fromBase64?(text: string): Uint8Array }
const { Buffer: buffers } = globalThis as Partial<Pick<typeof globalThis, 'Buffer'>>

function toBase64(bytes: Uint8Array & Base64Bytes): string {
  if (buffers) return buffers.from(bytes.buffer, bytes.byteOffset, bytes.length).toString('base64')
  if (bytes.toBase64) return bytes.toBase64()
  let characters = ''
  for (let start = 0; start < bytes.length; start += CHUNK)
    characters += String.fromCharCode(...bytes.subarray(start, start + CHUNK))
  return btoa(characters)
}

function fromBase64(text: string): Uint8Array {
  // Copied, so that the receiver gets a plain `Uint8Array` with memory of its own instead of a
  // `Buffer`, which may lie in a shared pool.
  if (buffers) return new Uint8Array(buffers.from(text, 'base64'))
  return read?.(text) ?? Uint8Array.from(atob(text), (character) => character.charCodeAt(0))
}

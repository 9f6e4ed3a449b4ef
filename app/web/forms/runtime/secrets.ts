/*
 * Encrypts texts with AES-GCM under a key kept in the browser's local storage, and decrypts them
 * again. `protect` joins vector, tag and ciphertext behind a mark; `reveal` takes them apart in
 * the same order, so both must change together.
 */
import forge from 'node-forge'
import type * as desktop from '../../../runtime/secrets'

const { cipher, random, util } = forge

const MARK = 'protected:'
const VECTOR_LENGTH = 12
const TAG_LENGTH = 16
/** Apart from every store, so that it is in nothing that a store hands out. */
const KEY_ENTRY = 'zuf-secrets'

/** A key that only this browser's profile has. */
function ownKey() {
  const key = localStorage.getItem(KEY_ENTRY) ?? btoa(random.getBytesSync(32))
  localStorage.setItem(KEY_ENTRY, key)
  return atob(key)
}

export const protect: typeof desktop.protect = (text) => {
  if (!text) return text
  // GCM must not use a vector twice with one key, so each call draws a new one.
  const iv = random.getBytesSync(VECTOR_LENGTH)
  const sealing = cipher.createCipher('AES-GCM', ownKey())
  sealing.start({ iv })
  sealing.update(util.createBuffer(text, 'utf8'))
  sealing.finish()
  // Five ASCII letters give 12 + 16 + 5 = 33 bytes, which are 44 base64 characters after the mark.
  return MARK + btoa(iv + sealing.mode.tag.getBytes() + sealing.output.getBytes())
}

export const reveal: typeof desktop.reveal = (text) => {
  if (!text.startsWith(MARK)) return ''
  try {
    const bytes = util.createBuffer(atob(text.slice(MARK.length)))
    const opening = cipher.createDecipher('AES-GCM', ownKey())
    const iv = bytes.getBytes(VECTOR_LENGTH)
    opening.start({ iv, tag: util.createBuffer(bytes.getBytes(TAG_LENGTH)) })
    opening.update(bytes)
    return opening.finish() ? util.decodeUtf8(opening.output.getBytes()) : ''
  } catch {
    return ''
  }
}

import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { userDataFolder } from './folders'

const ALGORITHM = 'aes-256-gcm'
const KEY_LENGTH = 32
const VECTOR_LENGTH = 12
const TAG_LENGTH = 16
const MARK = 'protected:'

let key: Buffer | undefined

function storedKey(path: string) {
  try {
    const bytes = readFileSync(path)
    return bytes.length === KEY_LENGTH ? bytes : undefined
  } catch {
    return undefined
  }
}

function newKey(path: string) {
  const bytes = randomBytes(KEY_LENGTH)
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(`${path}.new`, bytes, { mode: 0o600, flush: true })
  renameSync(`${path}.new`, path)
  return bytes
}

/** A key that only this user can read and that leaves this machine with nobody. A damaged one makes way for another. */
function ownKey(): Buffer {
  const path = join(userDataFolder, 'secrets.key')
  return (key ??= storedKey(path) ?? newKey(path))
}

export const isProtected = (text: string) => text.startsWith(MARK)

/** The form in which a password may stand in a file. */
export function protect(text: string): string {
  if (!text) return text
  const vector = randomBytes(VECTOR_LENGTH)
  const cipher = createCipheriv(ALGORITHM, ownKey(), vector)
  const content = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
  return MARK + Buffer.concat([vector, cipher.getAuthTag(), content]).toString('base64')
}

/** The text again; "" when it was protected with another key. */
export function reveal(text: string): string {
  if (!isProtected(text)) return text
  try {
    const bytes = Buffer.from(text.slice(MARK.length), 'base64')
    const decipher = createDecipheriv(ALGORITHM, ownKey(), bytes.subarray(0, VECTOR_LENGTH))
    decipher.setAuthTag(bytes.subarray(VECTOR_LENGTH, VECTOR_LENGTH + TAG_LENGTH))
    const content = bytes.subarray(VECTOR_LENGTH + TAG_LENGTH)
    return decipher.update(content, undefined, 'utf8') + decipher.final('utf8')
  } catch {
    return ''
  }
}

import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { userDataFolder } from './folders'

const ALGORITHM = 'aes-256-gcm'
const VECTOR_LENGTH = 12
const TAG_LENGTH = 16
const MARK = 'protected:'

let key: Buffer | undefined

/** A key that only this user can read and that leaves this machine with nobody. */
function ownKey(): Buffer {
  if (key) return key
  const path = join(userDataFolder, 'secrets.key')
  try {
    key = readFileSync(path)
  } catch {
    key = randomBytes(32)
    mkdirSync(dirname(path), { recursive: true })
    writeFileSync(path, key, { mode: 0o600 })
  }
  return key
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

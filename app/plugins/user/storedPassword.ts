import { createDecipheriv } from 'node:crypto'
import { isProtected, reveal } from '../../runtime/secrets'
import { settings } from '../../settings'

/** Earlier versions kept remembered passwords under the key of the account calls. */
function decryptEarlierForm(text: string): string | undefined {
  const bytes = Buffer.from(text, 'base64')
  if (!bytes.length || bytes.length % 16 || bytes.toString('base64') !== text) return undefined
  try {
    const cipher = createDecipheriv('aes-128-cbc', settings().bodyKey, settings().bodyVector)
    return cipher.update(bytes, undefined, 'utf8') + cipher.final('utf8')
  } catch {
    return undefined
  }
}

/** Reads a stored password, whichever version of the terminal wrote it. */
export const revealPassword = (text: string) =>
  isProtected(text) ? reveal(text) : (decryptEarlierForm(text) ?? text)
